#pragma once

#include <string>
#include <string_view>

// A lock that one holder has at a time, also among programs; whatever way he ends, it is free then.
class FileLock {
 public:
  FileLock() = default;
  // Waits for the others.
  explicit FileLock(const std::string& path);
  ~FileLock() { release(); }
  FileLock(const FileLock&) = delete;
  FileLock& operator=(const FileLock&) = delete;

  // Answers at once whether it got the lock.
  bool tryTake(const std::string& path);
  void release();

 private:
  int file_ = -1;
};

// Whether the folder is the user's, and nobody else can look into it.
bool isUsersAlone(const std::string& folder);
// Makes it where there is none.
bool makeUsersAlone(const std::string& folder);

// Where the running programs of a user keep what they share. Nobody else can look into it.
class SharedFolder {
 public:
  SharedFolder() = default;
  ~SharedFolder();
  SharedFolder(const SharedFolder&) = delete;
  SharedFolder& operator=(const SharedFolder&) = delete;

  // Without a folder, or with one that belongs to somebody else, this program shares with itself.
  void set(const std::string& folder);
  bool isShared() const { return isShared_; }

  // Of a file in it; empty when there can't be one.
  std::string path(std::string_view file);

 private:
  std::string folder_;
  bool isShared_ = false;
};
