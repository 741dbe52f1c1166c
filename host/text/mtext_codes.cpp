/*
 * Splits the contents of a multiline text into parts, one call for each, from the front. The
 * caller takes the source of a part off the contents and asks again. What follows a backslash is
 * looked up in kCodes, then tried as a Unicode escape; when neither fits, it is read as a plain
 * character, so an unfinished code is no error. Parts hold views into the contents, which must
 * outlive them.
 */
#include "kxdb/mtext_codes.h"

#include <algorithm>
#include <charconv>

#include "host/kxdb/fields/placeholders.h"
#include "host/text/character_codes.h"

namespace {

using Part = KxDbMTextPart;

struct Code {
  wchar_t letter;
  Part::Kind kind;
  bool hasArgument = false;  // up to the next semicolon
  // 0 when the letter itself is the character of the part.
  wchar_t shown = 0;
};

constexpr Code kCodes[] = {
    {L'\\', Part::kCharacter, false, L'\\'},
    {L'{', Part::kCharacter, false, L'{'},
    {L'}', Part::kCharacter, false, L'}'},
    {L'~', Part::kCharacter, false, 0xA0},
    {L't', Part::kCharacter, false, L'\t'},
    {L'P', Part::kParagraphBreak},
    {L'N', Part::kColumnBreak},
    {L'X', Part::kLineBreak},
    {L'S', Part::kStack, true},
    {L'L', Part::kFormat},
    {L'l', Part::kFormat},
    {L'O', Part::kFormat},
    {L'o', Part::kFormat},
    {L'K', Part::kFormat},
    {L'k', Part::kFormat},
    {L'Q', Part::kFormat, true},
    {L'T', Part::kFormat, true},
    {L'W', Part::kFormat, true},
    {L'H', Part::kFormat, true},
    {L'C', Part::kFormat, true},
    {L'c', Part::kFormat, true},
    {L'f', Part::kFormat, true},
    {L'F', Part::kFormat, true},
    {L'A', Part::kFormat, true},
    {L'p', Part::kFormat, true},
};

// The length up to a semicolon that no backslash takes; npos when there is none. Text that only looks like
// many codes must not be searched to its end for each of them: most codes are short, and no stack holds the
// start of another one.
std::size_t argumentLength(std::wstring_view text, Part::Kind kind) {
  constexpr std::size_t kLongest = 4096;
  const bool isStack = kind == Part::kStack;
  const std::size_t end = isStack ? text.size() : std::min(text.size(), kLongest);
  // A backslash takes the next character with it: in a\;b;c the semicolon at 2 is skipped and the
  // one at 4 ends the argument.
  for (std::size_t i = 0; i < end; i += text[i] == L'\\' ? 2 : 1) {
    if (text[i] == L';') return i;
    // A backslash that an earlier one has taken is never looked at here, so \\S doesn't end the
    // search.
    if (isStack && text.substr(i, 2) == L"\\S") break;
  }
  return text.npos;
}

// \U+ and four hexadecimal digits.
Part unicodeEscape(std::wstring_view contents) {
  constexpr std::size_t kLength = 7;
  if (contents.size() < kLength || (contents[1] != L'U' && contents[1] != L'u') || contents[2] != L'+')
    return {};
  int value = 0;
  for (const wchar_t c : contents.substr(3, 4)) {
    const std::size_t digit = std::wstring_view(L"0123456789ABCDEFabcdef").find(c);
    if (digit == std::wstring_view::npos) return {};
    // Small letters begin at 16 in the list and mean 10 to 15: b is found at 17, less 6 gives 11,
    // and 00b0 becomes 176.
    value = value * 16 + static_cast<int>(digit < 16 ? digit : digit - 6);
  }
  return {Part::kCharacter, contents.substr(0, kLength), {}, static_cast<wchar_t>(value)};
}

Part codePart(std::wstring_view contents) {
  const auto* code = contents.size() < 2
                         ? std::end(kCodes)
                         : std::find_if(std::begin(kCodes), std::end(kCodes),
                                        [&](const Code& row) { return row.letter == contents[1]; });
  if (code == std::end(kCodes)) return unicodeEscape(contents);
  const wchar_t character = code->shown ? code->shown : code->letter;
  if (!code->hasArgument) return {code->kind, contents.substr(0, 2), {}, character};
  const std::size_t length = argumentLength(contents.substr(2), code->kind);
  if (length == contents.npos) return {};
  // The 3 are the backslash, the letter and the semicolon: \H2.5x; has an argument of 4 characters
  // and a source of 7.
  return {code->kind, contents.substr(0, length + 3), contents.substr(2, length), character};
}

}  // namespace

KxDbMTextPart kxdbLeadingMTextPart(std::wstring_view contents, int fieldCount) {
  if (contents.empty()) return {};
  const auto part = [&](Part::Kind kind, std::size_t length) {
    return Part{kind, contents.substr(0, length), {}, 0};
  };
  const auto fieldLengthAt = [&](std::size_t start) {
    // substr throws when the start lies behind the end, as a start of 2 does for a lone percent
    // sign.
    const FieldPlaceholder place = leadingPlaceholder(contents.substr(std::min(start, contents.size())));
    return place.child < fieldCount ? place.length : 0;
  };
  switch (contents[0]) {
    case L'{':
      return part(Part::kGroupStart, 1);
    case L'}':
      return part(Part::kGroupEnd, 1);
    case L'\r':
      return part(Part::kParagraphBreak, contents.starts_with(L"\r\n") ? 2 : 1);
    case L'\n':
      return part(Part::kParagraphBreak, 1);
    case L'\\':
      if (const Part code = codePart(contents); !code.source.empty()) return code;
      break;
    case L'%':
      if (const std::size_t length = fieldLengthAt(0)) return part(Part::kField, length);
      // The third percent sign may be a field's.
      if (fieldLengthAt(2) > 0) return {Part::kCharacter, contents.substr(0, 1), {}, L'%'};
      break;
  }
  const LeadingCharacter leading = leadingCharacter(contents);
  return {Part::kCharacter, contents.substr(0, leading.length), {}, leading.character};
}
