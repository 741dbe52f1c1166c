/*
 * Translates between the names of keys, their codes and the characters they give. keyCode reads
 * what a step names, keyStroke finds the key and the shift for a character, and keyCharacter goes
 * the other way, from a key and what is held with it to the character. Letters are computed; the
 * other characters come mostly from one table, in which the first match wins.
 */
#include "platform/user/key_names.h"

#include <cwchar>
#include <string>

#include "strings/characters.h"
#include "win/keys.h"

namespace {

constexpr struct {
  const wchar_t* name;
  int code;
} kNames[] = {
    {L"backspace", VK_BACK}, {L"tab", VK_TAB},       {L"enter", VK_RETURN}, {L"shift", VK_SHIFT},
    {L"ctrl", VK_CONTROL},   {L"alt", VK_MENU},      {L"esc", VK_ESCAPE},   {L"space", VK_SPACE},
    {L"pageup", VK_PRIOR},   {L"pagedown", VK_NEXT}, {L"end", VK_END},      {L"home", VK_HOME},
    {L"left", VK_LEFT},      {L"up", VK_UP},         {L"right", VK_RIGHT},  {L"down", VK_DOWN},
    {L"insert", VK_INSERT},  {L"delete", VK_DELETE},
};

// The order decides between keys that give the same character: keyStroke finds "*" as shift with
// 8, since that row comes before 0x6A. keyCode compares the plain column alone, so there "*" is
// 0x6A.
constexpr struct {
  int code;
  wchar_t plain;
  wchar_t shifted;
} kCharacters[] = {
    {'0', L'0', L')'},         {'1', L'1', L'!'},       {'2', L'2', L'@'},      {'3', L'3', L'#'},
    {'4', L'4', L'$'},         {'5', L'5', L'%'},       {'6', L'6', L'^'},      {'7', L'7', L'&'},
    {'8', L'8', L'*'},         {'9', L'9', L'('},       {0xBA, L';', L':'},     {0xBB, L'=', L'+'},
    {0xBC, L',', L'<'},        {0xBD, L'-', L'_'},      {0xBE, L'.', L'>'},     {0xBF, L'/', L'?'},
    {0xC0, L'`', L'~'},        {0xDB, L'[', L'{'},      {0xDC, L'\\', L'|'},    {0xDD, L']', L'}'},
    {0xDE, L'\'', L'"'},       {0x6A, L'*', L'*'},      {0x6B, L'+', L'+'},     {0x6D, L'-', L'-'},
    {0x6E, L'.', L'.'},        {0x6F, L'/', L'/'},      {VK_SPACE, L' ', L' '}, {VK_TAB, L'\t', L'\t'},
    {VK_RETURN, L'\r', L'\r'}, {VK_BACK, L'\b', L'\b'}, {VK_ESCAPE, 27, 27},
};

bool isLetterKey(int code) { return code >= 'A' && code <= 'Z'; }

// For "f2" the number is 2 and the answer VK_F1 + 2 - 1. Anything left after the digits, or a
// number outside least to most, gives none. The digits are copied because wcstol needs a
// terminating null.
std::optional<int> numbered(std::wstring_view name, std::wstring_view prefix, int first, int least,
                            int most) {
  if (name.size() <= prefix.size() || !text::equalNoCase(name.substr(0, prefix.size()), prefix))
    return std::nullopt;
  const std::wstring digits(name.substr(prefix.size()));
  wchar_t* end = nullptr;
  const long number = std::wcstol(digits.c_str(), &end, 10);
  if (*end || number < least || number > most) return std::nullopt;
  return first + static_cast<int>(number) - least;
}

}  // namespace

std::optional<int> keyCode(std::wstring_view name) {
  // A single character means the key that gives it, so "5" is the key of that digit; codes written
  // as numbers start at 10 and can't clash with it.
  if (name.size() == 1) {
    if (isLetterKey(static_cast<int>(text::toUpper(name[0]))))
      return static_cast<int>(text::toUpper(name[0]));
    for (const auto& character : kCharacters)
      if (character.plain == name[0]) return character.code;
    return std::nullopt;
  }
  for (const auto& known : kNames)
    if (text::equalNoCase(known.name, name)) return known.code;
  if (const auto key = numbered(name, L"f", VK_F1, 1, 24)) return key;
  if (const auto key = numbered(name, L"numpad", VK_NUMPAD0, 0, 9)) return key;
  return numbered(name, L"", 10, 10, 254);
}

std::vector<int> takeHeldKeys(std::wstring_view& keys) {
  std::vector<int> held;
  while (true) {
    const std::size_t plus = keys.find(L'+');
    // A "+" at the very start or end isn't a separator: "ctrl++" gives ctrl and leaves "+". With
    // none at all, find answers npos and the loop ends too, even for an empty text, where size() -
    // 1 wraps round to npos.
    if (plus == 0 || plus >= keys.size() - 1) return held;
    const auto code = keyCode(keys.substr(0, plus));
    if (code != VK_CONTROL && code != VK_SHIFT && code != VK_MENU) return held;
    held.push_back(*code);
    keys.remove_prefix(plus + 1);
  }
}

bool namesKeys(std::wstring_view keys) {
  takeHeldKeys(keys);
  return keyCode(keys).has_value();
}

std::optional<KeyStroke> keyStroke(wchar_t character) {
  if (character >= L'a' && character <= L'z') return KeyStroke{character - L'a' + 'A', false};
  if (character >= L'A' && character <= L'Z') return KeyStroke{character, true};
  for (const auto& known : kCharacters) {
    if (known.plain == character) return KeyStroke{known.code, false};
    if (known.shifted == character) return KeyStroke{known.code, true};
  }
  return std::nullopt;
}

wchar_t keyCharacter(int code, bool shift, bool control) {
  if (isLetterKey(code)) {
    // Ctrl with a letter gives 1 to 26, so ctrl+C gives 3, whether shift is down or not.
    if (control) return static_cast<wchar_t>(code - 'A' + 1);
    return static_cast<wchar_t>(shift ? code : code - 'A' + 'a');
  }
  if (control) return code == VK_RETURN ? L'\n' : 0;
  if (code >= VK_NUMPAD0 && code <= VK_NUMPAD9) return static_cast<wchar_t>(L'0' + code - VK_NUMPAD0);
  for (const auto& character : kCharacters)
    if (character.code == code) return shift ? character.shifted : character.plain;
  return 0;
}
