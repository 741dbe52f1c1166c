#pragma once

#include <string>
#include <string_view>

// Dates as people write them where a language such as "de-DE" is spoken.
namespace text {

enum class DateForm { Short, Long, Time };

// With letters such as y, M, d, E, H and a; years are whole. Texts stand between apostrophes.
const std::wstring& datePattern(DateForm form, const std::string& language);
// What stands between day, month and year.
const std::wstring& dateSeparator(const std::string& language);

// The moment is as the clock shows it there.
std::wstring dateIn(const std::string& language, std::wstring_view pattern, double secondsSince1970);

// Of the session's user.
const std::string& ownLanguage();

}  // namespace text
