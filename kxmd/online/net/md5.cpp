#include "online/net/md5.h"

#include <openssl/evp.h>

#include "strings/hex.h"

void Md5Context::Release::operator()(evp_md_ctx_st* context) const { EVP_MD_CTX_free(context); }

Md5Context::Md5Context() : context_(EVP_MD_CTX_new()) {
  EVP_DigestInit_ex(context_.get(), EVP_md5(), nullptr);
}

Md5Context::~Md5Context() = default;

void Md5Context::update(const void* bytes, std::uint32_t length) {
  EVP_DigestUpdate(context_.get(), bytes, length);
}

void Md5Context::finalize() {
  if (!hexDigest_.empty()) return;
  char digest[EVP_MAX_MD_SIZE];
  unsigned length = 0;
  EVP_DigestFinal_ex(context_.get(), reinterpret_cast<unsigned char*>(digest), &length);
  hexDigest_ = text::toHex({digest, length});
}

std::string md5Of(const std::string& bytes) {
  Md5Context context;
  context.update(bytes.data(), static_cast<std::uint32_t>(bytes.size()));
  context.finalize();
  return context.hexDigest();
}
