#pragma once

#include <string>

// The time in which this session alone may replace a file: what it compares then is what it replaces. It may
// be taken again meanwhile, as every replacing does. The others wait, so that no question belongs here.
class FileTurn {
 public:
  // Of the file with this machine's own path.
  explicit FileTurn(const std::string& path);
  ~FileTurn();
  FileTurn(const FileTurn&) = delete;
  FileTurn& operator=(const FileTurn&) = delete;

  // False when the others have taken too long.
  bool isOurs() const { return isOurs_; }

 private:
  const std::string sign_;
  bool isOurs_;
};
