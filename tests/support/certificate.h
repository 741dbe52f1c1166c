#pragma once

#include <memory>
#include <string>

struct ssl_ctx_st;
struct ServerCertificate;

// The certificate of the authority that the tests make for themselves, as PEM text.
std::string testAuthority();
std::shared_ptr<ssl_ctx_st> contextFor(const ServerCertificate& certificate);
