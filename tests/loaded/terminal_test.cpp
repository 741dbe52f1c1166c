/*
 * Runs the program in a terminal through whole sessions: drawing, saving, ending and starting
 * again, with input from keys, files and a pipe. The tests share a home folder per test, where
 * drawings and files of lines lie, and end() gives the exit status. What is saved is read back
 * from the drawing as text or seen in the next session.
 */
#include <fcntl.h>
#include <sys/inotify.h>
#include <sys/stat.h>

#include <algorithm>
#include <fstream>

#include "tests/support/terminal.h"

namespace {

using Terminal = TerminalTest;

constexpr const char* kEsc = "\x1b";
constexpr const char* kUp = "\x1b[A";

TEST_F(Terminal, DrawsSavesAndGoesOnTheNextDay) {
  start();
  sees("HELP lists the commands");
  sees("Command: ");
  keys("cir\t 5,5 2\r");  // the rest of the name, and answers ahead
  sees("Command: ");
  keys("line\r");
  sees("first point: ");
  keys(kEsc);
  sees("Command: ");
  keys("qsave\r");
  sees("File name <Drawing1.dwg> (Enter = Save, Esc = Cancel): ");
  keys("plan\r");
  sees("plan.dwg");
  sees("Command: ");
  keys("\x04");  // Ctrl+D
  EXPECT_EQ(end(), 0);

  start("plan.dwg");
  sees("plan.dwg");
  sees("Command: ");
  // The lines of the first session are still there, answers included. The fourth one back is the
  // CIRCLE command, and running it again makes the second object that LIST finds.
  keys(std::string(kUp) + kUp + kUp + kUp + "\r");  // past "plan", "qsave" and "line"
  sees("Command: ");
  keys("list all\r");
  sees("2 found");
  keys("\x03");  // Ctrl+C
  sees("Command: ");
  keys("quit\r");
  sees("yes, no, cancel");
  keys("no\r");
  EXPECT_EQ(end(), 0);
}

TEST_F(Terminal, CorrectsLettersInATextWithoutAnyHelp) {
  start();
  sees("Command: ");
  keys("mtext 0,0 90,-50\r");
  sees("Text (Enter = next line");
  keys("Helo\r");
  sees("Text (");
  keys("World\r");
  sees("World");
  sees("Text (");
  // The cursor starts on the empty third line. Two steps up and two to the right put it behind
  // "He" in "Helo". Delete then takes the "l" away, and "ll" makes "Hello".
  for (const char* key : {"\x1b[A", "\x1b[A", "\x1b[C", "\x1b[C"}) {  // up and right
    keys(key);
    sees("Text (");
  }
  keys("\x1b[3~");  // Delete
  sees("He|o");
  sees("Text (");
  keys("ll\x04");  // without Enter
  sees("Hell|o");
  sees("Text (");
  // The two letters came in with one Ctrl+D, so one step removes both and the next one brings both
  // back.
  keys("\x1a");  // Ctrl+Z
  sees("He|o");
  sees("Text (");
  keys("\x19");  // Ctrl+Y
  sees("Hell|o");
  sees("Text (");
  keys("\x04");  // Ctrl+D
  sees("Command: ");
  keys("list last\r");
  sees("1 found");
  keys("\r");
  sees("contents: Hello\\PWorld");
}

TEST_F(Terminal, TellsWhereACellIsTheLastOneDownwards) {
  start();
  sees("Command: ");
  // B1 has B2 below it, so Enter is offered as the way down. In B2 it means done, and the command
  // ends after "Mortar".
  keys("table 0,100 2 2\rtable edit last b1\r");
  sees("Text (Enter = cell below");
  keys("Brick\r");
  sees("Text (Enter = done");
  keys("Mortar\r");
  sees("Command: ");
}

// A text, a cell, a dialog and a file name take lines like any prompt.
TEST_F(Terminal, DrawsWhatAFileWithTheSameLinesDoes) {
  const std::string lines =
      "circle 30,30 10\ntext 10,70 5 0\nTitle\nsecond line\n\nmtext 0,60 90,20\nNotes\n\nend\n"
      "!key ctrl+enter\ntable 120,0 3 2\ntable edit last a1\n12.5\n30\n=Sum(A1:A2)\n!key ctrl+enter\n"
      "docprops title\nHouse\n\nfield\nDocument\nok\n10,90\nqsave\nplan\nquit\n";
  // Reads the saved drawing and removes it, so that the second run saves under the same name
  // without meeting the first file. What follows the start of the saving record is cut off, since
  // times differ between runs. Without such a record the whole text is compared.
  const auto takeDrawing = [&] {
    std::ifstream file(home_ / "plan.dwg");
    std::string text(std::istreambuf_iterator<char>(file), {});
    std::filesystem::remove(home_ / "plan.dwg");
    return text.substr(0, text.find("KxDbSavingRecord\n160"));  // when it was saved
  };
  start();
  sees("Command: ");
  std::string typed = lines;
  // Enter sends a carriage return from a keyboard, while lines in a file end with a line feed.
  std::replace(typed.begin(), typed.end(), '\n', '\r');
  keys(typed);
  EXPECT_EQ(end(), 0);
  const std::string drawing = takeDrawing();
  // Two missing files would both read as empty and compare equal, so one text of the drawing is
  // looked for first.
  EXPECT_NE(drawing.find("House"), std::string::npos);
  std::ofstream(home_ / "lines.txt") << lines;
  start("lines.txt");
  EXPECT_EQ(end(), 0);
  EXPECT_EQ(takeDrawing(), drawing);
}

// Whatever the system's language is, and though one of them isn't UTF-8.
TEST_F(Terminal, TakesFilesAndFoldersOfAnyName) {
  for (const char* language : {"C", "zh_CN.UTF-8"})
    for (const char* name : {"Entw\xC3\xBCrfe", "Gr\xFCn"}) {
      setenv("LANG", language, 1);
      std::filesystem::create_directories(home_ / name / "home");
      std::filesystem::copy_file(std::filesystem::path(kModulePath).parent_path() / "version_2.dwg",
                                 home_ / name / (std::string(name) + ".dwg"));
      // The folder with the unusual name becomes the home and the place for temporary files as
      // well, so the whole path has to be handled, not just the name of the drawing. The old home
      // is put back before the result is read.
      const std::filesystem::path before = std::exchange(home_, home_ / name);
      setenv("TMPDIR", home_.c_str(), 1);
      start((std::string(name) + ".dwg").c_str());
      sees("Command: ");
      keys("circle 1,1 1\rqsave\r");
      sees("Command: ");
      keys("quit\r");
      EXPECT_EQ(end(), 0) << name;
      home_ = before;
      unsetenv("TMPDIR");
      unsetenv("LANG");
      std::ifstream file(home_ / name / (std::string(name) + ".dwg"));
      const std::string text(std::istreambuf_iterator<char>(file), {});
      EXPECT_NE(text.find("KxDbCircle"), std::string::npos) << name;
      // The next language uses the same names, and copy_file fails where the target exists.
      std::filesystem::remove_all(home_ / name);
    }
}

TEST_F(Terminal, DoesFilesInTheCodePageOfTheLanguage) {
  setenv("LANG", "zh_CN.UTF-8", 1);
  // The bytes B1 DA are not valid UTF-8. In the code page that goes with the Chinese language they
  // are the one character expected below.
  std::ofstream(home_ / "lines.txt") << "text 0,0 5 0\n\xB1\xDA\n\nlist last\n\nquit\nno\n";
  start("lines.txt");
  unsetenv("LANG");
  sees("text: \u58C1");
  EXPECT_EQ(end(), 0);
}

// Another program writes only once.
TEST_F(Terminal, OpensAPipeOnlyOnce) {
  const std::string path = home_ / "lines", lines = "circle 0,0 15\nlist last\n\nquit\nno\n";
  ASSERT_EQ(mkfifo(path.c_str(), 0600), 0);
  // Opened for reading and writing, a pipe doesn't wait for a partner on Linux and can be filled
  // before the program starts. O_CLOEXEC keeps this end out of the program, which would otherwise
  // never see the end of the input.
  const int pipe = open(path.c_str(), O_RDWR | O_CLOEXEC), news = inotify_init1(IN_CLOEXEC);
  ASSERT_EQ(write(pipe, lines.data(), lines.size()), static_cast<ssize_t>(lines.size()));
  // Watched only after the test has opened the pipe itself, so that this opening isn't counted.
  inotify_add_watch(news, path.c_str(), IN_OPEN | IN_CLOSE_NOWRITE);
  start("lines");
  pollfd waits{news, POLLIN, 0};
  ASSERT_EQ(poll(&waits, 1, std::chrono::milliseconds(kPatience).count()), 1);
  inotify_event events[4];
  ASSERT_EQ(read(news, events, sizeof *events), static_cast<ssize_t>(sizeof *events));
  // Closed only after the program has opened the pipe, because the waiting lines are lost once
  // nobody holds it. This end could write, so closing it is no IN_CLOSE_NOWRITE event.
  close(pipe);
  sees("radius 15");
  EXPECT_EQ(end(), 0);
  // One event was read for the opening, so exactly one is left for the closing. Opening the pipe
  // again would add more.
  EXPECT_EQ(read(news, events, sizeof events), static_cast<ssize_t>(sizeof *events)) << "it was closed once";
  close(news);
}

TEST_F(Terminal, LosesNothingWhenTheConnectionGoes) {
  start();
  sees("Command: ");
  keys("circle 1,1 1\r");
  sees("Command: ");
  // The circle is neither saved nor is QUIT given, so the next start has to offer the drawing.
  end(SIGQUIT);
  start();
  sees("Drawings that were not saved");
  sees("Drawing1.dwg");
}

}  // namespace
