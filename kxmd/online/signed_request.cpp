#include "online/signed_request.h"

#include <optional>

#include "online/net/net_util.h"
#include "online/net/reply_text.h"
#include "online/trace.h"
#include "strings/json.h"

namespace {

constexpr std::wstring_view kSaltHeader = L"Request-Salt: ";

// What a successful reply brings; none for a reply of another code.
std::optional<text::Json> successData(const std::wstring& reply) {
  const auto json = text::parseJson(reply);
  const std::wstring* code = json ? textMember(*json, L"rtnCode") : nullptr;
  const text::Json* data = code && *code == L"0000000" ? json->find(L"bizData") : nullptr;
  return data ? std::optional(*data) : std::nullopt;
}

// The server knows it by its exact layout.
std::wstring envelope(const std::wstring& sign, const std::wstring& cipherText) {
  return text::format(L"{\n      \"sign\": \"%s\",\n      \"key\": \"%s\"\n    }", sign, cipherText);
}

CStringArray lines(const std::vector<std::wstring>& headers) {
  CStringArray all;
  for (const std::wstring& header : headers) all.Add(std::wstring_view(header));
  return all;
}

}  // namespace

bool httpPost(const std::wstring& url, const std::wstring& body, const std::vector<std::wstring>& headers,
              std::wstring& reply, HeaderPairs& replyHeaders, const std::stop_token& stop) {
  trace(L"sUrl=%s \n", url);
  trace(L"sBody=%s \n", body);
  for (const std::wstring& header : headers)
    if (!header.starts_with(kSaltHeader)) trace(L"reqHeader=%s \n", header);
  CNetUtilImpl client(stop);
  return traced(
      client.sendRequest(url, lines(headers), CHttpConnection::HTTP_VERB_POST, reply, replyHeaders, body));
}

bool httpGet(const std::wstring& url, const std::vector<std::wstring>& headers, std::string& bytes,
             const std::stop_token& stop) {
  CNetUtilImpl client(stop);
  CArray<BYTE> data;
  if (!client.downloadToMemory(url, lines(headers), data, nullptr)) return traced(false);
  bytes.assign(data.begin(), data.end());
  return traced(true);
}

bool sendRequest(const std::wstring& url, const std::wstring& body, const std::wstring& serverKey,
                 std::wstring& reply, HeaderPairs& replyHeaders, const std::stop_token& stop) {
  if (url.empty()) return traced(false);
  std::vector<std::wstring> headers = {L"Content-Type: application/json"};
  std::wstring sent = body, requestKey;
  const bool isEnciphered = !body.empty() && !serverKey.empty();
  if (isEnciphered) {
    std::wstring cipherText, salt, sign, date, requestId;
    if (!encodeBody(body, serverKey, cipherText, salt, requestKey)) return traced(false);
    if (!genSignCode(cipherText, sign, date, requestId)) return traced(false);
    sent = envelope(sign, cipherText);
    headers.push_back(L"Request-Date: " + date);
    headers.push_back(L"Content-Sign: " + sign);
    headers.push_back(L"Request-Id: " + requestId);
    headers.push_back(std::wstring(kSaltHeader) + salt);
  }
  std::wstring received;
  if (!httpPost(url, sent, headers, received, replyHeaders, stop) || received.empty()) return traced(false);
  for (const auto& [name, value] : replyHeaders) trace(L"%s : %s \n", name, value);
  if (!isEnciphered) {
    reply = received;
    return traced(true);
  }
  trace(L"sResData: %s\n", received);
  const auto data = successData(received);
  const std::wstring* key = data ? textMember(*data, L"key") : nullptr;
  return traced(key && decodeBody(*key, requestKey, reply));
}

bool getRsaByUrl(const std::wstring& url, std::wstring& aesSecretKey, std::wstring& decryptKey,
                 std::wstring& encryptKey, const std::stop_token& stop) {
  constexpr std::size_t kShortestKey = 16;  // a shorter one would have the next request go out in the clear
  std::wstring reply;
  HeaderPairs headers;
  if (!sendRequest(url, L"{}", L"", reply, headers, stop)) return traced(false);
  const auto data = successData(reply);
  if (!data) return traced(false);
  const struct {
    const wchar_t* name;
    std::wstring& value;
  } members[] = {{L"aesSecretKey", aesSecretKey}, {L"decryptKey", decryptKey}, {L"encryptKey", encryptKey}};
  for (const auto& member : members) {
    const std::wstring* found = textMember(*data, member.name);
    if (!found) return traced(false);
    member.value = *found;
  }
  return traced(aesSecretKey.size() >= kShortestKey);
}
