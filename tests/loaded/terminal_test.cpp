#include <gtest/gtest.h>
#include <poll.h>
#include <pty.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "tests/support/module.h"

namespace {

// A person who works with the program at a terminal.
class Terminal : public testing::Test {
 protected:
  Terminal() : home_(std::filesystem::path(testing::TempDir()) / ("terminal" + std::to_string(getpid()))) {
    std::filesystem::create_directories(home_);
  }
  ~Terminal() override {
    if (program_ > 0) kill(program_, SIGKILL);
    std::filesystem::remove_all(home_);
  }

  void start(const char* file = nullptr) {
    winsize size{50, 200, 0, 0};
    isGone_ = false;
    program_ = forkpty(&screen_, nullptr, nullptr, &size);
    if (program_ != 0) return;
    setenv("KSTX_HOME", home_.c_str(), 1);
    setenv("TERM", "xterm", 1);
    chdir(home_.c_str());
    const std::string program = std::filesystem::path(kModulePath).parent_path() / "kstx";
    execl(program.c_str(), program.c_str(), file, nullptr);
    _exit(127);
  }

  // Waits until the text is on the screen, and forgets all before its end.
  void sees(const std::string& text) {
    std::size_t at;
    while ((at = seen_.find(text)) == std::string::npos)
      if (!look()) throw std::runtime_error("\"" + text + "\" isn't on the screen: " + seen_);
    seen_.erase(0, at + text.size());
  }

  void keys(const std::string& typed) {
    ASSERT_EQ(write(screen_, typed.data(), typed.size()), static_cast<ssize_t>(typed.size()));
  }

  // The exit code, once nothing more comes.
  int end(int signal = 0) {
    if (signal) kill(program_, signal);
    while (look()) {
    }
    if (!isGone_) throw std::runtime_error("the program goes on: " + seen_);
    int status = 0;
    waitpid(std::exchange(program_, 0), &status, 0);
    close(screen_);
    seen_.clear();
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
  }

  std::filesystem::path home_;

 private:
  // Whether anything came.
  bool look() {
    constexpr int kLongest = 30'000;  // milliseconds
    pollfd waits{screen_, POLLIN, 0};
    char bytes[4096];
    if (poll(&waits, 1, kLongest) <= 0) return false;
    const ssize_t count = read(screen_, bytes, sizeof bytes);
    isGone_ = count <= 0;
    if (!isGone_) seen_.append(bytes, static_cast<std::size_t>(count));
    return !isGone_;
  }

  bool isGone_ = false;
  pid_t program_ = 0;
  int screen_ = -1;
  std::string seen_;
};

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
  sees("Text (Enter = next line, Ctrl+D = done, Esc = leave): ");
  keys("Helo\r");
  sees("Text (");
  keys("World\r");
  sees("World");
  sees("Text (");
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
  keys("\x04");  // Ctrl+D
  sees("Command: ");
  keys("list last\r");
  sees("1 found");
  keys("\r");
  sees("contents: Hello\\PWorld");
}

// A text, a cell, a dialog and a file name take lines like any prompt.
TEST_F(Terminal, DrawsWhatAFileWithTheSameLinesDoes) {
  const std::string lines =
      "circle 30,30 10\ntext 10,70 5 0\nTitle\nsecond line\n\nmtext 0,60 90,20\nNotes\n\nend\n"
      "!key ctrl+enter\ntable 120,0 3 2\ntable edit last a1\n12.5\n30\n=Sum(A1:A2)\n!key ctrl+enter\n"
      "docprops title\nHouse\n\nfield\nDocument\nok\n10,90\nqsave\nplan\nquit\n";
  const auto takeDrawing = [&] {
    std::ifstream file(home_ / "plan.dwg");
    std::string text(std::istreambuf_iterator<char>(file), {});
    std::filesystem::remove(home_ / "plan.dwg");
    return text.substr(0, text.find("KxDbSavingRecord\n160"));  // when it was saved
  };
  start();
  sees("Command: ");
  std::string typed = lines;
  std::replace(typed.begin(), typed.end(), '\n', '\r');
  keys(typed);
  EXPECT_EQ(end(), 0);
  const std::string drawing = takeDrawing();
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
      std::filesystem::remove_all(home_ / name);
    }
}

TEST_F(Terminal, DoesFilesInTheCodePageOfTheLanguage) {
  setenv("LANG", "zh_CN.UTF-8", 1);
  std::ofstream(home_ / "lines.txt") << "text 0,0 5 0\n\xB1\xDA\n\nlist last\n\nquit\nno\n";
  start("lines.txt");
  unsetenv("LANG");
  sees("text: \u58C1");
  EXPECT_EQ(end(), 0);
}

TEST_F(Terminal, LosesNothingWhenTheConnectionGoes) {
  start();
  sees("Command: ");
  keys("circle 1,1 1\r");
  sees("Command: ");
  end(SIGQUIT);
  start();
  sees("Drawings that were not saved");
  sees("Drawing1.dwg");
}

}  // namespace
