#pragma once

#include <optional>
#include <string_view>
#include <vector>

// A key by its name ("home", "f2", "numpad5"), by a character that it gives or by its code.
std::optional<int> keyCode(std::wstring_view name);

// Takes "ctrl+", "shift+" and "alt+" off the front and answers their keys.
std::vector<int> takeHeldKeys(std::wstring_view& keys);
// Whether it is a key, perhaps with such ones held.
bool namesKeys(std::wstring_view keys);

// The character that a key gives together with those held down; 0 when it gives none.
wchar_t keyCharacter(int code, bool shift, bool control);

struct KeyStroke {
  int code;
  bool shift;
};
// What gives the character; none when no key does.
std::optional<KeyStroke> keyStroke(wchar_t character);
