/*
 * Splits the keyword list of a prompt into local and global names that belong together by their
 * position, and finds the position that a typed word means. A typed "_" switches the search from
 * the local to the global names, but the result is a global name either way. Two free functions
 * prepare typed text for this search: one narrows wide characters, the other replaces an option's
 * shown word by its letter.
 */
#include "host/kxcore/keywords.h"

#include <algorithm>

#include "strings/characters.h"
#include "strings/width.h"

namespace {

// Trimming before each word lets several blanks in a row count as one, so no empty word gets into
// the list and shifts the positions.
std::vector<std::wstring> words(std::wstring_view list) {
  std::vector<std::wstring> result;
  for (list = text::trim(list); !list.empty(); list = text::trim(list)) {
    const std::size_t end = std::min(list.find(L' '), list.size());
    result.emplace_back(list.substr(0, end));
    list.remove_prefix(end);
  }
  return result;
}

// Capitals and digits form the abbreviation. For "LType" they are "LT" with the last at index 1:
// "lt" and "lty" match, "l" doesn't, as it ends before the last capital. For "eXit" both "x" and
// "ex" match.
bool matches(std::wstring_view typed, std::wstring_view keyword) {
  if (text::equalNoCase(typed, keyword)) return true;
  std::wstring capitals;
  std::size_t lastCapital = 0;
  for (std::size_t i = 0; i < keyword.size(); ++i) {
    if (!text::isUpper(keyword[i]) && !text::isDigit(keyword[i])) continue;
    capitals += keyword[i];
    lastCapital = i;
  }
  // Without a capital or digit only the whole word counts; otherwise lastCapital, still 0, would
  // let a single letter pass.
  if (capitals.empty()) return false;
  return text::equalNoCase(typed, capitals) ||
         (typed.size() > lastCapital && text::equalNoCase(typed, keyword.substr(0, typed.size())));
}

}  // namespace

Keywords::Keywords(std::wstring_view list) {
  // One mark divides the whole list: "Ja Nein _Yes No" pairs Ja with Yes and Nein with No. Without
  // a mark the names serve as both.
  const std::size_t mark = list.find(L'_');
  locals_ = words(list.substr(0, mark));
  globals_ = mark == std::wstring_view::npos ? locals_ : words(list.substr(mark + 1));
}

std::optional<std::wstring> Keywords::match(std::wstring_view typed) const {
  const auto place = find(typed);
  return place ? std::optional(globals_[*place]) : std::nullopt;
}

std::optional<std::size_t> Keywords::find(std::wstring_view typed) const {
  typed = text::trim(typed);
  const bool global = typed.starts_with(L'_');
  if (global) typed.remove_prefix(1);
  if (typed.empty()) return std::nullopt;
  const std::vector<std::wstring>& known = global ? globals_ : locals_;
  // Stops at the shorter list, so that match() can use the position in globals_ even when fewer
  // global names were given. The first match in the list wins.
  for (std::size_t i = 0; i < std::min(known.size(), globals_.size()); ++i)
    if (matches(typed, known[i])) return i;
  return std::nullopt;
}

std::vector<std::wstring> Keywords::beginning(std::wstring_view typed) const {
  std::vector<std::wstring> all;
  // An empty beginning fits every keyword, so all are returned.
  for (const std::wstring& known : locals_)
    if (text::equalNoCase(known.substr(0, typed.size()), typed)) all.push_back(known);
  return all;
}

std::wstring halfWidth(std::wstring_view typed) {
  constexpr wchar_t kFullStop = 0x3002;
  std::wstring text = text::inPlainWidth(typed);
  // The ideographic full stop is a character of its own, not a wide form of ".", and is replaced
  // separately.
  std::replace(text.begin(), text.end(), kFullStop, L'.');
  return text;
}

std::wstring letterOfOption(std::wstring_view prompt, std::wstring_view typed) {
  const std::size_t begin = prompt.find(L'['), end = prompt.find(L']', begin);
  std::wstring_view options = begin == prompt.npos || end == prompt.npos
                                  ? std::wstring_view()
                                  : prompt.substr(begin + 1, end - begin - 1);
  while (!options.empty()) {
    const std::wstring_view option = options.substr(0, options.find(L'/'));
    // The last option has no "/" behind it, hence the limit to what is left.
    options.remove_prefix(std::min(option.size() + 1, options.size()));
    const std::size_t letter = option.find(L'(');
    // In "高度(H)" the bracket is at 2 and the size is 5, so one character from 3 on is taken: "H".
    if (letter != option.npos && option.ends_with(L')') && text::trim(option.substr(0, letter)) == typed)
      return std::wstring(option.substr(letter + 1, option.size() - letter - 2));
  }
  return std::wstring(typed);
}
