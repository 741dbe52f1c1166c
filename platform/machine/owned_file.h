#pragma once

#include <string>
#include <string_view>

// A new file that belongs to this session for as long as the session runs, however that ends.
class OwnedFile {
 public:
  // None when a file of this name is there already, or can't be made.
  OwnedFile(const std::string& path, unsigned mode);
  ~OwnedFile();
  OwnedFile(const OwnedFile&) = delete;
  OwnedFile& operator=(const OwnedFile&) = delete;

  int descriptor() const { return file_; }  // -1 for none
  int error() const { return error_; }      // why

  // Answers whether all of it has reached the disk.
  bool write(std::string_view contents);

  // Whether there is such a file, and no running session owns it.
  static bool isLeft(const std::string& path);
  // Removes such a file; answers whether there was one.
  static bool removeLeft(const std::string& path);

 private:
  int file_ = -1;
  int error_ = 0;
};
