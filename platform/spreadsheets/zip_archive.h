#pragma once

#include <functional>
#include <string>
#include <string_view>

struct zip;

// The files that are packed in one. What can't be read is an exception that says why.
class ZipArchive {
 public:
  // The bytes must outlive it.
  explicit ZipArchive(std::string_view bytes);
  ~ZipArchive();
  ZipArchive(const ZipArchive&) = delete;
  ZipArchive& operator=(const ZipArchive&) = delete;

  bool has(const std::string& name) const;
  // Hands out the file piece by piece, until false is answered.
  void read(const std::string& name, const std::function<bool(std::string_view)>& take) const;

 private:
  zip* const archive_;
};
