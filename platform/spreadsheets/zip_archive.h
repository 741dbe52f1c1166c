#pragma once

#include <string>
#include <string_view>

struct zip;
class XmlStream;

// The files that are packed in one. What can't be read is an exception that says why.
class ZipArchive {
 public:
  // The bytes must outlive it.
  explicit ZipArchive(std::string_view bytes);
  ~ZipArchive();
  ZipArchive(const ZipArchive&) = delete;
  ZipArchive& operator=(const ZipArchive&) = delete;

  bool has(const std::string& name) const;
  // Hands the file over piece by piece, until no more is wanted.
  void read(const std::string& name, XmlStream& stream) const;

 private:
  zip* const archive_;
};
