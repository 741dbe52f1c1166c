#pragma once

#include <optional>
#include <string_view>

// A key by its name ("home", "f2", "numpad5"), by a character that it gives or by its code.
std::optional<int> keyCode(std::wstring_view name);

// The character that a key gives together with those held down; 0 when it gives none.
wchar_t keyCharacter(int code, bool shift, bool control);

struct KeyStroke {
  int code;
  bool shift;
};
// What gives the character; none when no key does.
std::optional<KeyStroke> keyStroke(wchar_t character);
