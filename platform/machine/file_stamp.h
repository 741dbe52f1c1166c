#pragma once

#include <cstdint>
#include <string>

// By which it is seen whether a file has been replaced since. One that isn't there has a stamp of its own.
struct FileStamp {
  std::uint64_t file = 0;
  std::int64_t seconds = 0, nanoseconds = 0;

  // Of the file with this machine's own path.
  static FileStamp of(const std::string& path);
  friend bool operator==(const FileStamp&, const FileStamp&) = default;
};
