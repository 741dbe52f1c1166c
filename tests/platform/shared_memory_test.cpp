/*
 * Checks named memory and the clipboard between real processes, which share them through a folder
 * set on each Machine. Children forked by start act as the other programs and hold what they
 * opened until end kills them. The folder has to be set before the fork, since the child works
 * with the parent's copy of the machine.
 */
#include <csignal>
#include <cstring>
#include <filesystem>
#include <functional>

#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include "platform/machine/machine.h"
#include "platform/machine/memory.h"
#include "tests/support/host_test.h"
#include "win/clipboard_formats.h"
#include "win/file_mappings.h"

namespace {

constexpr const wchar_t* kName = L"Local\\Copied Cells";
constexpr std::size_t kSize = 4096;

class SharedMemoryTest : public testing::Test {
 protected:
  ~SharedMemoryTest() override { std::filesystem::remove_all(folder_); }

  // Another program, which lives until the test kills it or it is done.
  static pid_t start(const std::function<void()>& work) {
    // The child sends a byte once its work is done, and the read waits for it, so start returns
    // only when the result can be seen.
    int ready[2];
    EXPECT_EQ(pipe(ready), 0);
    const pid_t program = fork();
    if (program == 0) {
      work();
      (void)!::write(ready[1], "x", 1);
      // Keeps the child from running on into the rest of the test, and keeps its handles open.
      pause();
    }
    char byte = 0;
    EXPECT_EQ(::read(ready[0], &byte, 1), 1);
    close(ready[0]);
    close(ready[1]);
    return program;
  }
  // A killed process runs no cleanup of its own, so whatever it held must be released by its
  // death. Waiting makes sure that it is gone before the next check.
  static void end(pid_t program) {
    kill(program, SIGKILL);
    waitpid(program, nullptr, 0);
  }

  // Leaves the handle and the view open on purpose: they keep the memory alive for as long as the
  // process runs.
  static void write(const char* text) {
    const HANDLE memory = CreateFileMappingW(INVALID_HANDLE_VALUE, nullptr, PAGE_READWRITE, 0, kSize, kName);
    std::strcpy(static_cast<char*>(MapViewOfFile(memory, FILE_MAP_WRITE, 0, 0, 0)), text);
  }
  // None when there is no such memory.
  static std::string read() {
    // Only opens, never creates, and closes everything again, so that looking does not prolong the
    // life of the memory.
    const HANDLE memory = OpenFileMappingW(FILE_MAP_READ, FALSE, kName);
    const void* view = memory ? MapViewOfFile(memory, FILE_MAP_READ, 0, 0, kSize) : nullptr;
    if (!view) return "none";
    const std::string text = static_cast<const char*>(view);
    EXPECT_TRUE(UnmapViewOfFile(view));
    EXPECT_TRUE(CloseHandle(memory));
    return text;
  }

  static void copy(const wchar_t* format, const char* text) {
    ASSERT_TRUE(OpenClipboard(nullptr));
    EmptyClipboard();
    const HGLOBAL memory = GlobalAlloc(GMEM_MOVEABLE, std::strlen(text) + 1);
    std::strcpy(static_cast<char*>(GlobalLock(memory)), text);
    GlobalUnlock(memory);
    // The clipboard owns the memory from here on, so it is not freed. A null format stands for
    // plain text.
    SetClipboardData(format ? RegisterClipboardFormatW(format) : CF_TEXT, memory);
    CloseClipboard();
  }
  static std::string pasted(UINT format) {
    if (!IsClipboardFormatAvailable(format) || !OpenClipboard(nullptr)) return "none";
    const HGLOBAL memory = GetClipboardData(format);
    // The memory belongs to the clipboard, so the text is copied out before it closes.
    const std::string text = static_cast<const char*>(GlobalLock(memory));
    GlobalUnlock(memory);
    CloseClipboard();
    return text;
  }

