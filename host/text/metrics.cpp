/*
 * Measures text without any font: a character gets its box by the class it falls in, in multiples
 * of the text height. layOutLine strings such boxes together, and lettersOf keeps just the
 * characters. Both skip the line toggles themselves and leave other codes to leadingCharacter.
 */
#include "host/text/metrics.h"

#include <array>
#include <cstdint>

#include "host/text/character_codes.h"
#include "strings/characters.h"

namespace {

constexpr double kSmall = 0.65;  // the height of a small letter
constexpr double kTail = -0.25;

bool isOneOf(wchar_t character, std::wstring_view set) {
  return set.find(character) != std::wstring_view::npos;
}

bool isIdeographic(wchar_t c) {
  return (c >= 0x1100 && c <= 0x11FF) || (c >= 0x2E80 && c <= 0xD7FF) || (c >= 0xF900 && c <= 0xFAFF) ||
         (c >= 0xFF01 && c <= 0xFF60) || c >= 0x20000;
}

bool isLineToggle(std::wstring_view text) {
  return text.size() > 2 && text.starts_with(L"%%") && isOneOf(text[2], L"uUoOkK");
}

CharacterBox lookUpBox(wchar_t c) {
  if (isOneOf(c, L" \t\xA0")) return {.advance = 0.6};
  if (c == kNoRoom) return {};
  // Must come before the ideographic test, whose range includes this blank and would give it ink.
  if (c == 0x3000) return {.advance = 1};
  if (isIdeographic(c)) return {.advance = 1, .left = 0.05, .right = 0.95, .ascent = 1, .descent = -0.1};

  const double advance = isOneOf(c, L"iljtfI!|.,:;'`()[]") ? 0.3 : 0.6;
  CharacterBox box{.advance = advance, .left = 0.05, .right = advance - 0.05, .ascent = 1, .descent = 0};
  if (isOneOf(c, L"acegmnopqrsuvwxyz")) box.ascent = kSmall;
  if (isOneOf(c, L".,_")) box.ascent = 0.1;
  if (isOneOf(c, L"gjpqyQ,;_()[]|")) box.descent = kTail;
  // The only box that reaches back before its own start.
  if (c == L'j') box.left = -0.1;
  return box;
}

}  // namespace

CharacterBox characterBox(wchar_t c) {
  // Built once, at the first call; characters from 256 on are looked up each time.
  static const auto kCommon = [] {
    std::array<CharacterBox, 256> boxes;
    for (std::size_t i = 0; i < boxes.size(); ++i) boxes[i] = lookUpBox(static_cast<wchar_t>(i));
    return boxes;
  }();
  const auto number = static_cast<std::uint32_t>(c);
  return number < kCommon.size() ? kCommon[number] : lookUpBox(c);
}

std::wstring lettersOf(std::wstring_view text) {
  std::wstring letters;
  while (!text.empty()) {
    // A toggle counts as three places without a character. Each turn must take at least one place
    // away, or the loop wouldn't end.
    const LeadingCharacter next = isLineToggle(text) ? LeadingCharacter{0, 3} : leadingCharacter(text);
    if (next.character) letters += next.character;
    text.remove_prefix(next.length);
  }
  return letters;
}

LineOfText layOutLine(std::wstring_view text, double tracking) {
  LineOfText line;
  while (!text.empty()) {
    if (isLineToggle(text)) {
      text.remove_prefix(3);
      continue;
    }
    const LeadingCharacter next = leadingCharacter(text);
    CharacterBox box = characterBox(next.character);
    // Tracking widens the step to the next character, not the ink. For "iA" with a tracking of 2,
    // the A begins its ink at 0.65 instead of 0.35.
    const double advance = box.advance * tracking;
    box.left += line.length;
    box.right += line.length;
    // Blanks have no ink and add only to the length.
    if (box.right > box.left) line.ink.push_back(box);
    line.length += advance;
    text.remove_prefix(next.length);
  }
  return line;
}
