/*
 * Drives the program's command line through a terminal: each test types keys and waits for what
 * the screen shows. Prompts are waited for between the keys, so an answer goes out once its
 * question is there, save where typing ahead is the point. Drawings are checked by what LIST
 * prints and typed lines by the history file in the test's home folder. Control bytes stand in the
 * strings as a keyboard sends them, such as \x04 for Ctrl+D.
 */
#include <fstream>

#include "tests/support/terminal.h"

namespace {

class TerminalLine : public TerminalTest {
 protected:
  // Gives one entry for each line, oldest first. A file that doesn't exist gives an empty list,
  // since the first getline fails.
  std::vector<std::string> history() const {
    std::ifstream file(home_ / "history");
    std::vector<std::string> lines;
    for (std::string line; std::getline(file, line);) lines.push_back(line);
    return lines;
  }
};

// Wraps the text in the marks of bracketed paste, by which a program tells pasted lines from typed
// ones.
std::string pasted(const std::string& text) { return "\x1b[200~" + text + "\x1b[201~"; }

TEST_F(TerminalLine, LeadsThroughCellsWithTab) {
  start();
  sees("Command: ");
  keys("table 0,0 3 4\rtable edit last a1\r");
  sees("Text (");
  // Tab goes right and Enter goes down: 12, 30 and 7 land in A1, B1 and C1, and the next text
  // asked for is C2. The paste starts there, so its two rows of two fill C2:D3.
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

// Spreadsheets have empty cells where merged ones cover others.
TEST_F(TerminalLine, PastesAmongMergedCells) {
  start();
  sees("Command: ");
  // A1 covers A2 after the merge, and B2 holds a text that the paste has to replace.
  keys("table 0,0 2 2\rtable merge last a1:a2\rtable write last b2 old\rtable edit last a1\r");
  sees("Text (");
  // The empty field that begins the second row belongs to the covered A2, so 2 goes to B2. The
  // third row has no place in a table of two rows, and the list below expects A3 and B3 to have
  // been added for it.
  keys(pasted("Oak\t1\r\n\t2\r\nElm\t3\r\n"));
  sees("3|");
  sees("Text (");
  keys("\x04");
  sees("Command: ");
  keys("list last\r\r");
  sees("A1: Oak\r\n  B1: 1\r\n  B2: 2\r\n  A3: Elm\r\n  B3: 3\r\n");
}

// Spreadsheets put quotation marks around cells with several lines. Others have typed theirs.
TEST_F(TerminalLine, PastesCellsWithSeveralLines) {
  start();
  sees("Command: ");
  keys("table 0,0 5 2\rtable write last a1 old\rtable edit last a1\r");
  sees("Text (");
  // Five rows, each with another use of quotation marks. An empty field empties A1. Marks around
  // several lines are taken off, and doubled ones inside become single. Marks around one line, or
  // around part of it, stay. A mark that is alone in its cell stays too and must not swallow the
  // tab and the rows up to the next mark.
  keys(pasted("\t1\r\n\"Oak\r\n\"\"red\"\" beam\"\t3\r\n\"Oak\"\t\"A\" frame\r\n\"\t5\r\n\"\tlast\r\n"));
  sees("last|");
  sees("Text (");
  keys("\x04");
  sees("Command: ");
  keys("list last\r\r");
  for (const char* cells :
       {"high\r\n  B1: 1\r\n", "  A2: Oak\r\n\"red\" beam\r\n  B2: 3\r\n",
        "  A3: \"Oak\"\r\n  B3: \"A\" frame\r\n", "  A4: \"\r\n  B4: 5\r\n", "  A5: \"\r\n  B5: last\r\n"})
    sees(cells);
  // What was typed there stays before the first cell.
  const struct {
    // A1 still holds the text of the round before, yet "new" is expected once, so typed letters
    // replace it. The first two pastes begin with a tab and go on to B1; the third begins with a
    // quoted cell, whose lines join "new " in A1.
    std::string typed, cells;
    const char* shown;
  } kBehindLetters[] = {{"new", "\t2\r\n", "A1: new\r\n  B1: 2\r\n"},
                        {"new\x04", "\t2\r\n", "A1: new\r\n  B1: 2\r\n"},
                        {"new ", "\"Oak\r\nbeam\"\t2\r\n", "A1: new Oak\r\nbeam\r\n  B1: 2\r\n"}};
  for (const auto& [typed, cells, shown] : kBehindLetters) {
    sees("Command: ");
    keys("table edit last a1\r");
    sees("Text (");
    keys(typed);
    sees("new");
    // Ctrl+D has already taken the letters into the text here, which brings one more prompt before
    // the paste may follow.
    if (typed.ends_with('\x04')) sees("Text (");
    keys(pasted(cells));
    sees("2|");
    sees("Text (");
    keys("\x04");
    sees("Command: ");
    keys("list last\r\r");
    sees(shown);
  }
}

TEST_F(TerminalLine, BeginsAWindowOnlyWhereTheQuestionForItsOtherCornerIsRead) {
  start();
  sees("Command: ");
  keys("circle 50,50 10\rcircle 75,70 3\rcircle 100,90 10\r");
  // Both points stand on one line, so the second is read as a point of its own and finds nothing,
  // though a window between them would hold the circle at 75,70.
  keys("erase 50,50 100,90\r\r");
  sees("Select objects: 50,50");
  ASSERT_NE(sees("100,90").find("0 found"), std::string::npos);
  sees("Command: ");
  // Enter after the first point brings the question for the other corner. The window from 60,65 to
  // 90,75 holds the circle at 75,70, which reaches from 72,67 to 78,73, so two of the three
  // remain.
  keys("erase 60,65\r");
  sees("opposite corner: ");
  keys("90,75\r");
  sees("1 found");
  keys("\rlist all\r\r");
  sees("2 found");
}

TEST_F(TerminalLine, CompletesNamesBehindWhatTakesThem) {
  start();
  sees("Command: ");
  keys("-layer make Walls\r\r");
  sees("Command: ");
  // The letters before Tab are completed as the name of a layer, not of a command. -LAYER needs a
  // second Enter to end, CLAYER doesn't.
  for (const char* line : {"-layer set Wa\t\r\r", "clayer Wa\t\r"}) {
    keys(line);
    sees(": Walls");
    sees("Command: ");
  }
  keys("textstyle Sta\t\r");
  sees(": Standard");
}

TEST_F(TerminalLine, ShowsPastedLinesBeforeTheyDoAnything) {
  start();
  sees("Command: ");
  keys("circle 1,1 1\r");
  sees("Command: ");
  // The paste contains line breaks that would run ERASE if they counted as Enter. Ctrl+C drops all
  // of it, and LIST still finds the circle.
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
  // The first Enter runs the pasted lines, the second ends the selection of LIST. Radius 2 belongs
  // to the pasted circle; the earlier one has radius 1.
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
  // One step back has to remove all 1001 pasted lines and leave "!x" with the cursor on the empty
  // line below. Were each line a step of its own, 1000 would remain.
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
       {"!esc here", "!enter  the room", "!press hard", "!wait for it", "!key bolt", "!click  here",
        "!set it up", "!pick up", "!text !text 5", "!text !close", "!close"}) {
    sees("Text (");
    keys(line + "\r");
    // "!text " is taken off once and the rest is written as it is: "!text !text 5" gives "!text
    // 5", and "!text !close" gives "!close". The bare "!close" is refused, so it is left out of
    // the expected contents.
    const std::string text = line.starts_with("!text ") ? line.substr(6) : line;
    if (line != "!close") contents += text + "\\P";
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
    // "two" has not been entered yet when the key comes, but "yes" has to keep it along with the
    // finished line.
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
  // The temporary stream is closed at the end of the statement, so the line is in the file before
  // LIST is typed.
  std::ofstream(home_ / "history", std::ios::app) << "line 0,0 5,5\n";  // the other session
  keys("list all\r");
  sees("1 found");
  // SIGKILL can't be caught, so nothing can be written on the way out: each line must have reached
  // the file when it was entered, behind the other session's line and without replacing it.
  end(SIGKILL);
  EXPECT_EQ(history(), (std::vector<std::string>{"circle 1,1 1", "line 0,0 5,5", "list all"}));
}

TEST_F(TerminalLine, KeepsWhatIsTypedIntoAnEarlierOneWhileOthersAreLookedAt) {
  start();
  sees("Command: ");
  const std::string lookAtAnother = "\x1b[A\x1b[B";  // up and down
  // Up brings "two", which becomes "twoa". Looking at "one" and coming back must keep the added
  // letter, and so again after "b", until "twoabc" is entered.
  keys("one\rtwo\r\x1b[Aa" + lookAtAnother + "b" + lookAtAnother + "c\r");
  sees("Unknown command \"twoabc\"");
  // The first Up gives "twoabc", the second the older entry, which must still read "two".
  keys("\x1b[A\x1b[A\r");
  sees("Unknown command \"two\"");
}

TEST_F(TerminalLine, IsThereAgainAfterAStop) {
  startShell();
  // A shell is needed to stop the program and bring it back. Its prompt is set to a word that can
  // be waited for.
  keys("PS1=shell; " + kProgram + "\r");
  sees("Command: ");
  keys("circle 0,0 1");
  sees("circle 0,0 1");
  keys("\x1a");  // Ctrl+Z
  sees("Stopped");
  sees("shell");
  keys("fg\r");
  sees("Command: circle 0,0 1");
  // The line came back with its letters, so 5 goes behind the 1 and makes the radius 15.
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

TEST_F(TerminalLine, TakesBackWithCtrlZWhileATextIsEdited) {
  startShell();
  keys("PS1=shell; " + kProgram + "\r");
  sees("Command: ");
  keys("mtext 0,0 90,-50\r");
  sees("Text (");
  keys("one\x04");
  sees("one|");
  sees("Text (");
  // While a text is edited Ctrl+Z undoes instead of stopping the program. "one" was taken by
  // Ctrl+D, so this step removes it from the text.
  keys("\x1a");
  sees("  |");
  sees("Text (");
  keys("wrong");
  sees("wrong");
  keys("\x1atwo\x04");  // only the letters that are not in the text yet
  sees("  two|");
  sees("Text (");
  keys("\x04");
  sees("Command: ");
  keys("circle 0,0\r");
  sees("radius of circle: ");
  keys("7");
  sees("7");
  // No text is edited at this prompt, so the same key stops the program.
  keys("\x1a");
  sees("Stopped");
  sees("shell");
  keys("fg\r");
  sees("radius of circle: ");
  keys("5\r");
  sees("Command: ");
  keys("list all\r\r");
  sees("contents: two\r\n");
  sees("radius 5.0");
}

TEST_F(TerminalLine, LeadsThroughCellsWithArrowsBehindLetters) {
  start();
  sees("Command: ");
  keys("table 0,0 3 2\rtable edit last a1\r");
  // An arrow takes the letters before it and moves on: 4 goes to A1, 5 to A2 and 6 to A3. The last
  // one goes up because A3 is in the bottom row.
  for (const char* typed : {"4\x1b[B", "5\x1b[B", "6\x1b[A"}) {
    sees("Text (");
    keys(typed);
  }
  sees("Text (");
  keys("\x04");
  sees("Command: ");
  keys("list last\r\r");
  for (const char* cell : {"A1: 4", "A2: 5", "A3: 6"}) sees(cell);
}

TEST_F(TerminalLine, TakesAllThatIsTypedAhead) {
  start();
  sees("Command: ");
  // More than the 4096 bytes that Linux holds for a line in a terminal's own input buffer. The
  // program is kept waiting meanwhile, so it has to collect the letters itself to lose none.
  const std::string word(6000, 'x');
  keys("!wait 300\r" + word + "\r");
  sees("Unknown command \"" + word + "\"");
}

}  // namespace
