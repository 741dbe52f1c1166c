/*
 * Turns characters written as \U+XXXX into the characters themselves, both in a raw contents
 * string and in the fragments of an open editor. Both paths ask readUnicodeEscape, which looks
 * only at the start of the view it gets and answers the character with the length it took up. The
 * callers use that length to step over the escape or to remove its fragments. What can't be read
 * as an escape stays as it was.
 */
#include "text/model/contents_text.h"
#include "text/model/fonts.h"
#include "text/model/text_editor.h"

// Characters that were typed or stored by their number, as \U+XXXX.

namespace {

// The backslash, the U, the plus sign and four hexadecimal digits.
constexpr int kEscapeLength = 7;

std::optional<unsigned> readUnit(std::wstring_view text) {
  if (text.size() < kEscapeLength || text[0] != L'\\' || (text[1] != L'U' && text[1] != L'u') ||
      text[2] != L'+')
    return {};
  unsigned value = 0;
  for (const wchar_t c : text.substr(3, 4)) {
    // The place in the list is the digit's value, so 00E9 adds up to 14 * 16 + 9 = 233.
    const std::size_t digit = std::wstring_view(L"0123456789ABCDEF").find(text::toUpper(c));
    if (digit == std::wstring_view::npos) return {};
    value = value * 16 + static_cast<unsigned>(digit);
  }
  return value;
}

bool isHalf(unsigned unit, unsigned first) { return unit >= first && unit < first + 0x400; }

}  // namespace

std::optional<UnicodeEscape> readUnicodeEscape(std::wstring_view text) {
  constexpr unsigned kHighHalves = 0xD800, kLowHalves = 0xDC00;
  const std::optional<unsigned> unit = readUnit(text);
  // Zero and a low half without its high one stand for no character.
  if (!unit || *unit == 0 || isHalf(*unit, kLowHalves)) return {};
  if (!isHalf(*unit, kHighHalves)) return UnicodeEscape{static_cast<wchar_t>(*unit), kEscapeLength};
  // The first unit was read, so the text has at least seven characters and substr can't throw.
  const std::optional<unsigned> low = readUnit(text.substr(kEscapeLength));
  if (!low || !isHalf(*low, kLowHalves)) return {};
  // D83D and DE00 give 0x10000 + (0x3D << 10) + 0x200 = 0x1F600.
  return UnicodeEscape{static_cast<wchar_t>(0x10000 + ((*unit - kHighHalves) << 10) + (*low - kLowHalves)),
                       2 * kEscapeLength};
}

void foldUnicodeEscapesInString(KxString& contents) {
  std::wstring result;
  for (std::wstring_view rest = contents.view(); !rest.empty();) {
    // An escaped backslash is passed as a pair, or its second half could begin an escape.
    std::size_t length = rest.starts_with(L"\\\\") ? 2 : 1;
    if (const auto escape = readUnicodeEscape(rest)) {
      // These characters have a meaning in contents, so \U+007B becomes \{ and not a bare brace.
      if (std::wstring_view(L"\\{}").find(escape->character) != std::wstring_view::npos) result += L'\\';
      result += escape->character;
      length = escape->length;
    } else {
      result += rest.substr(0, length);
    }
    rest.remove_prefix(length);
  }
  // The loop reads from contents through rest, so it is replaced only afterwards.
  contents = result;
}

namespace {

// The text of a line as one character for each fragment; U+FFFF stands for what isn't a plain character.
std::wstring lineText(const TextEditorLine& line) {
  std::wstring text;
  for (const auto& fragment : line.fragments) {
    const KxString character = fragment->text();
    const bool isPlain = fragment->kind() == TextEditorFragment::kCharacter && character.length() == 1;
    text += isPlain ? character.view().front() : L'\uFFFF';
  }
  return text;
}

bool foldEscapesOfLine(TextEditor& editor, TextEditorLine& line) {
  std::wstring text = lineText(line);
  bool hasFolded = false;
  for (std::size_t i = text.find(L'\\'); i != std::wstring::npos; i = text.find(L'\\', i + 1)) {
    const auto escape = readUnicodeEscape(std::wstring_view(text).substr(i));
    // The last fragment of a line ends it, or may go on in the next one.
    if (!escape || i + escape->length >= text.size()) continue;
    setSign(editor, *line.fragmentAt(static_cast<int>(i)), std::wstring(1, escape->character));
    line.fragments.remove(static_cast<int>(i) + 1, static_cast<int>(i) + escape->length);
    // Shortened like the line, so that an index in text still names the same fragment.
    text.replace(i, escape->length, 1, escape->character);
    hasFolded = true;
  }
  return hasFolded;
}

}  // namespace

void TextEditor::foldUnicodeEscapes() {
  bool hasFolded = false;
  for (const auto& paragraph : paragraphs_)
    for (const auto& line : paragraph->lines) hasFolded |= foldEscapesOfLine(*this, *line);
  if (hasFolded) commit();
}
