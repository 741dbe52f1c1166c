#include "online/survey_text.h"

#include <initializer_list>
#include <utility>

#include "kxcore/base64.h"
#include "online/trace.h"
#include "session/client_key.h"
#include "strings/characters.h"
#include "strings/json.h"

namespace {

using Members = std::initializer_list<std::pair<const wchar_t*, std::wstring>>;

// An object of texts, a line for each.
std::wstring object(const Members& members, const std::wstring& indent) {
  std::wstring text;
  for (const auto& [name, value] : members)
    text += text::format(L"%s\n%s  \"%s\": \"%s\"", text.empty() ? L"{" : L",", indent, name,
                         text::escapeJson(value));
  return text + L"\n" + indent + L"}";
}

}  // namespace

// The server expects the texts that tell nothing of the client word for word.
std::wstring surveyRequestBody(const SurveyClient& client) {
  const std::wstring data = object({{L"channelNo", L"0001"}, {L"type", L"8"}}, L"  ");
  const std::wstring info =
      object({{L"country", client.country},
              {L"language", client.language},
              {L"channelCode", L"设备所属渠道编码"},
              {L"clientType", client.clientType},
              {L"clientVersion", client.clientVersion},
              {L"deviceId", L"设备唯一id"},
              {L"uuid", L"设备唯一码"},
              {L"mac", L"设备MAC地址"},
              {L"deviceName", L"设备名称"},
              {L"deviceModel", L"设备型号"},
              {L"deviceVersion", L"设备版本，adnroid 10"},
              {L"deviceUIVersion", L"设备UI版本，MINU 12.0.9"},
              {L"deviceSource", L"设备来源，android、ios、windows pc、mac pc 、微信小程序..."},
              {L"appInstallTime", L"产品客户端最后的安装时间"}},
             L"  ");
  return text::format(L"\n{\n  \"data\": %s,\n  \"clientInfo\": %s,\n  \"style\": 0,\n  \"secret\": 0\n}",
                      data, info);
}

std::wstring surveyClientKey(const SurveyClient& client, const std::wstring& promotionId) {
  const std::wstring system = windowsProductName();
  if (system.empty()) return L"";
  const std::wstring key = L"\n" + object({{L"country", client.country},
                                           {L"language", client.language},
                                           {L"channelCode", L""},
                                           {L"clientType", client.clientType},
                                           {L"clientVersion", client.clientVersion},
                                           {L"deviceId", L""},
                                           {L"deviceName", L""},
                                           {L"deviceModel", system},
                                           {L"deviceVersion", L""},
                                           {L"code", promotionId}},
                                          L"");
  trace(L"%s \n", key);
  return text::fromUtf8(CBase64Coder::encode(text::toUtf8(key)));
}
