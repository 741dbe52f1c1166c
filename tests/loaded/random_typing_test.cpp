#include <algorithm>
#include <fstream>
#include <sstream>

#include "strings/characters.h"
#include "tests/support/terminal.h"
#include "tests/support/typed_line.h"

namespace {

// Whatever keys somebody presses, what stands on the line is what is entered.
class RandomTyping : public TerminalTest {
 protected:
  // Several lines have Enter between them.
  void enter(const std::string& lines) {
    keys(lines + "\r");
    const std::string last = lines.substr(0, lines.find_last_not_of('\r') + 1);
    before_ = text::fromUtf8(last.substr(last.rfind('\r') + 1));
  }

  // Answers what stands on the line then, which Enter hasn't ended yet.
  std::string type(std::wstring_view letters, bool hasTab = true, bool isCell = false) {
    const bool takesBlanks = letters.find(L' ') != letters.npos || !hasTab;
    const bool mayComeAgain = takesBlanks || before_.find(L' ') == before_.npos;
    TypedLine line;
    keys(typeAtRandom(random_, line, letters, hasTab, mayComeAgain ? before_ : L"", isCell));
    return text::toUtf8(line.text);
  }

  std::string typeAndEnter(std::wstring_view letters, bool hasTab = true, bool isCell = false) {
    const std::string line = type(letters, hasTab, isCell);
    keys("\r");
    if (line.find_first_not_of(' ') != line.npos) before_ = text::fromUtf8(line);  // others don't come again
    return line;
  }

  // Esc and what follows would be another key, and Ctrl+C goes before what was typed ahead.
  void typeAndGiveUp(std::wstring_view letters, bool hasTab) {
    type(letters, hasTab);
    keys("\x05~");  // at the end
    sees("~");
    keys(random_() % 2 ? "\x1b" : "\x03");
    sees("*Cancel*");
  }

  // The log of the command line has what answered this prompt.
  std::vector<std::string> answersTo(const std::string& prompt) const {
    std::stringstream log;
    log << std::ifstream(home_ / "Documents/Drawing1.log").rdbuf();
    const std::string text = log.str();
    std::vector<std::string> answers;
    for (std::size_t at = text.find(prompt); at != text.npos; at = text.find(prompt, at)) {
      at += prompt.size();
      const std::string answer = text.substr(at, text.find('\n', at) - at);
      if (answer != "*Cancel*") answers.push_back(answer);
    }
    return answers;
  }

  RandomNumbers random_;
  std::wstring before_;  // what was entered last
};

constexpr struct {
  const char* command;
  const char* prompt;
  const wchar_t* letters;  // that make no command and no option
  bool hasTab = true;      // which completes the names that are there already
} kPrompts[] = {
    {"circle", "Specify center point for circle: ", L"xyqé中.,<"},
    {"circle 0,0", "Specify radius of circle: ", L"xyqé中.,"},
    {"text 0,0 5", "Specify rotation angle of text <0>: ", L"xyqé中.<"},
    {"delay", "Enter delay time (milliseconds): ", L"xyqé中.-"},
    {"layer", "FIlter/Reconcile]: ", L"xyqé中.-"},
    {"layer make", "Enter name for new layer: ", L"xyqé中- ", false},
    {"attdef tag", "Enter attribute prompt: ", L"xyqé中., "},
    {"erase", "Select objects: ", L"xyqé中.,"},
};

TEST_F(RandomTyping, AnswersPrompts) {
  start();
  sees("Command: ");
  enter("logfilemode 1");
  sees("is logged in");
  for (const auto& [command, prompt, letters, hasTab] : kPrompts) {
    std::vector<std::string> entered;
    for (int i = 0; i < 12; ++i) {
      enter(command);
      if (random_() % 4)
        entered.push_back(typeAndEnter(letters, hasTab));
      else
        typeAndGiveUp(letters, hasTab);
      keys("\x07\x07");  // Ctrl+G gives up, also the options before
    }
    enter("done");
    sees("Unknown command \"done\"");
    EXPECT_EQ(answersTo(prompt), entered) << command;
  }
}

TEST_F(RandomTyping, GivesCommandsNamesAndTexts) {
  for (const char* terminal : {"xterm", "linux", "screen", "putty", "dumb", "nobody-knows-it"}) {
    kind = terminal;
    start();
    sees("Command: ");
    enter("first\rsecond");  // so that there are earlier lines
    for (int i = 0; i < 15; ++i) sees("Unknown command \"" + typeAndEnter(L"xyzé中.") + "\"");

    enter("mtext 0,0 900,-50");
    std::string contents;
    for (int i = 0; i < 10; ++i) contents += typeAndEnter(L"xyzéö.", false) + "\\P";
    keys("z\x04\x04");
    enter("list last\r");
    sees("contents: " + contents + "z\r\n");

    enter("table 0,0 12 1\rtable edit last a1");
    std::vector<std::string> cells;
    for (int i = 0; i < 10; ++i) cells.push_back(typeAndEnter(L"xyzéö. ", false, true));
    keys("\x04");
    enter("list last\r");
    for (std::size_t i = 0; i < cells.size(); ++i)
      sees("A" + std::to_string(i + 1) + ": " + cells[i] + "\r\n");

    for (int i = 0; i < 5; ++i) {
      enter("text 0,0 5 0");
      const std::string line = typeAndEnter(L"xyzéö. ", false);
      enter("\rlist last\r");
      sees("text: " + line + "\r\n");
    }
    for (int i = 0; i < 5; ++i) {
      enter("open");
      sees("C:\\" + typeAndEnter(L"xyzéö-") + ".dwg\r\n");
      keys("\x07\x07");
    }
    end(SIGKILL);
  }
}

}  // namespace
