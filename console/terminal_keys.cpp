/*
 * Gives the different sequences that terminals send for one key a common name and the form that
 * xterm uses. A single byte is looked up directly; a longer sequence is split by parse() into up
 * to three numbers and its last character, which decides between withNumber() and withLetter().
 * Both collect the held keys as bits and mostly leave the writing to asXtermSends(). What fits
 * nowhere gives none.
 */
#include "console/terminal_keys.h"

#include <charconv>

namespace {

struct Key {
  char code;
  const wchar_t* name;
  std::string_view sequence = "";  // behind "Esc [", as xterm sends it
};

// These have no sequence, so they must not reach asXtermSends(), which needs a last character;
// terminalKey() returns the byte itself.
constexpr Key kBytes[] = {
    {'\t', L"tab"}, {'\b', L"backspace"}, {0x7F, L"backspace"}, {0x19, L"ctrl+y"}, {0x1A, L"ctrl+z"}};

// By the letter that ends the sequence.
constexpr Key kLetters[] = {{'A', L"up", "A"},   {'B', L"down", "B"}, {'C', L"right", "C"},
                            {'D', L"left", "D"}, {'H', L"home", "H"}, {'F', L"end", "F"}};

// By the first number of a sequence.
constexpr Key kNumbers[] = {{1, L"home", "H"}, {2, L"insert", "2~"}, {3, L"delete", "3~"},
                            {4, L"end", "F"},  {5, L"pageup", "5~"}, {6, L"pagedown", "6~"},
                            {7, L"home", "H"}, {8, L"end", "F"}};

constexpr int kShift = 1, kAlt = 2, kCtrl = 4;  // as terminals add them up

const Key* find(const auto& keys, int code) {
  for (const Key& key : keys)
    if (key.code == code) return &key;
  return nullptr;
}

std::wstring withHeld(int held, const wchar_t* name) {
  return std::wstring(held & kShift ? L"shift+" : L"") + (held & kAlt ? L"alt+" : L"") +
         (held & kCtrl ? L"ctrl+" : L"") + name;
}

// The held keys go behind a number, so a key without one gets "1": Ctrl with "A" gives "Esc
// [1;5A", with "3~" it gives "Esc [3;5~".
std::optional<TerminalKey> asXtermSends(const Key* key, int held) {
  if (!key) return std::nullopt;
  std::string number(key->sequence.substr(0, key->sequence.size() - 1));
  if (held && number.empty()) number = "1";
  if (held) number += ";" + std::to_string(held + 1);
  return TerminalKey{withHeld(held, key->name), "\x1b[" + number + key->sequence.back()};
}

struct Sequence {
  char kind;  // '[' or 'O'
  int numbers[3];
  char last;

  // Terminals count the keys that are held from 1 on.
  int held(int number) const { return numbers[number] > 1 ? numbers[number] - 1 : 0; }
};

std::optional<Sequence> parse(std::string_view sent) {
  if (sent.size() < 3 || sent[0] != '\x1b' || (sent[1] != '[' && sent[1] != 'O')) return std::nullopt;
  Sequence sequence{sent[1], {}, sent.back()};
  const char* at = sent.data() + 2;
  const char* const last = sent.data() + sent.size() - 1;
  // A missing number stays 0, since from_chars leaves it alone: "Esc [3;5~" gives 3, 5, 0. A
  // fourth number or a foreign character keeps "at" from reaching the last one, and the sequence
  // is refused.
  for (int& number : sequence.numbers) {
    at = std::from_chars(at, last, number).ptr;
    if (at < last && *at == ';') ++at;
  }
  return at == last ? std::optional(sequence) : std::nullopt;
}

std::optional<TerminalKey> withNumber(const Sequence& sent, int held) {
  constexpr int kEnter = 13, kOtherKeys = 27;
  // Enter comes in two forms, both with the held keys second: "Esc [13;2u" and "Esc [27;2;13~" are
  // Shift+Enter.
  const bool isEnter = sent.last == 'u'   ? sent.numbers[0] == kEnter
                       : sent.last == '~' ? sent.numbers[0] == kOtherKeys && sent.numbers[2] == kEnter
                                          : false;
  held |= sent.held(1);
  if (isEnter) return TerminalKey{withHeld(held, L"enter"), ""};
  if (sent.last == 'u') return std::nullopt;
  if (sent.last == '^') held |= kCtrl;
  if (sent.last == '$') held |= kShift;
  return asXtermSends(find(kNumbers, sent.numbers[0]), held);
}

std::optional<TerminalKey> withLetter(const Sequence& sent, int held) {
  held |= sent.held(sent.numbers[1] ? 1 : 0);  // "1;5D", and "5D" of older terminals
  if (sent.last == 'Z') return TerminalKey{withHeld(held | kShift, L"tab"), "\x1b[Z"};
  const bool isSmall = sent.last >= 'a' && sent.last <= 'd', isArrow = sent.last >= 'A' && sent.last <= 'D';
  // Small letters carry the held key themselves: "Esc [a" is Shift+Up, "Esc O a" Ctrl+Up.
  if (isSmall) held |= sent.kind == 'O' ? kCtrl : kShift;
  // The console keeps terminals from sending arrows so unless Ctrl is held.
  if (isArrow && sent.kind == 'O' && held == 0) held = kCtrl;
  return asXtermSends(find(kLetters, isSmall ? sent.last - 'a' + 'A' : sent.last), held);
}

}  // namespace

std::optional<TerminalKey> terminalKey(std::string_view sent) {
  if (sent.size() == 1) {
    const Key* key = find(kBytes, sent[0]);
    return key ? std::optional(TerminalKey{key->name, std::string(sent)}) : std::nullopt;
  }
  if (sent == "\x1b\r") return TerminalKey{withHeld(kAlt, L"enter"), ""};
  // The additional Esc stands for Alt and is cut off, as parse() expects just one.
  const bool isAlt = sent.starts_with("\x1b\x1b");
  const auto sequence = parse(sent.substr(isAlt ? 1 : 0));
  if (!sequence) return std::nullopt;
  const bool hasNumber = std::string_view("~^$u").find(sequence->last) != std::string_view::npos;
  return (hasNumber ? withNumber : withLetter)(*sequence, isAlt ? kAlt : 0);
}
