#include <random>

#include "kxcore/base64.h"
#include "kxcore/cipherer.h"
#include "online/net/md5.h"
#include "online/signed_request.h"
#include "online/trace.h"
#include "strings/characters.h"
#include "strings/hex.h"
#include "win/guid.h"
#include "win/universal_time.h"

namespace {

constexpr std::size_t kShortestKey = 16;
constexpr int kSaltLength = 6;

bool getRequestID(std::wstring& id) {
  GUID guid;
  if (CoCreateGuid(&guid) != 0) return traced(false);
  const BYTE* rest = guid.Data4;
  id = text::format(L"{%08X-%04X-%04X-%02X%02X-%02X%02X%02X%02X%02X%02X}", guid.Data1, guid.Data2, guid.Data3,
                    rest[0], rest[1], rest[2], rest[3], rest[4], rest[5], rest[6], rest[7]);
  return traced(true);
}

}  // namespace

bool genEncodeKey(const std::wstring& serverKey, std::wstring& requestKey, std::wstring& salt) {
  if (serverKey.size() < kShortestKey) return traced(false);
  std::random_device random;
  std::uniform_int_distribution<int> letter(L'A', L'Z');
  salt.clear();
  for (int i = 0; i < kSaltLength; ++i) salt += static_cast<wchar_t>(letter(random));
  requestKey = serverKey.substr(0, 4) + salt + serverKey.substr(10);
  return traced(true);
}

bool encodeBody(const std::wstring& body, const std::wstring& serverKey, std::wstring& cipherText,
                std::wstring& salt, std::wstring& requestKey) {
  if (!genEncodeKey(serverKey, requestKey, salt)) return traced(false);
  const std::string bytes =
      CCipherer::aes_encrypt(text::toUtf8(body), text::toUtf8(requestKey), CCipherer::kChained);
  cipherText = text::fromUtf8(CBase64Coder::encode(bytes));
  return traced(!cipherText.empty());
}

bool decodeBody(const std::wstring& cipherText, const std::wstring& requestKey, std::wstring& body) {
  if (cipherText.empty() || requestKey.empty()) return traced(false);
  const std::string bytes = CCipherer::aes_decrypt(CBase64Coder::decodeEx(text::toUtf8(cipherText)),
                                                   text::toUtf8(requestKey), CCipherer::kChained);
  body = text::fromUtf8(urlDecode(bytes));
  return traced(!bytes.empty());
}

// A "%" without two digits stands for itself.
std::string urlDecode(const std::string& bytes) {
  std::string decoded;
  for (std::size_t at = 0; at < bytes.size(); ++at) {
    const bool mayBeEscape = bytes[at] == '%' && at + 2 < bytes.size();
    const auto escaped = mayBeEscape ? text::fromHex(bytes.substr(at + 1, 2)) : std::nullopt;
    decoded += escaped ? escaped->front() : bytes[at] == '+' ? ' ' : bytes[at];
    if (escaped) at += 2;
  }
  return decoded;
}

bool getNowTime(std::wstring& date) {
  static constexpr const wchar_t* kDays[] = {L"Sun", L"Mon", L"Tue", L"Wed", L"Thu", L"Fri", L"Sat"};
  static constexpr const wchar_t* kMonths[] = {L"Jan", L"Feb", L"Mar", L"Apr", L"May", L"Jun",
                                               L"Jul", L"Aug", L"Sep", L"Oct", L"Nov", L"Dec"};
  SYSTEMTIME now;
  GetSystemTime(&now);
  date = text::format(L"%s, %02d %s %d %02d:%02d:%02d GMT", kDays[now.wDayOfWeek], now.wDay,
                      kMonths[now.wMonth - 1], now.wYear, now.wHour, now.wMinute, now.wSecond);
  return traced(true);
}

bool genSignCode(const std::wstring& cipherText, std::wstring& sign, std::wstring& date,
                 std::wstring& requestId) {
  if (!getNowTime(date) || !getRequestID(requestId)) return traced(false);
  sign = text::upper(text::fromUtf8(md5Of(text::toUtf8(cipherText + date + requestId))));
  return traced(true);
}
