#include <fstream>

#include "strings/characters.h"
#include "tests/support/random_numbers.h"
#include "tests/support/terminal.h"

namespace {

// A line at which somebody types, and what the keys do to it.
struct Line {
  std::wstring text;
  std::size_t at = 0;

  void put(wchar_t c) { text.insert(at++, 1, c); }
  void erase(std::size_t from, std::size_t to) {
    text.erase(from, to - from);
    at = from;
  }
  static bool isInWord(wchar_t c) { return c != L'.'; }
  std::size_t wordEnd() const {
    std::size_t end = at;
    while (end < text.size() && !isInWord(text[end])) ++end;
    while (end < text.size() && isInWord(text[end])) ++end;
    return end;
  }
  std::size_t wordStart() const {
    std::size_t start = at;
    while (start > 0 && !isInWord(text[start - 1])) --start;
    while (start > 0 && isInWord(text[start - 1])) --start;
    return start;
  }
};

void left(Line& line) { line.at -= line.at > 0; }
void right(Line& line) { line.at += line.at < line.text.size(); }
void home(Line& line) { line.at = 0; }
void end(Line& line) { line.at = line.text.size(); }
void wordLeft(Line& line) { line.at = line.wordStart(); }
void wordRight(Line& line) { line.at = line.wordEnd(); }
void backspace(Line& line) { line.erase(line.at - (line.at > 0), line.at); }
void erase(Line& line) { line.erase(line.at, std::min(line.at + 1, line.text.size())); }
void eraseWord(Line& line) { line.erase(line.at, line.wordEnd()); }
void eraseToStart(Line& line) { line.erase(0, line.at); }
void eraseToEnd(Line& line) { line.erase(line.at, line.text.size()); }
void nothing(Line&) {}

// As xterm, the Linux console, screen, tmux, PuTTY and rxvt send them.
constexpr struct {
  const char* sent;
  void (*does)(Line&);
} kKeys[] = {
    {"\x1b[D", left},
    {"\x1b[C", right},
    {"\x1b[H", home},
    {"\x1b[F", end},
    {"\x1bOH", home},
    {"\x1bOF", end},
    {"\x1b[1~", home},
    {"\x1b[4~", end},
    {"\x1b[7~", home},
    {"\x1b[8~", end},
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
    {"\x7f", backspace},
    {"\b", backspace},
    {"\x1b[3~", erase},
    {"\x1b[3;5~", eraseWord},
    {"\x1b[3^", eraseWord},
    {"\x01", home},
    {"\x05", end},
    {"\x15", eraseToStart},
    {"\x0b", eraseToEnd},
    {"\x1b"
     "d",
     eraseWord},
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

class TerminalLine : public TerminalTest {
 protected:
  // What has been typed, and what stands on the line then. It never gets empty: a text would take the keys.
  std::string typeAtRandom(Line& line, std::wstring_view letters) {
    std::string typed;
    const auto put = [&](wchar_t c) {
      typed += text::toUtf8(std::wstring(1, c));
      line.put(c);
    };
    put(L'x');
    for (int i = 0; i < 25; ++i) {
      if (random_() % 2) {
        put(letters[random_() % letters.size()]);
        continue;
      }
      const auto& key = kKeys[random_() % std::size(kKeys)];
      Line after = line;
      key.does(after);
      if (after.text.empty()) continue;
      typed += key.sent;
      line = after;
    }
    return typed;
  }

  std::vector<std::string> history() const {
    std::ifstream file(home_ / "history");
    std::vector<std::string> lines;
    for (std::string line; std::getline(file, line);) lines.push_back(line);
    return lines;
  }

 private:
  RandomNumbers random_;
};

TEST_F(TerminalLine, EntersWhatStandsThere) {
  for (const char* terminal : {"xterm", "linux", "screen", "putty", "dumb", "nobody-knows-it"}) {
    kind = terminal;
    start();
    sees("Command: ");
    std::wstring contents;
    for (int i = 0; i < 15; ++i) {
      Line line;
      keys(typeAtRandom(line, L"xyzé中.") + "\r");
      sees("Unknown command \"" + text::toUtf8(line.text) + "\"");
    }
    keys("mtext 0,0 900,-50\r");
    sees("Text (");
    for (int i = 0; i < 10; ++i) {
      Line line;
      keys(typeAtRandom(line, L"xyzéö.") + "\r");
      sees("Text (");
      contents += line.text + L"\\P";
    }
    keys("z\x04\x04");
    sees("Command: ");
    keys("list last\r\r");
    sees("contents: " + text::toUtf8(contents) + "z\r\n");
    end(SIGKILL);
  }
}

std::string pasted(const std::string& text) { return "\x1b[200~" + text + "\x1b[201~"; }

TEST_F(TerminalLine, LeadsThroughCellsWithTab) {
  start();
  sees("Command: ");
  keys("table 0,0 3 4\rtable edit last a1\r");
  sees("Text (");
  keys("12\t30\t7\r");  // the last one has another below it
  sees("Text (");
  keys(pasted("a\tb\r\nc\td\r\n"));
  sees("d|");
  sees("Text (");
  keys("\x04");
  sees("Command: ");
  keys("list last\r");
  keys("\r");
  for (const char* cell : {"A1: 12", "B1: 30", "C1: 7", "C2: a", "D2: b", "C3: c", "D3: d"}) sees(cell);
}

TEST_F(TerminalLine, ShowsPastedLinesBeforeTheyDoAnything) {
  start();
  sees("Command: ");
  keys("circle 1,1 1\r");
  sees("Command: ");
  keys(pasted("Dear all,\nerase all\n\n"));
  sees("erase all");
  keys("\x03");
  sees("Command: ");
  keys("list all\r");
  sees("1 found");
  keys("\r");
  sees("Command: ");
  keys(pasted("circle\n5,5\n2\nlist last"));
  sees("list last");
  keys("\r\r");
  sees("radius 2");
}

TEST_F(TerminalLine, PastesALongTextAsOneStep) {
  start();
  sees("Command: ");
  keys("mtext 0,0 90,-50\r");
  sees("Text (");
  std::string lines;
  for (int i = 1; i <= 1000; ++i) lines += "line " + std::to_string(i) + "\n";
  keys("!x\r");
  sees("!x");
  sees("Text (");
  keys(pasted(lines + "end"));
  sees("line 1000");
  sees("end|");
  sees("Text (");
  keys("!key ctrl+z\r");
  sees("  !x\r\n  |");
  sees("Text (");
  keys("\x04");
  sees("Command: ");
}

TEST_F(TerminalLine, WritesLinesThatOnlyBeginLikeSteps) {
  start();
  sees("Command: ");
  keys("mtext 0,0 900,-50\r");
  std::string contents;
  for (const std::string line :
       {"!esc here", "!enter  the room", "!press hard", "!wait for it", "!key bolt", "!close"}) {
    sees("Text (");
    keys(line + "\r");
    if (line != "!close") contents += line + "\\P";
  }
  sees("\"!close\" can't be done here");
  keys("z\x04\x04");
  sees("Command: ");
  keys("list last\r\r");
  sees("contents: " + contents + "z\r\n");
}

TEST_F(TerminalLine, AsksAboutLettersOfATextThatIsLeft) {
  start();
  for (const std::string key : {"\x1b", "\x03"}) {
    sees("Command: ");
    keys("mtext 0,0 900,-50\r");
    sees("Text (");
    keys("one\r");
    sees("Text (");
    keys("two");
    sees("two");
    keys(key);
    sees("yes, no, cancel");
    keys("yes\r");
    sees("Command: ");
    keys("list last\r\r");
    sees("contents: one\\Ptwo\r\n");
  }
}

TEST_F(TerminalLine, KeepsWhatEachOfTwoSessionsTypes) {
  start();
  sees("Command: ");
  keys("circle 1,1 1\r");
  sees("Command: ");
  std::ofstream(home_ / "history", std::ios::app) << "line 0,0 5,5\n";  // the other session
  keys("list all\r");
  sees("1 found");
  end(SIGKILL);
  EXPECT_EQ(history(), (std::vector<std::string>{"circle 1,1 1", "line 0,0 5,5", "list all"}));
}

TEST_F(TerminalLine, IsThereAgainAfterAStop) {
  startShell();
  keys("PS1=shell; " + kProgram + "\r");
  sees("Command: ");
  keys("circle 0,0 1");
  sees("circle 0,0 1");
  keys("\x1a");  // Ctrl+Z
  sees("Stopped");
  sees("shell");
  keys("fg\r");
  sees("Command: circle 0,0 1");
  keys("5\r");
  sees("Command: ");
  keys("list last\r\r");
  sees("radius 15");
  sees("Command: ");
  keys("quit\r");
  sees("yes, no, cancel");
  keys("no\r");
  sees("shell");
  keys("exit\r");
  EXPECT_EQ(end(), 0);
}

TEST_F(TerminalLine, TakesAllThatIsTypedAhead) {
  start();
  sees("Command: ");
  const std::string word(6000, 'x');
  keys("!wait 300\r" + word + "\r");
  sees("Unknown command \"" + word + "\"");
}

}  // namespace
