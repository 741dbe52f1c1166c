#include "host/kxdb/date_text.h"

#include <algorithm>

#include "strings/format.h"

namespace {

constexpr const wchar_t* kMonths[] = {L"January",   L"February", L"March",    L"April",
                                      L"May",       L"June",     L"July",     L"August",
                                      L"September", L"October",  L"November", L"December"};
constexpr const wchar_t* kDays[] = {L"Sunday",   L"Monday", L"Tuesday", L"Wednesday",
                                    L"Thursday", L"Friday", L"Saturday"};

constexpr std::pair<std::wstring_view, std::wstring_view> kRegional[] = {
    {L"", L"M/d/yyyy h:mm:ss tt"},  // no picture at all
    {L"%x", L"M/d/yyyy"},
    {L"%#x", L"dddd, MMMM d, yyyy"},
    {L"%X", L"h:mm:ss tt"},
    {L"%c", L"M/d/yyyy h:mm:ss tt"},
    {L"%#c", L"dddd, MMMM d, yyyy h:mm:ss tt"}};

std::wstring number(int value, std::size_t letters) {
  return text::format(letters > 1 ? L"%02d" : L"%d", std::max(value, 0));
}

std::wstring name(std::wstring_view full, std::size_t letters) {
  constexpr std::size_t kShort = 3;
  return std::wstring(full.substr(0, letters == kShort ? kShort : full.size()));
}

// What some equal letters stand for.
std::wstring part(const KxDbImpDate& date, wchar_t letter, std::size_t letters) {
  switch (letter) {
    case L'y':
      return letters > 2 ? text::format(L"%d", date.year()) : number(date.year() % 100, letters);
    case L'M':
      return letters < 3 ? number(date.month(), letters)
                         : name(kMonths[std::clamp(date.month(), 1, 12) - 1], letters);
    case L'd':
      return letters < 3 ? number(date.day(), letters) : name(kDays[date.dayOfWeek()], letters);
    case L'H':
      return number(date.hour(), letters);
    case L'h':
      return number((std::max(date.hour(), 0) + 11) % 12 + 1, letters);
    case L'm':
      return number(date.minute(), letters);
    case L's':
      return number(date.second(), letters);
    case L't':
      return std::wstring(date.hour() < 12 ? L"AM" : L"PM").substr(0, letters);
    default:
      return std::wstring(letters, letter);
  }
}

// What stands between apostrophes is text, where two are one: 'on' d.M. A single one stands for itself, as in
// MMM 'yy. Answers how much of the picture that took.
std::size_t addQuoted(std::wstring_view picture, std::wstring& result) {
  std::wstring text;
  for (std::size_t i = 1; i < picture.size(); ++i) {
    if (picture[i] == L'\'' && !picture.substr(i + 1).starts_with(L'\'')) {
      result += text.empty() ? L"'" : text;
      return i + 1;
    }
    if (picture[i] == L'\'') ++i;
    text += picture[i];
  }
  result += picture[0];
  return 1;
}

}  // namespace

std::wstring dateText(const KxDbImpDate& date, std::wstring_view picture) {
  const bool isOnlyDay = date.hour() < 0;
  if (picture.empty() && isOnlyDay) picture = L"%x";
  for (const auto& [regional, meaning] : kRegional)
    if (picture == regional) return dateText(date, meaning);
  std::wstring result;
  while (!picture.empty()) {
    if (picture[0] == L'\\' && picture.size() > 1) {
      result += picture[1];
      picture.remove_prefix(2);
      continue;
    }
    if (picture[0] == L'\'') {
      picture.remove_prefix(addQuoted(picture, result));
      continue;
    }
    const std::size_t letters = std::min(picture.find_first_not_of(picture[0]), picture.size());
    result += part(date, picture[0], letters);
    picture.remove_prefix(letters);
  }
  return result;
}
