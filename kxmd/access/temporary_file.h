#pragma once

#include <string_view>

#include "kxbase/string.h"
#include "win/files.h"

// A file for other programs, for as long as this lives.
class TemporaryFile {
 public:
  TemporaryFile() = default;
  // The prefix has three letters. Without a path it couldn't be written.
  TemporaryFile(const wchar_t* prefix, std::string_view contents);
  ~TemporaryFile() {
    if (!name_.isEmpty()) DeleteFileW(name_);
  }
  TemporaryFile(const TemporaryFile&) = delete;
  TemporaryFile& operator=(const TemporaryFile&) = delete;

  const KxString& path() const { return path_; }

 private:
  KxString name_;
  KxString path_;
};
