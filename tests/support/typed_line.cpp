#include "tests/support/typed_line.h"

#include <algorithm>

#include "strings/characters.h"

namespace {

bool isInWord(wchar_t c) { return std::wstring_view(L" .,<-").find(c) == std::wstring_view::npos; }

using Line = TypedLine;

void left(Line& line) { line.at -= line.at > 0; }
void right(Line& line) { line.at += line.at < line.text.size(); }
void home(Line& line) { line.at = 0; }
void end(Line& line) { line.at = line.text.size(); }
void wordLeft(Line& line) { line.at = line.wordStart(); }
void wordRight(Line& line) { line.at = line.wordEnd(); }
void backspace(Line& line) { line.erase(line.at - (line.at > 0), line.at); }
void erase(Line& line) { line.erase(line.at, std::min(line.at + 1, line.text.size())); }
void eraseWord(Line& line) { line.erase(line.at, line.wordEnd()); }
void eraseWordBefore(Line& line) { line.erase(line.wordStart(), line.at); }
void eraseToStart(Line& line) { line.erase(0, line.at); }
void eraseToEnd(Line& line) { line.erase(line.at, line.text.size()); }
void eraseToBlank(Line& line) {
  std::size_t start = line.at;
  while (start > 0 && line.text[start - 1] == L' ') --start;
  while (start > 0 && line.text[start - 1] != L' ') --start;
  line.erase(start, line.at);
}
void exchange(Line& line) {
  if (line.at == 0 || line.text.size() < 2) return;
  line.at = std::min(line.at + 1, line.text.size());
  std::swap(line.text[line.at - 2], line.text[line.at - 1]);
}
void paste(Line& line) { line.put(L"yéx"); }
void nothing(Line&) {}

struct Key {
  const char* sent;
  void (*does)(Line&);
};

// As xterm, the Linux console, screen, tmux, PuTTY and rxvt send them.
constexpr Key kKeys[] = {
    {"\x1b[D", left},
    {"\x1b[C", right},
    {"\x02", left},
    {"\x06", right},
    {"\x1b[H", home},
    {"\x1b[F", end},
    {"\x1bOH", home},
    {"\x1bOF", end},
    {"\x1b[1~", home},
    {"\x1b[4~", end},
    {"\x1b[7~", home},
    {"\x1b[8~", end},
    {"\x01", home},
    {"\x05", end},
    {"\x1b[1;5D", wordLeft},
    {"\x1b[1;5C", wordRight},
    {"\x1b[5D", wordLeft},
    {"\x1b[5C", wordRight},
    {"\x1bOD", wordLeft},
    {"\x1bOC", wordRight},
    {"\x1bOd", wordLeft},
    {"\x1bOc", wordRight},
    {"\x1b[1;3D", wordLeft},
    {"\x1b\x1b[D", wordLeft},
    {"\x1b\x1b[C", wordRight},
    {"\x1b"
     "b",
     wordLeft},
    {"\x1b"
     "f",
     wordRight},
    {"\x7f", backspace},
    {"\b", backspace},
    {"\x1b[3~", erase},
    {"\x1b[3;5~", eraseWord},
    {"\x1b[3^", eraseWord},
    {"\x1b"
     "d",
     eraseWord},
    {"\x1b\x7f", eraseWordBefore},
    {"\x17", eraseToBlank},
    {"\x15", eraseToStart},
    {"\x0b", eraseToEnd},
    {"\x14", exchange},
    {"\x1b[200~yéx\x1b[201~", paste},
    // Taken away and put back, by undoing it or from what was taken; the earlier line and back.
    {"\x05\x15\x1f", end},
    {"\x05\x15\x19", end},
    {"\x1b[A\x1b[B", end},
    {"\x1b[15~", nothing},
    {"\x1b[[B", nothing},
    {"\x1bOP", nothing},
    {"\x1b[1;2P", nothing},
    {"\x1b[I", nothing},
    {"\x1b[2~", nothing},
    {"\x1b[1;6H", nothing},
    {"\x1b[24;2~", nothing},
    {"\x1b[>0;1c", nothing},
};
constexpr Key kNotInTexts[] = {{"\x04", erase}, {"\t", nothing}, {"\x1b[Z", nothing}};

// All names are in English.
bool mayBeginName(const Line& line) {
  return std::all_of(line.text.begin(), line.text.begin() + static_cast<std::ptrdiff_t>(line.at),
                     [](wchar_t c) { return c < 0x80; });
}

}  // namespace

void TypedLine::put(std::wstring_view letters) {
  text.insert(at, letters);
  at += letters.size();
}

void TypedLine::erase(std::size_t from, std::size_t to) {
  text.erase(from, to - from);
  at = from;
}

std::size_t TypedLine::wordEnd() const {
  std::size_t end = at;
  while (end < text.size() && !isInWord(text[end])) ++end;
  while (end < text.size() && isInWord(text[end])) ++end;
  return end;
}

std::size_t TypedLine::wordStart() const {
  std::size_t start = at;
  while (start > 0 && !isInWord(text[start - 1])) --start;
  while (start > 0 && isInWord(text[start - 1])) --start;
  return start;
}

std::string typeAtRandom(RandomNumbers& random, TypedLine& line, std::wstring_view letters, bool hasTab,
                         const std::wstring& before, bool isCell) {
  constexpr int kCount = 25;
  std::string typed = "x";
  line.put(L"x");
  if (!before.empty() && !isCell && random() % 4 == 0) {
    typed += "\x1b[A";
    line = {before, before.size()};
  }
  for (int i = 0; i < kCount; ++i) {
    if (random() % 2) {
      const wchar_t letter = letters[random() % letters.size()];
      typed += text::toUtf8({&letter, 1});
      line.put({&letter, 1});
      continue;
    }
    const std::size_t count = std::size(kKeys) + (hasTab ? std::size(kNotInTexts) : 0);
    const std::size_t chosen = random() % count;
    const Key& key = chosen < std::size(kKeys) ? kKeys[chosen] : kNotInTexts[chosen - std::size(kKeys)];
    TypedLine after = line;
    key.does(after);
    if (isCell && std::string_view(key.sent).starts_with("\x1b[A")) continue;
    if (after.text.empty() || (key.sent[0] == '\t' && mayBeginName(line))) continue;
    typed += key.sent;
    line = after;
  }
  return typed;
}
