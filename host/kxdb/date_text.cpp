/*
 * Writes a date as text after a picture such as d.MM.yyyy. dateText first looks for a picture that
 * stands for a whole regional format and passes it to regionalText, which uses the session's
 * language or comes back with an American picture. Any other picture is consumed from the front:
 * escaped letters, quoted text, and runs of one letter that part translates. An hour below 0 marks
 * a date without a time.
 */
#include "host/kxdb/date_text.h"

#include <algorithm>
#include <chrono>
#include <optional>

#include "platform/strings/regional_dates.h"
#include "strings/format.h"

namespace {

constexpr const wchar_t* kMonths[] = {L"January",   L"February", L"March",    L"April",
                                      L"May",       L"June",     L"July",     L"August",
                                      L"September", L"October",  L"November", L"December"};
constexpr const wchar_t* kDays[] = {L"Sunday",   L"Monday", L"Tuesday", L"Wednesday",
                                    L"Thursday", L"Friday", L"Saturday"};

using text::DateForm;
// The picture has to match as a whole. The american one is spelled out and matches no row itself,
// so the call back into dateText ends there. An empty date means that only the time is written.
constexpr struct Regional {
  std::wstring_view picture, american;
  std::optional<DateForm> date;
  bool hasTime;
} kRegional[] = {{L"", L"M/d/yyyy h:mm:ss tt", DateForm::Short, true},  // no picture at all
                 {L"%x", L"M/d/yyyy", DateForm::Short, false},
                 {L"%#x", L"dddd, MMMM d, yyyy", DateForm::Long, false},
                 {L"%X", L"h:mm:ss tt", std::nullopt, true},
                 {L"%c", L"M/d/yyyy h:mm:ss tt", DateForm::Short, true},
                 {L"%#c", L"dddd, MMMM d, yyyy h:mm:ss tt", DateForm::Long, true}};

// As people write it where the session's user lives. Other pictures have the names above in every session.
std::wstring regionalText(const KxDbImpDate& date, const Regional& regional) {
  const std::string& language = text::ownLanguage();
  // Month 0 is no calendar date, so it can't go through the day count below.
  if (language == "en-US" || date.month() == 0) return dateText(date, regional.american);
  const std::chrono::sys_days day = std::chrono::year(date.year()) / date.month() / date.day();
  // Seconds since the start of 1970, with missing time parts as 0: 13:05:09 adds 47109 to the day.
  const double seconds = static_cast<double>(std::chrono::seconds(day.time_since_epoch()).count()) +
                         std::max(date.hour(), 0) * 3600.0 + std::max(date.minute(), 0) * 60.0 +
                         std::max(date.second(), 0);
  std::wstring pattern;
  if (regional.date) pattern = text::datePattern(*regional.date, language) + (regional.hasTime ? L" " : L"");
  if (regional.hasTime) pattern += text::datePattern(DateForm::Time, language);
  return text::dateIn(language, pattern, seconds);
}

std::wstring number(int value, std::size_t letters) {
  // Two or more letters pad to two digits, so 5 becomes 05; a negative value is written as 0.
  return text::format(letters > 1 ? L"%02d" : L"%d", std::max(value, 0));
}

std::wstring name(std::wstring_view full, std::size_t letters) {
  constexpr std::size_t kShort = 3;
  // Three letters shorten the name, as in Mar; more give all of it.
  return std::wstring(full.substr(0, letters == kShort ? kShort : full.size()));
}

// What some equal letters stand for.
std::wstring part(const KxDbImpDate& date, wchar_t letter, std::size_t letters) {
  switch (letter) {
    case L'y':
      // For 2005, y gives 5, yy gives 05 and longer runs give 2005.
      return letters > 2 ? text::format(L"%d", date.year()) : number(date.year() % 100, letters);
    case L'M':
      // The clamp keeps month 0 from reading before the first name.
      return letters < 3 ? number(date.month(), letters)
                         : name(kMonths[std::clamp(date.month(), 1, 12) - 1], letters);
    case L'd':
      return letters < 3 ? number(date.day(), letters) : name(kDays[date.dayOfWeek()], letters);
    case L'H':
      return number(date.hour(), letters);
    case L'h':
      // Twelve-hour clock: hour 0 gives 12, 12 stays 12 and 13 gives 1.
      return number((std::max(date.hour(), 0) + 11) % 12 + 1, letters);
    case L'm':
      return number(date.minute(), letters);
    case L's':
      return number(date.second(), letters);
    case L't':
      // A single t keeps just the first letter, A or P.
      return std::wstring(date.hour() < 12 ? L"AM" : L"PM").substr(0, letters);
    default:
      // Other characters, such as dots and spaces, are copied as often as they stand there.
      return std::wstring(letters, letter);
  }
}

// What stands between apostrophes is text, where two are one: 'on' d.M. A single one stands for itself, as in
// MMM 'yy. Answers how much of the picture that took.
std::size_t addQuoted(std::wstring_view picture, std::wstring& result) {
  std::wstring text;
  for (std::size_t i = 1; i < picture.size(); ++i) {
    // Only an apostrophe without another right after it closes the text; of a pair, the second is
    // kept as a character.
    if (picture[i] == L'\'' && !picture.substr(i + 1).starts_with(L'\'')) {
      // Nothing between the two means a doubled apostrophe outside quotes, which is written as
      // one.
      result += text.empty() ? L"'" : text;
      return i + 1;
    }
    if (picture[i] == L'\'') ++i;
    text += picture[i];
  }
  // No closing apostrophe was found, so just this one is used up and what follows is read as
  // picture again: MMM 'yy gives Mar '05.
  result += picture[0];
  return 1;
}

}  // namespace

std::wstring dateText(const KxDbImpDate& date, std::wstring_view picture) {
  const bool isOnlyDay = date.hour() < 0;
  // Without this an empty picture would match the first row, which also writes a time.
  if (picture.empty() && isOnlyDay) picture = L"%x";
  for (const Regional& regional : kRegional)
    if (picture == regional.picture) return regionalText(date, regional);
  std::wstring result;
  while (!picture.empty()) {
    // A backslash makes the next character literal; one at the very end is written itself.
    if (picture[0] == L'\\' && picture.size() > 1) {
      result += picture[1];
      picture.remove_prefix(2);
      continue;
    }
    if (picture[0] == L'\'') {
      picture.remove_prefix(addQuoted(picture, result));
      continue;
    }
    // The length of the run of equal letters; the search finds nothing when the run reaches the
    // end, hence the min. With d.MM.yyyy, 5 March 2024 is put together from 5, a dot, 03, a dot
    // and 2024.
    const std::size_t letters = std::min(picture.find_first_not_of(picture[0]), picture.size());
    result += part(date, picture[0], letters);
    picture.remove_prefix(letters);
  }
  return result;
}
