/*
 * Turns what the user typed into a regular expression, with a flag for a pattern that must not
 * occur. Codes become signs first, so that each counts as one character. Then searchExpression
 * goes through the pattern once, escapes literals, translates wildcards and remembers whether it
 * is in a set and where the piece since the last run begins. signOfCode reads the same table for
 * the searched text, so both sides meet in the same characters.
 */
#include "text/model/search_pattern.h"

#include <array>

#include "strings/characters.h"
#include "strings/width.h"

namespace {

struct Code {
  std::wstring_view text;
  wchar_t character;
};
constexpr std::array<Code, 7> kCodes = {{{L"%%c", 0x2205},
                                         {L"%%d", 0xB0},
                                         {L"%%p", 0xB1},
                                         {L"%%130", 0xC282},
                                         {L"%%131", 0xC283},
                                         {L"%%132", 0xC284},
                                         {L"%%133", 0xC285}}};

// Codes that were typed for signs become the signs.
std::wstring withSigns(std::wstring_view pattern) {
  std::wstring result;
  while (!pattern.empty()) {
    std::size_t length = 1;
    wchar_t character = pattern.front();
    // Upper and lower case are alike here: 45%%D becomes three characters. No code is the
    // beginning of another, so at most one fits.
    for (const Code& code : kCodes)
      if (text::equalNoCase(pattern.substr(0, code.text.size()), code.text)) {
        length = code.text.size();
        character = code.character;
      }
    result += character;
    pattern.remove_prefix(length);
  }
  return result;
}

bool isSpecial(wchar_t c) {
  return std::wstring_view(L"\\(){}^$|+#@.*?~[]").find(c) != std::wstring_view::npos;
}

std::wstring literal(wchar_t c) { return isSpecial(c) ? std::wstring{L'\\', c} : std::wstring(1, c); }

std::wstring wildcard(wchar_t c) {
  switch (c) {
    case L'#':
      return L"[0-9]";
    case L'@':
      return L"\\w";
    case L'.':
      return L"\\W";
    case L'?':
      return L".{1}";
    default:
      return literal(c);
  }
}

// A letter with the marks on it that are characters of their own.
std::wstring withMarks(const std::wstring& letter) {
  // The letter can't be a mark itself, and it takes along the marks behind it.
  return L"(?!\\p{Grapheme_Extend})" + letter + L"\\p{Grapheme_Extend}*";
}

// The shortest run that leads from the piece before it to what follows; at the end, the rest of the line.
std::wstring run(std::wstring_view piece, std::wstring_view rest) {
  if (rest.find_first_not_of(L'*') == rest.npos) return L".*";
  // The run can't contain the piece before it again: ab*c finds "abc" in "ababc", from the second
  // "ab" on.
  return piece.empty() ? L".*?" : L"(?:(?!" + std::wstring(piece) + L").)*?";
}

}  // namespace

std::optional<SearchExpression> searchExpression(std::wstring_view typed, bool wildcards) {
  const std::wstring signs = withSigns(typed);
  std::wstring_view pattern = signs;
  SearchExpression result;
  if (wildcards && pattern.find(L'~') != std::wstring_view::npos) {
    // A ~ has to come first and have something behind it, so a~b and a lone ~ give none.
    if (pattern.front() != L'~' || pattern.size() == 1) return {};
    result.isExcluded = true;
    pattern.remove_prefix(1);
  }
  bool isInSet = false, hasLetter = false;
  std::size_t piece = 0;  // begins behind the last run
  for (; !pattern.empty(); pattern.remove_prefix(1)) {
    const wchar_t c = pattern.front();
    // Without a ] further on, [ is an ordinary character and gets escaped.
    const bool opens = !isInSet && c == L'[' && pattern.find(L']') != pattern.npos;
    const bool closes = isInSet && c == L']';
    if (wildcards && (opens || closes)) {
      isInSet = opens;
      result.expression += c;
    } else if (wildcards && !isInSet && c == L'*') {
      // Of digits and the like the first one is meant, not the last.
      const std::wstring before = hasLetter ? result.expression.substr(piece) : std::wstring();
      // With #*m the piece is left empty, so the hit in "12m" is all of it and not "2m".
      result.expression += run(before, pattern.substr(1));
      piece = result.expression.size();
      hasLetter = false;
    } else {
      std::wstring part = wildcards ? wildcard(c) : literal(c);
      if (wildcards && !isInSet && (c == L'?' || c == L'@')) part = withMarks(part);
      // A wildcard's part differs from the literal form of its character, so it doesn't count as a
      // letter.
      hasLetter = hasLetter || (!isInSet && part == literal(c));
      result.expression += part;
    }
  }
  return result;
}

std::optional<wchar_t> signOfCode(std::wstring_view code) {
  for (const Code& known : kCodes)
    if (text::equalNoCase(code, known.text)) return known.character;
  return {};
}

std::wstring foldToHalfWidth(std::wstring_view text) {
  std::wstring folded;
  for (const wchar_t c : text) folded += text::halfWidth(c);
  return folded;
}
