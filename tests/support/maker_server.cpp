#include "tests/support/maker_server.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <algorithm>
#include <sstream>

namespace {

using Bytes = unsigned char;

const Bytes* data(const std::string& text) { return reinterpret_cast<const Bytes*>(text.data()); }
Bytes* data(std::string& text) { return reinterpret_cast<Bytes*>(text.data()); }

std::string md5(const std::string& text) {
  Bytes digest[16];
  EVP_Digest(text.data(), text.size(), digest, nullptr, EVP_md5(), nullptr);
  std::string hex;
  for (const Bytes byte : digest) {
    char digits[3];
    std::snprintf(digits, sizeof digits, "%02X", byte);
    hex += digits;
  }
  return hex;
}

std::string cipher(const std::string& text, const std::string& key, const std::string& start, int enciphers) {
  const std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(EVP_CIPHER_CTX_new(),
                                                                           EVP_CIPHER_CTX_free);
  std::string result(text.size() + 16, '\0');
  int size = 0, last = 0;
  EVP_CipherInit_ex(context.get(), EVP_aes_128_cbc(), nullptr, data(key), data(start), enciphers);
  EVP_CipherUpdate(context.get(), data(result), &size, data(text), static_cast<int>(text.size()));
  if (!EVP_CipherFinal_ex(context.get(), data(result) + size, &last)) return "(not enciphered with this key)";
  result.resize(static_cast<std::size_t>(size + last));
  return result;
}

std::string toBase64(const std::string& bytes) {
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
  text.resize(
      static_cast<std::size_t>(EVP_EncodeBlock(data(text), data(bytes), static_cast<int>(bytes.size()))));
  return text;
}

std::string fromBase64(const std::string& text) {
  std::string bytes(text.size(), '\0');
  const int size = EVP_DecodeBlock(data(bytes), data(text), static_cast<int>(text.size()));
  const auto padding = std::count(text.begin(), text.end(), '=');
  bytes.resize(static_cast<std::size_t>(std::max<long>(size - padding, 0)));
  return bytes;
}

// What stands behind "name": "…
std::string member(const std::string& json, const std::string& name) {
  const std::string start = "\"" + name + "\": \"";
  const std::size_t at = json.find(start);
  if (at == json.npos) return "";
  return json.substr(at + start.size(), json.find('"', at + start.size()) - at - start.size());
}

std::string percentEncoded(const std::string& text) {
  std::string encoded;
  for (const char c : text) {
    char escape[4];
    std::snprintf(escape, sizeof escape, "%%%02X", static_cast<Bytes>(c));
    encoded += escape;
  }
  return encoded;
}

std::string success(const std::string& data) { return R"({"rtnCode": "0000000", "bizData": )" + data + "}"; }

std::string bigEndian(int number) {
  return {static_cast<char>(number >> 24), static_cast<char>(number >> 16), static_cast<char>(number >> 8),
          static_cast<char>(number)};
}

}  // namespace

std::string pngOf(int width, int height) {
  return "\x89PNG\r\n\x1a\n" + bigEndian(13) + "IHDR" + bigEndian(width) + bigEndian(height) +
         std::string("\x08\x02\0\0\0", 5) + "crc." + bigEndian(100) + "IDAT" + std::string(104, 'x') +
         bigEndian(0) + "IENDcrc.";
}

MakerServer::MakerServer(bool isSecure, WebServer::Stage silentFrom)
    : web([this](const WebRequestSeen& request) { return answer(request); }, isSecure ? trusted() : nullptr,
          silentFrom) {}

void MakerServer::expect(bool holds, const char* what) {
  if (!holds) wrong += std::string(what) + "; ";
}

WebReply MakerServer::answer(const WebRequestSeen& request) {
  std::string body = image;
  if (request.path == "/global/v5/common/getRsaKey") {
    expect(request.body == "{}", "a key was asked for with a body");
    body = success(R"({"aesSecretKey": ")" + secretKey + R"(", "decryptKey": "d", "encryptKey": "e"})");
  } else if (request.path == "/ad/v5/getPromotionLink?utoken=") {
    body = givePromotion(request);
  } else if (request.path == "/api/v3/adSetting") {
    body = giveAdvertisement(request);
  }
  WebReply reply = WebReply::ok(body);
  return cutAt < reply.bytes.size() ? reply.cut(cutAt) : reply;
}

std::string MakerServer::givePromotion(const WebRequestSeen& request) {
  const std::string salt = request.header("request-salt"), sign = member(request.body, "sign"),
                    text = member(request.body, "key");
  expect(
      salt.size() == 6 && std::all_of(salt.begin(), salt.end(), [](char c) { return c >= 'A' && c <= 'Z'; }),
      "the salt isn't six letters");
  expect(request.header("content-type") == "application/json", "it isn't said to be JSON");
  expect(date.empty() || request.header("request-date") == date, "the date is wrong");
  expect(request.header("request-id").size() == 38, "there is no id");
  expect(request.header("content-sign") == sign, "two signs differ");
  expect(sign == md5(text + request.header("request-date") + request.header("request-id")),
         "the sign is wrong");
  const std::string key = secretKey.substr(0, 4) + salt + secretKey.substr(10);
  const std::string bytes = fromBase64(text);
  asked = bytes.size() < 32 ? "" : cipher(bytes.substr(16), key, bytes.substr(0, 16), 0);
  std::string start(16, '\0');
  RAND_bytes(data(start), 16);
  return success(R"({"key": ")" + toBase64(start + cipher(percentEncoded(promotion), key, start, 1)) + "\"}");
}

std::string MakerServer::giveAdvertisement(const WebRequestSeen& request) {
  adAsked = request.body;
  std::vector<std::string> entries;
  std::string sign, entry;
  for (std::istringstream form(request.body); std::getline(form, entry, '&');)
    entry.starts_with("sign=") ? static_cast<void>(sign = entry.substr(5)) : entries.push_back(entry);
  expect(std::is_sorted(entries.begin(), entries.end()) && !entries.empty(), "the form isn't in order");
  std::string text = request.path + "?";
  for (const std::string& each : entries) text += each + "&";
  if (!entries.empty()) text += "key" + entries.front().substr(entries.front().find('='));
  expect(sign == md5(text), "the form's sign is wrong");
  return advertisement;
}
