#pragma once

#include <gtest/gtest.h>
#include <poll.h>
#include <pty.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <string>

#include "tests/support/module.h"
#include "tests/support/patience.h"

// A person who works with the program at a terminal.
class TerminalTest : public testing::Test {
 protected:
  TerminalTest()
      : home_(std::filesystem::path(testing::TempDir()) / ("terminal" + std::to_string(getpid()))) {
    std::filesystem::create_directories(home_);
  }
  ~TerminalTest() override {
    if (program_ > 0) kill(program_, SIGKILL);
    std::error_code error;  // a program that still ends may write there
    std::filesystem::remove_all(home_, error);
  }

  void start(const char* file = nullptr) { run(kProgram.c_str(), file); }

  // In a shell, which can stop it and go on with it.
  void startShell() { run("/bin/bash", "--norc"); }

  // Waits until the text is on the screen, and forgets all before its end. Answers what stood before it.
  std::string sees(const std::string& text) {
    std::size_t at;
    while ((at = seen_.find(text)) == std::string::npos)
      if (!look()) throw std::runtime_error("\"" + text + "\" isn't on the screen: " + seen_);
    const std::string before = seen_.substr(0, at);
    seen_.erase(0, at + text.size());
    return before;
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

  const std::string kProgram = std::filesystem::path(kModulePath).parent_path() / "kstx";
  std::filesystem::path home_;
  std::string kind = "xterm";

 private:
  void run(const char* program, const char* argument) {
    winsize size{50, 200, 0, 0};
    isGone_ = false;
    program_ = forkpty(&screen_, nullptr, nullptr, &size);
    if (program_ != 0) return;
    setenv("KSTX_HOME", home_.c_str(), 1);
    setenv("TERM", kind.c_str(), 1);
    chdir(home_.c_str());
    execl(program, program, argument, nullptr);
    _exit(127);
  }

  // Whether anything came.
  bool look() {
    pollfd waits{screen_, POLLIN, 0};
    char bytes[4096];
    if (poll(&waits, 1, std::chrono::milliseconds(kPatience).count()) <= 0) return false;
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
