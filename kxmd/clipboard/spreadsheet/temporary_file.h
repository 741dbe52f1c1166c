#pragma once

#include <string_view>

#include "kxbase/string.h"
#include "win/files.h"

// What lay on the clipboard, as a file for as long as this lives.
class TemporaryFile {
 public:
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

// Blocks of the clipboard may end in zero bytes, which strict readers refuse in a text.
inline std::string_view withoutPadding(std::string_view text) {
  return text.substr(0, text.find_last_not_of('\0') + 1);
}
