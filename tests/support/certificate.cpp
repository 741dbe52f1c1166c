#include "tests/support/certificate.h"

#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>

#include "tests/support/web_server.h"

namespace {

struct Identity {
  std::shared_ptr<EVP_PKEY> key{EVP_EC_gen("P-256"), EVP_PKEY_free};
  std::shared_ptr<X509> certificate{X509_new(), X509_free};
};

void extend(X509* certificate, int kind, const std::string& value) {
  X509_EXTENSION* extension = X509V3_EXT_conf_nid(nullptr, nullptr, kind, value.c_str());
  X509_add_ext(certificate, extension, -1);
  X509_EXTENSION_free(extension);
}

// Signed by the issuer, or by itself without one.
Identity make(const std::string& name, int firstDay, int lastDay, const Identity* issuer) {
  constexpr long kDay = 86400;
  static long number = 0;
  Identity made;
  X509* certificate = made.certificate.get();
  X509_set_version(certificate, 2);
  ASN1_INTEGER_set(X509_get_serialNumber(certificate), ++number);
  X509_gmtime_adj(X509_getm_notBefore(certificate), firstDay * kDay);
  X509_gmtime_adj(X509_getm_notAfter(certificate), lastDay * kDay);
  X509_set_pubkey(certificate, made.key.get());
  X509_NAME* subject = X509_get_subject_name(certificate);
  X509_NAME_add_entry_by_txt(subject, "CN", MBSTRING_ASC,
                             reinterpret_cast<const unsigned char*>(name.c_str()), -1, -1, 0);
  const Identity& signer = issuer ? *issuer : made;
  X509_set_issuer_name(certificate, X509_get_subject_name(signer.certificate.get()));
  if (issuer)
    extend(certificate, NID_subject_alt_name, name);
  else
    extend(certificate, NID_basic_constraints, "critical,CA:TRUE");
  X509_sign(certificate, signer.key.get(), EVP_sha256());
  return made;
}

const Identity& authority() {
  static const Identity made = make("authority of the tests", -10, 10, nullptr);
  return made;
}

}  // namespace

std::string testAuthority() {
  const std::unique_ptr<BIO, int (*)(BIO*)> text(BIO_new(BIO_s_mem()), BIO_free);
  PEM_write_bio_X509(text.get(), authority().certificate.get());
  char* bytes = nullptr;
  const long size = BIO_get_mem_data(text.get(), &bytes);
  return {bytes, static_cast<std::size_t>(size)};
}

std::shared_ptr<SSL_CTX> contextFor(const ServerCertificate& wanted) {
  const Identity stranger = make("nobody's authority", -10, 10, nullptr);
  const Identity own =
      make(wanted.name, wanted.firstDay, wanted.lastDay, wanted.isOfAuthority ? &authority() : &stranger);
  const std::shared_ptr<SSL_CTX> context(SSL_CTX_new(TLS_server_method()), SSL_CTX_free);
  SSL_CTX_use_certificate(context.get(), own.certificate.get());
  SSL_CTX_use_PrivateKey(context.get(), own.key.get());
  return context;
}
