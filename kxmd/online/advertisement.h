#pragma once

#include <map>
#include <stop_token>
#include <string>
#include <vector>

// What the maker's advertisement server has to offer, and how it is asked. All of it runs beside the main
// thread but readPushSettings.

struct AdIcon {
  int height = 0;
  int width = 0;
  std::wstring imageUrl;
  std::wstring localPath;
};

struct AdRecord {
  std::wstring adId;
  std::wstring adName;
  std::wstring adUrl;
  std::wstring targetUrl;
  int isTagAdd = 1;
  int openType = 1;
  std::vector<AdIcon> icons;
};

// What a request needs to know.
struct PushSettings {
  std::wstring channelId = {};
  std::wstring globalServer = {};
  std::wstring clientVersion = {};
  std::wstring language = {};
  bool isAllowed = true;  // by the user
};

using AdParameters = std::map<std::wstring, std::wstring>;

void readPushSettings(PushSettings& settings);
bool requestAdSettings(const PushSettings& settings, std::vector<AdRecord>& records,
                       const std::stop_token& stop);
bool postSignedForm(const std::wstring& base, const std::wstring& path, AdParameters parameters,
                    std::wstring& reply, const std::stop_token& stop);
std::wstring computeAdSign(const std::wstring& path, const AdParameters& parameters);
// Answers false for a reply that isn't laid out as agreed.
bool parseAdSettings(const std::wstring& reply, std::vector<AdRecord>& records);

// The picture for a screen of this resolution; none in a record without pictures.
AdIcon selectAdIcon(const AdRecord& record, int dotsPerInch);
// Fills in where the picture lies on the disk, when it can be had.
void downloadAdImage(AdIcon& icon, const std::wstring& cacheFolder, const std::stop_token& stop);
