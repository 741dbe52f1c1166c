#pragma once

#include <map>
#include <stop_token>
#include <string>
#include <vector>

// How the maker's server wants to be asked: the keys are had in the clear, everything else goes out
// enciphered and signed. Every function answers whether it worked.

using HeaderPairs = std::map<std::wstring, std::wstring>;

bool genEncodeKey(const std::wstring& serverKey, std::wstring& requestKey, std::wstring& salt);
bool encodeBody(const std::wstring& body, const std::wstring& serverKey, std::wstring& cipherText,
                std::wstring& salt, std::wstring& requestKey);
bool decodeBody(const std::wstring& cipherText, const std::wstring& requestKey, std::wstring& body);
std::string urlDecode(const std::string& bytes);
bool getNowTime(std::wstring& date);
bool genSignCode(const std::wstring& cipherText, std::wstring& sign, std::wstring& date,
                 std::wstring& requestId);

// Enciphered when there are both a body and a key. Otherwise the reply is handed back as it came.
bool sendRequest(const std::wstring& url, const std::wstring& body, const std::wstring& serverKey,
                 std::wstring& reply, HeaderPairs& replyHeaders, const std::stop_token& stop);
bool getRsaByUrl(const std::wstring& url, std::wstring& aesSecretKey, std::wstring& decryptKey,
                 std::wstring& encryptKey, const std::stop_token& stop);

bool httpPost(const std::wstring& url, const std::wstring& body, const std::vector<std::wstring>& headers,
              std::wstring& reply, HeaderPairs& replyHeaders, const std::stop_token& stop);
bool httpGet(const std::wstring& url, const std::vector<std::wstring>& headers, std::string& bytes,
             const std::stop_token& stop);
