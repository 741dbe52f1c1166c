#include "online/advertisement.h"

#include <algorithm>
#include <cmath>
#include <cwchar>

#include "afx/file.h"
#include "online/net/cloud_transfer.h"
#include "online/net/md5.h"
#include "online/net/reply_text.h"
#include "online/net/web_request.h"
#include "strings/characters.h"
#include "strings/json.h"
#include "win/universal_time.h"

namespace {

constexpr std::uint32_t kConnectTime = 15000;

int toNumber(const std::wstring& text) { return static_cast<int>(std::wcstol(text.c_str(), nullptr, 10)); }

// Fills a value from a member of its kind. A member that isn't there leaves it, one of another kind is an
// error.
class MemberReader {
 public:
  explicit MemberReader(const text::Json& object) : object_(object) {}

  const text::Json* find(const wchar_t* name, text::Json::Kind kind) {
    const text::Json* member = object_.find(name);
    if (member && member->kind != kind) isOk = false;
    return member && member->kind == kind ? member : nullptr;
  }
  void text(const wchar_t* name, std::wstring& value) {
    if (const text::Json* member = find(name, text::Json::Text)) value = member->text;
  }
  void number(const wchar_t* name, int& value) {
    const text::Json* member = find(name, text::Json::Number);
    if (!member) return;
    isOk = isOk && member->number == std::trunc(member->number) && std::abs(member->number) <= 0x7FFFFFFF;
    if (isOk) value = static_cast<int>(member->number);
  }
  void numberInText(const wchar_t* name, int& value) {
    if (const text::Json* member = find(name, text::Json::Text)) value = toNumber(member->text);
  }

  bool isOk = true;

 private:
  const text::Json& object_;
};

bool readIcon(const text::Json& json, AdIcon& icon) {
  MemberReader reader(json);
  reader.numberInText(L"height", icon.height);
  reader.numberInText(L"width", icon.width);
  reader.text(L"imgUrl", icon.imageUrl);
  return reader.isOk && json.kind == text::Json::Object;
}

bool readRecord(const text::Json& json, AdRecord& record) {
  MemberReader reader(json);
  reader.number(L"isTagAdd", record.isTagAdd);
  reader.number(L"openType", record.openType);
  reader.text(L"adName", record.adName);
  reader.text(L"adId", record.adId);
  reader.text(L"adUrl", record.adUrl);
  reader.text(L"targetUrl", record.targetUrl);
  const text::Json* icons = json.find(L"icons");
  if (icons && icons->kind == text::Json::Array)
    for (const text::Json& icon : icons->elements)
      if (!readIcon(icon, record.icons.emplace_back())) return false;
  return reader.isOk && json.kind == text::Json::Object;
}

}  // namespace

bool requestAdSettings(const PushSettings& settings, std::vector<AdRecord>& records,
                       const std::stop_token& stop) {
  if (!settings.isAllowed) return false;
  const std::wstring& version = settings.clientVersion;
  const AdParameters parameters = {
      {L"clientType", L"DF_Kestrix"},
      {L"clientVersion", version.substr(version.size() - std::min<std::size_t>(version.size(), 4))},
      {L"channelNo", settings.channelId},
      {L"language", settings.language},
      {L"type", L"8"},
      {L"ts", std::to_wstring(_time64(nullptr) * 1000)}};
  std::wstring reply;
  return postSignedForm(settings.globalServer, L"/api/v3/adSetting", parameters, reply, stop) &&
         parseAdSettings(reply, records);
}

bool postSignedForm(const std::wstring& base, const std::wstring& path, AdParameters parameters,
                    std::wstring& reply, const std::stop_token& stop) {
  parameters[L"sign"] = computeAdSign(path, parameters);
  std::wstring body;
  for (const auto& [name, value] : parameters) body += (body.empty() ? L"" : L"&") + name + L"=" + value;
  return CCloudTransfer(kConnectTime, stop).post(base + path, body, reply);
}

std::wstring computeAdSign(const std::wstring& path, const AdParameters& parameters) {
  std::vector<std::wstring> entries;
  for (const auto& [name, value] : parameters)
    if (!text::equalNoCase(name, L"sign") && !value.empty()) entries.push_back(name + L"=" + value);
  std::sort(entries.begin(), entries.end());
  if (const auto token = parameters.find(L"utoken"); token != parameters.end())
    entries.push_back(L"key=" + token->second);
  else if (!entries.empty())
    entries.push_back(L"key" + entries.front().substr(entries.front().find(L'=')));
  std::wstring signedText = path + L"?";
  for (const std::wstring& entry : entries) signedText += (&entry == entries.data() ? L"" : L"&") + entry;
  return text::upper(text::fromUtf8(md5Of(text::toUtf8(signedText))));
}

bool parseAdSettings(const std::wstring& reply, std::vector<AdRecord>& records) {
  records.clear();
  const auto json = text::parseJson(reply);
  const std::wstring* code = json ? textMember(*json, L"code") : nullptr;
  if (!code) return false;
  if (toNumber(*code) != 0) return true;
  const text::Json* all = json->find(L"rs");
  if (!all || all->kind != text::Json::Array) return true;
  for (const text::Json& element : all->elements)
    if (!readRecord(element, records.emplace_back())) return records.clear(), false;
  return true;
}

AdIcon selectAdIcon(const AdRecord& record, int dotsPerInch) {
  constexpr int kAny = 0x7FFFFFFF;
  static constexpr struct {
    int mostDots, leastWidth, widthEnd, leastHeight, heightEnd;
  } kClasses[] = {{100, -kAny, 380, -kAny, 180},
                  {125, 380, 500, 180, 220},
                  {150, 500, 600, 220, 260},
                  {175, 600, 680, 260, 300},
                  {kAny, 680, kAny, 300, kAny}};
  if (record.icons.empty()) return {};
  const auto& wanted = *std::find_if(std::begin(kClasses), std::end(kClasses),
                                     [&](const auto& c) { return dotsPerInch <= c.mostDots; });
  const auto fits = [&](const AdIcon& icon) {
    return icon.width >= wanted.leastWidth && icon.width < wanted.widthEnd &&
           icon.height >= wanted.leastHeight && icon.height < wanted.heightEnd;
  };
  const auto found = std::find_if(record.icons.begin(), record.icons.end(), fits);
  return found == record.icons.end() ? record.icons.front() : *found;
}

// The name stands for the whole address, since different pictures may end in the same name.
void downloadAdImage(AdIcon& icon, const std::wstring& cacheFolder, const std::stop_token& stop) {
  constexpr std::uint64_t kSmallest = 100;
  if (icon.imageUrl.empty()) return;
  const std::wstring path = cacheFolder + L"\\" + text::fromUtf8(md5Of(text::toUtf8(icon.imageUrl)));
  const auto isCached = [&] {
    CFile file;
    return file.Open(path.c_str(), CFile::modeRead) && file.GetLength() >= kSmallest &&
           file.GetLength() <= kLongestReply;
  };
  if (isCached() || CCloudTransfer(kConnectTime, stop).download(icon.imageUrl, path)) icon.localPath = path;
}
