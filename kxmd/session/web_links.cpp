#include "session/web_links.h"

#include <iterator>
#include <string>

#include "access/complain.h"
#include "access/host_access.h"
#include "access/local_message.h"
#include "kxcore/main_frame.h"
#include "kxcore/paths.h"
#include "kxcore/system.h"
#include "online/net/reply_text.h"
#include "session/client_key.h"
#include "win/profile.h"
#include "win/shell.h"

namespace {

constexpr const wchar_t* kFeedbackPage = L"https://www.kestrix.example/feedback";
constexpr const wchar_t* kKnowledgeBase = L"http://www.kestrix.example/askOnline?utm_source=Kestrix2D";
constexpr const wchar_t* kConsultation = L"http://www.kestrix.example/askOnline?utm_source=";

// A link of the settings file. Anything else that stands there would be run by the shell, and is passed over.
template <std::size_t size>
std::wstring linkSetting(const wchar_t* section, const wchar_t* key, const wchar_t* builtIn,
                         const wchar_t* iniPath) {
  wchar_t link[size];
  GetPrivateProfileStringW(section, key, builtIn, link, size, iniPath);
  return isWebPage(link) ? link : builtIn;
}

// Base64 text as a value in a link, where "+" would mean a blank.
std::wstring queryValue(std::wstring_view base64) {
  std::wstring value;
  for (const wchar_t c : base64) value += c == L'+' ? std::wstring(L"%2B") : std::wstring(1, c);
  return value;
}

HWND frameWindow() {
  const CWnd* frame = kxedGetKstxFrame();
  return frame ? frame->GetSafeHwnd() : nullptr;
}

}  // namespace

void cmdFeedback() {
  KxString iniPath;
  kxutGetKstxAppDir(iniPath);
  kxutPathAppend(iniPath, L"kstx.ini");
  std::wstring key;
  if (!buildClientKey(iniPath, key)) return;
  const std::wstring page = linkSetting<260>(L"FeedbackInfo", L"FeedbackUrl", kFeedbackPage, iniPath);
  ShellExecuteW(nullptr, L"open", (page + L"?client_key=" + queryValue(key)).c_str(), nullptr, nullptr,
                SW_SHOW);
}

void cmdVrzsk() {
  const CVrAppInfo* info = hostAppInfo();
  const KxString language = info ? info->uiLanguage() : nullptr;
  if (language.compareNoCase(L"zh-CN") != 0 && language.compareNoCase(L"zh-TW") != 0) {
    complain(messageText(11180, L"\n未知命令“%s”。按 F1 查看帮助。\n"), L"VRZSK");
    return;
  }
  KxString folder, iniPath;
  if (!kxutGetKstxAppDir(folder) || !kxutCombinePath(folder, L"kstx.ini", iniPath)) return;
  const std::wstring link = linkSetting<500>(L"zsk", L"webLink", kKnowledgeBase, iniPath);
  ShellExecuteW(frameWindow(), L"OPEN", link.c_str(), nullptr, nullptr, SW_SHOWNORMAL);
}

void cmdZixun() {
  const HWND owner = frameWindow();
  const CVrAppInfo* info = hostAppInfo();
  if (!owner || !info) return;
  const std::wstring link =
      text::format(L"%s%d_%s", kConsultation, info->releaseNumber(), info->editionName());
  ShellExecuteW(owner, L"OPEN", link.c_str(), nullptr, nullptr, SW_SHOWNORMAL);
}
