#pragma once

#include <filesystem>
#include <string>
#include <vector>

// Copies of the libraries that the user loads, so that he may change his own files meanwhile. They go with
// the session.
class PrivateCopies {
 public:
  PrivateCopies() = default;
  ~PrivateCopies();
  PrivateCopies(const PrivateCopies&) = delete;
  PrivateCopies& operator=(const PrivateCopies&) = delete;

  // What to load in place of the file. Throws a std::runtime_error that says why it can't be.
  std::filesystem::path add(const std::filesystem::path& file);
  // After an unload: answers whether the library is in memory all the same.
  bool isResident(const std::filesystem::path& copy);
  // Whether the file is another one than when it was copied.
  static bool differs(const std::filesystem::path& file, const std::filesystem::path& copy);

 private:
  struct Copy {
    std::filesystem::path file;
    std::filesystem::path copy;
  };

  std::filesystem::path newFolder();

  std::filesystem::path folder_;
  int count_ = 0;
  std::vector<Copy> copies_;  // that are in memory
};

// What is to be done about one that stays.
constexpr const char* kStaysInMemory =
    "it doesn't leave memory before the session ends, and keeps its variables; built with -fno-gnu-unique it "
    "does leave";
