/*
 * Lists, shows and removes certificates from stores that are kept by name in the machine. A store
 * handle carries just the name, so several handles can work on the same list. Each context given
 * out is a separate object with an entry in the ledger and must be freed once; enumerating and
 * deleting free the one they are given.
 */
#include "platform/machine/certificates.h"

#include <algorithm>
#include <ctime>

#include "platform/machine/call_log.h"
#include "platform/machine/clock.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/strings/copy_text.h"
#include "win/certificates.h"

struct HCERTSTORE__ {
  std::wstring name;
};

// Shares the certificate, which therefore outlives its removal from the store while a context
// still holds it. The store is only pointed to, so it must stay open as long as the context is
// used to enumerate, duplicate or delete.
struct CERT_CONTEXT {
  HCERTSTORE store;
  std::shared_ptr<Certificate> certificate;
};

namespace {

constexpr const wchar_t *kCertificate = L"certificate", *kStore = L"certificate store";
constexpr DWORD kAccessDenied = 5;

// A name that isn't known yet gets an empty store here.
auto& certificatesOf(HCERTSTORE store) { return Machine::current().certificates.stores[store->name]; }

PCCERT_CONTEXT contextOf(HCERTSTORE store, const std::shared_ptr<Certificate>& certificate) {
  Machine::current().ledger.take(kCertificate);
  return new CERT_CONTEXT{store, certificate};
}

DWORD copyText(const std::wstring& text, LPWSTR buffer, DWORD size) {
  // Without a buffer the answer is the size needed, with the closing null: 4 for three letters.
  if (!buffer || size == 0) return static_cast<DWORD>(text.size() + 1);
  return static_cast<DWORD>(text::copyTo(buffer, size, text) + 1);
}

}  // namespace

HCERTSTORE CertOpenSystemStoreW(std::uintptr_t, LPCWSTR name) {
  Machine::current().ledger.take(kStore);
  return new HCERTSTORE__{name};
}

BOOL CertCloseStore(HCERTSTORE store, DWORD) {
  if (!store) return FALSE;
  Machine::current().ledger.give(kStore);
  delete store;
  return TRUE;
}

PCCERT_CONTEXT CertEnumCertificatesInStore(HCERTSTORE store, PCCERT_CONTEXT before) {
  const auto& all = certificatesOf(store);
  auto next = all.begin();
  // The place is found again by the certificate itself, before the old context is freed. If the
  // certificate has left the store since, the enumeration ends. A caller that stops early must
  // free the last context itself.
  if (before) {
    next = std::find(all.begin(), all.end(), before->certificate);
    if (next != all.end()) ++next;
    CertFreeCertificateContext(before);
  }
  return next == all.end() ? nullptr : contextOf(store, *next);
}

PCCERT_CONTEXT CertDuplicateCertificateContext(PCCERT_CONTEXT certificate) {
  return certificate ? contextOf(certificate->store, certificate->certificate) : nullptr;
}

BOOL CertFreeCertificateContext(PCCERT_CONTEXT certificate) {
  if (certificate) Machine::current().ledger.give(kCertificate);
  delete certificate;
  return TRUE;
}

BOOL CertDeleteCertificateFromStore(PCCERT_CONTEXT certificate) {
  // Read first, because freeing the context may destroy the certificate. The context is used up
  // even when the removal is refused, so the caller must not touch it afterwards.
  const bool isProtected = certificate->certificate->isProtected;
  if (isProtected)
    Machine::current().certificates.lastError = kAccessDenied;
  else
    std::erase(certificatesOf(certificate->store), certificate->certificate);
  CertFreeCertificateContext(certificate);
  return !isProtected;
}

DWORD CertGetNameStringW(PCCERT_CONTEXT certificate, DWORD, DWORD options, void*, LPWSTR buffer, DWORD size) {
  const Certificate& shown = *certificate->certificate;
  return copyText(options & CERT_NAME_ISSUER_FLAG ? shown.issuer : shown.subject, buffer, size);
}

BOOL CertGetCertificateContextProperty(PCCERT_CONTEXT certificate, DWORD, void* buffer, DWORD* size) {
  const std::wstring& name = certificate->certificate->friendlyName;
  // This size is in bytes while copyText counts characters, hence the division further down.
  const auto needed = static_cast<DWORD>((name.size() + 1) * sizeof(WCHAR));
  // An empty name counts as a missing property. When the buffer is too small, the size is left as
  // it was.
  if (name.empty() || (buffer && *size < needed)) return FALSE;
  if (buffer) copyText(name, static_cast<LPWSTR>(buffer), needed / sizeof(WCHAR));
  *size = needed;
  return TRUE;
}

BOOL CertGetLocalExpiry(PCCERT_CONTEXT certificate, int& year, int& month, int& day) {
  const std::time_t expiry = certificate->certificate->expiry;
  // Adds the offset that holds at the expiry, not today's, as summer time may differ. The shifted
  // time is then split as if it were universal: 23:30 with 3600 seconds east falls on the next
  // day.
  const std::time_t local = expiry + Machine::current().clock.secondsEastAt(expiry);
  std::tm parts{};
  // Years before 1900 are refused, as are times that can't be split.
  if (!gmtime_r(&local, &parts) || parts.tm_year < 0) return FALSE;
  year = parts.tm_year + 1900;
  month = parts.tm_mon + 1;
  day = parts.tm_mday;
  return TRUE;
}

BOOL CryptUIDlgViewContext(DWORD, const void* context, HWND, LPCWSTR, DWORD, void*) {
  Machine::current().calls.add(L"CryptUIDlgViewContext", L"%s",
                               static_cast<PCCERT_CONTEXT>(context)->certificate->subject);
  return TRUE;
}

// A later success doesn't reset the error of a refused deletion, so ask only after a failure.
DWORD GetLastError() { return static_cast<DWORD>(Machine::current().certificates.lastError); }

DWORD FormatSystemMessage(DWORD error, LPWSTR buffer, DWORD size) {
  return copyText(error == kAccessDenied ? L"Access is denied." : text::format(L"Error %d", error), buffer,
                  size);
}
