#include "console/terminal_keys.h"

#include <charconv>
#include <iterator>
#include <utility>

namespace {

struct Key {
  int code;
  const wchar_t* name;
};

constexpr Key kBytes[] = {{'\t', L"tab"}, {'\b', L"backspace"}, {0x7F, L"backspace"}};

// By the letter that ends the sequence.
constexpr Key kLetters[] = {{'A', L"up"},   {'B', L"down"}, {'C', L"right"},    {'D', L"left"},
                            {'H', L"home"}, {'F', L"end"},  {'Z', L"shift+tab"}};

// By the first number of a sequence that ends in "~".
constexpr Key kNumbers[] = {{1, L"home"},   {2, L"insert"},   {3, L"delete"}, {4, L"end"},
                            {5, L"pageup"}, {6, L"pagedown"}, {7, L"home"},   {8, L"end"}};

template <std::size_t count>
const wchar_t* nameOf(const Key (&keys)[count], int code) {
  for (const Key& key : keys)
    if (key.code == code) return key.name;
  return nullptr;
}

// As terminals number them, from 1 on.
std::wstring modifiers(int number) {
  const int bits = number > 0 ? number - 1 : 0;
  return std::wstring(bits & 1 ? L"shift+" : L"") + (bits & 2 ? L"alt+" : L"") + (bits & 4 ? L"ctrl+" : L"");
}

}  // namespace

std::optional<std::wstring> terminalKey(std::string_view sent) {
  const auto named = [](const wchar_t* name, int held) {
    return name ? std::optional(modifiers(held) + name) : std::nullopt;
  };
  if (sent.size() == 1) return named(nameOf(kBytes, sent[0]), 0);
  if (sent.size() < 3 || sent[0] != '\x1b' || (sent[1] != '[' && sent[1] != 'O')) return std::nullopt;
  int numbers[3] = {};
  const char* at = sent.data() + 2;
  const char* const last = sent.data() + sent.size() - 1;
  for (int& number : numbers) {
    at = std::from_chars(at, last, number).ptr;
    if (at < last && *at == ';') ++at;
  }
  if (at != last) return std::nullopt;
  constexpr int kEnter = 13, kOtherKeys = 27;
  if (*last == 'u') return numbers[0] == kEnter ? named(L"enter", numbers[1]) : std::nullopt;
  if (*last != '~') return named(nameOf(kLetters, *last), numbers[1]);
  if (numbers[0] == kOtherKeys) return numbers[2] == kEnter ? named(L"enter", numbers[1]) : std::nullopt;
  return named(nameOf(kNumbers, numbers[0]), numbers[1]);
}
