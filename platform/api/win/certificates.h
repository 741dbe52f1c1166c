#pragma once

#include "win/types.h"

// The certificates that the system keeps for a user.

struct CERT_CONTEXT;
using PCCERT_CONTEXT = const CERT_CONTEXT*;
struct HCERTSTORE__;
using HCERTSTORE = HCERTSTORE__*;

constexpr DWORD CERT_NAME_SIMPLE_DISPLAY_TYPE = 4;
constexpr DWORD CERT_NAME_ISSUER_FLAG = 1;
constexpr DWORD CERT_FRIENDLY_NAME_PROP_ID = 11;
constexpr DWORD CERT_CLOSE_STORE_FORCE_FLAG = 1;
constexpr DWORD CERT_STORE_CERTIFICATE_CONTEXT = 1;

HCERTSTORE CertOpenSystemStoreW(std::uintptr_t provider, LPCWSTR name);
// Forced, it frees every certificate that was taken from the store.
BOOL CertCloseStore(HCERTSTORE store, DWORD options);

// Frees the certificate given and answers the next, or null. The last one is freed by whoever stops early.
PCCERT_CONTEXT CertEnumCertificatesInStore(HCERTSTORE store, PCCERT_CONTEXT before);
PCCERT_CONTEXT CertDuplicateCertificateContext(PCCERT_CONTEXT certificate);
BOOL CertFreeCertificateContext(PCCERT_CONTEXT certificate);
// Frees it in every case. GetLastError tells why it is still there.
BOOL CertDeleteCertificateFromStore(PCCERT_CONTEXT certificate);

DWORD CertGetNameStringW(PCCERT_CONTEXT certificate, DWORD type, DWORD options, void* typed, LPWSTR buffer,
                         DWORD size);
// The size is in bytes, before and after.
BOOL CertGetCertificateContextProperty(PCCERT_CONTEXT certificate, DWORD property, void* buffer, DWORD* size);
// The end of its validity as a time of this place; false when it has none that a calendar knows.
BOOL CertGetLocalExpiry(PCCERT_CONTEXT certificate, int& year, int& month, int& day);

// Shows what is in it.
BOOL CryptUIDlgViewContext(DWORD type, const void* context, HWND owner, LPCWSTR title, DWORD options, void*);

DWORD GetLastError();
// The system's own words for an error.
DWORD FormatSystemMessage(DWORD error, LPWSTR buffer, DWORD size);