  // The process id keeps test runs that go on at the same time apart.
  const std::string folder_ =
      std::filesystem::path(testing::TempDir()) / ("shared" + std::to_string(getpid()));
};

TEST_F(SharedMemoryTest, NamedMemoryLivesAsLongAsSomebodyHasIt) {
  Machine machine;
  machine.memory.shared.set(folder_);
  EXPECT_EQ(read(), "none");
  const pid_t first = start([] { write("cells"); });
  EXPECT_EQ(read(), "cells");
  // Writes into the memory the first made, and then keeps it alive when the first ends.
  const pid_t second = start([] {
    EXPECT_EQ(read(), "cells");
    write("others");
  });
  end(first);
  EXPECT_EQ(read(), "others");
  end(second);
  EXPECT_EQ(read(), "none");

  const HANDLE memory = CreateFileMappingW(INVALID_HANDLE_VALUE, nullptr, PAGE_READWRITE, 0, 8, kName);
  // Of eight bytes neither nine can be mapped nor one that starts behind the last.
  EXPECT_FALSE(MapViewOfFile(memory, FILE_MAP_READ, 0, 0, 9));
  EXPECT_FALSE(MapViewOfFile(memory, FILE_MAP_READ, 0, 8, 1));
  // The view alone keeps the memory and its name, even after the handle is closed.
  const void* view = MapViewOfFile(memory, FILE_MAP_READ, 0, 0, 0);
  CloseHandle(memory);
  EXPECT_FALSE(CloseHandle(memory));
  EXPECT_TRUE(OpenFileMappingW(FILE_MAP_READ, FALSE, kName));
  UnmapViewOfFile(view);
}

TEST_F(SharedMemoryTest, WhatOneProgramCopiedOthersPaste) {
  {
    // Without a shared folder the text stays within this machine, and the next one finds nothing.
    Machine machine;
    copy(nullptr, "private");
  }
  Machine machine;
  machine.memory.shared.set(folder_);
  EXPECT_EQ(pasted(CF_TEXT), "none");
  // Together with the child's "between" this makes the two processes count their formats
  // differently, so "Cells" has to be matched by name.
  RegisterClipboardFormatW(L"numbers differ");
  const pid_t program = start([] {
    RegisterClipboardFormatW(L"between");
    copy(L"Cells", "A1");
    // Left open, this shuts others out until the child dies. What it copied outlives it.
    OpenClipboard(nullptr);
  });
  const UINT cells = RegisterClipboardFormatW(L"Cells");
  EXPECT_TRUE(IsClipboardFormatAvailable(cells));
  EXPECT_FALSE(OpenClipboard(nullptr));
  end(program);
  EXPECT_EQ(pasted(cells), "A1");
  copy(nullptr, "text");
  EXPECT_EQ(pasted(cells), "none");
  EXPECT_EQ(pasted(CF_TEXT), "text");

  struct stat status {};
  ASSERT_EQ(stat(folder_.c_str(), &status), 0);
  // Only the owner may enter the folder.
  EXPECT_EQ(status.st_mode & 0777, 0700u);
}

// Somebody who can write there must not be able to make trouble.
TEST_F(SharedMemoryTest, ADamagedClipboardHoldsWhatCanBeRead) {
  Machine machine;
  machine.memory.shared.set(folder_);
  copy(nullptr, "text");
  const std::filesystem::path file = std::filesystem::path(folder_) / "clipboard";
  // Cuts one byte more each round, from a missing last byte down to an empty file.
  for (auto size = std::filesystem::file_size(file); size-- > 0;) {
    std::filesystem::resize_file(file, size);
    // Gives each round a time of its own, so a reader that goes by the time of the file can tell
    // that it changed.
    std::filesystem::last_write_time(
        file, std::filesystem::file_time_type::clock::now() + std::chrono::seconds(size + 1));
    EXPECT_EQ(pasted(CF_TEXT), "none");
  }
}

}  // namespace
