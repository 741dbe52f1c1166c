#pragma once

#include <filesystem>
#include <string>
#include <vector>

// Copies of the libraries that the user loads, and of those that stand in folders around them and are used by
// them, so that he may change his own files meanwhile. They go with the session.
class PrivateCopies {
 public:
  using Paths = std::vector<std::filesystem::path>;

  PrivateCopies() = default;
  ~PrivateCopies();
  PrivateCopies(const PrivateCopies&) = delete;
  PrivateCopies& operator=(const PrivateCopies&) = delete;

  // What to load in place of the file, and then the copies that come with it. Throws a std::runtime_error
  // that says why it can't be loaded.
  Paths add(const std::filesystem::path& file);
  // After an unload: drops what is no longer in memory.
  void tidy();
  bool isInMemory(const std::filesystem::path& copy) const;
  // Whether the user's file is another one than when it was copied.
  bool hasChanged(const std::filesystem::path& copy) const;

 private:
  struct Copy {
    std::filesystem::path file;
    std::filesystem::path copy;
  };

  void beginFolder();
  std::string withOwnNames(std::string text) const;
  const Copy* find(const std::filesystem::path& copy) const;
  std::filesystem::path mainCopy(const std::filesystem::path& file);
  bool copyUsed(const Paths& libraries);
  void copy(const std::filesystem::path& to);

  std::filesystem::path folder_;
  int count_ = 0;
  std::vector<Copy> copies_;  // that are in memory
};

// What is to be done about one that stays.
constexpr const char* kStaysInMemory =
    "it doesn't leave memory before the session ends, and keeps its variables; built with -fno-gnu-unique it "
    "does leave";
