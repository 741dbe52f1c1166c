/*
 * Finds the converter name of a code page from a number, a character set, a language or the
 * current machine. Character sets and languages are looked up in fixed tables, while numbers are
 * tried out on ICU itself. What none of these lookups knows falls back to the Western page.
 */
#include <unicode/ucnv.h>

#include <algorithm>
#include <iterator>

#include "platform/machine/machine.h"
#include "platform/strings/code_page.h"

namespace {

constexpr const char* kWestern = "windows-1252";

struct CharsetPage {
  int charset;
  const char* codePage;
};
constexpr CharsetPage kCharsets[] = {{128, "windows-932"},  {129, "windows-949"},  {134, "windows-936"},
                                     {136, "windows-950"},  {161, "windows-1253"}, {162, "windows-1254"},
                                     {163, "windows-1258"}, {177, "windows-1255"}, {178, "windows-1256"},
                                     {186, "windows-1257"}, {204, "windows-1251"}, {222, "windows-874"},
                                     {238, "windows-1250"}};

// The first that the language begins with.
struct LanguagePage {
  std::wstring_view language;
  const char* codePage;
};
// The order counts, as the first match wins: "zh-TW" has to stand before "zh", which would take it
// otherwise. "zh-CN" passes the three longer entries and ends at "zh".
constexpr LanguagePage kLanguages[] = {
    {L"zh-TW", "windows-950"}, {L"zh-HK", "windows-950"}, {L"zh-MO", "windows-950"}, {L"zh", "windows-936"},
    {L"ja", "windows-932"},    {L"ko", "windows-949"},    {L"th", "windows-874"},    {L"vi", "windows-1258"},
    {L"cs", "windows-1250"},   {L"hu", "windows-1250"},   {L"pl", "windows-1250"},   {L"ro", "windows-1250"},
    {L"sk", "windows-1250"},   {L"sl", "windows-1250"},   {L"hr", "windows-1250"},   {L"bs", "windows-1250"},
    {L"sq", "windows-1250"},   {L"ru", "windows-1251"},   {L"uk", "windows-1251"},   {L"be", "windows-1251"},
    {L"bg", "windows-1251"},   {L"mk", "windows-1251"},   {L"sr", "windows-1251"},   {L"kk", "windows-1251"},
    {L"el", "windows-1253"},   {L"tr", "windows-1254"},   {L"az", "windows-1254"},   {L"he", "windows-1255"},
    {L"ar", "windows-1256"},   {L"fa", "windows-1256"},   {L"ur", "windows-1256"},   {L"et", "windows-1257"},
    {L"lt", "windows-1257"},   {L"lv", "windows-1257"}};

}  // namespace

std::string text::codePageNumbered(int number) {
  constexpr int kUtf8 = 65001;
  if (number == kUtf8) return "UTF-8";
  // Opens a converter just to learn whether ICU knows the name, so 1252 is found as
  // "windows-1252", and a number without such a name gets a second try with "cp" before it.
  for (const char* kind : {"windows-", "cp"}) {
    std::string name = kind + std::to_string(number);
    // Has to be new for each name, because ICU does nothing when it is handed a status that
    // already holds a failure.
    UErrorCode status = U_ZERO_ERROR;
    UConverter* converter = ucnv_open(name.c_str(), &status);
    // Closing comes before the check so that no path leaks; ICU accepts the null that a failed
    // opening gives.
    ucnv_close(converter);
    if (U_SUCCESS(status)) return name;
  }
  return kWestern;
}

const char* text::codePageOfCharset(int charset) {
  const auto* page = std::find_if(std::begin(kCharsets), std::end(kCharsets),
                                  [&](const CharsetPage& p) { return p.charset == charset; });
  return page == std::end(kCharsets) ? kWestern : page->codePage;
}

const char* text::codePageOfLanguage(std::wstring_view language) {
  // The comparison heeds the case, so "JA" finds no entry and gets the Western page.
  const auto* page = std::find_if(std::begin(kLanguages), std::end(kLanguages),
                                  [&](const LanguagePage& p) { return language.starts_with(p.language); });
  return page == std::end(kLanguages) ? kWestern : page->codePage;
}

std::string text::codePageOfFiles() {
  const std::string& own = Machine::current().ansiCodePage;
  return own == "windows-936" ? "GB18030" : own;
}
