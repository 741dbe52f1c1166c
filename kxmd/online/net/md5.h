#pragma once

#include <cstdint>
#include <memory>
#include <string>

struct evp_md_ctx_st;

// The digest of RFC 1321 over a sequence of bytes.
class Md5Context {
 public:
  Md5Context();
  ~Md5Context();

  void update(const void* bytes, std::uint32_t length);
  void finalize();
  // In lower-case hexadecimal digits; empty before it is final.
  const std::string& hexDigest() const { return hexDigest_; }

 private:
  struct Release {
    void operator()(evp_md_ctx_st* context) const;
  };

  std::unique_ptr<evp_md_ctx_st, Release> context_;
  std::string hexDigest_;
};

// Of a whole text in UTF-8.
std::string md5Of(const std::string& bytes);
