#pragma once

#include <string>
#include <string_view>
#include <vector>

// The room of a character in text of height 1: from its own start rightwards, from the baseline upwards.
struct CharacterBox {
  double advance = 0;
  double left = 0;  // of the ink
  double right = 0;
  double ascent = 0;
  double descent = 0;  // below 0 when it reaches below the baseline
};

constexpr wchar_t kNoRoom = 0x200B;

CharacterBox characterBox(wchar_t character);

// A line of text as it is read: with the characters that its codes stand for.
std::wstring lettersOf(std::wstring_view text);

// One line of text of height 1. Codes for lines over, under and through the text take no room.
struct LineOfText {
  std::vector<CharacterBox> ink;  // of each character that has any, from the start of the line
  double length = 0;
};
LineOfText layOutLine(std::wstring_view text, double tracking = 1);
