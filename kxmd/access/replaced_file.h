#pragma once

#include <memory>

#include "kxbase/string.h"
#include "win/file_stream.h"
#include "win/files.h"

// A file on its way. Until all of it is written, it stands beside the one that it replaces.
class ReplacedFile {
 public:
  explicit ReplacedFile(const KxString& path);
  ~ReplacedFile();
  ReplacedFile(const ReplacedFile&) = delete;
  ReplacedFile& operator=(const ReplacedFile&) = delete;

  // Null when it can't be written, and behind the end.
  std::FILE* stream() const { return stream_.get(); }
  // Answers whether the new file stands in its place; otherwise the earlier one does.
  bool finish();

 private:
  const KxString path_;
  wchar_t beside_[MAX_PATH] = L"";
  std::unique_ptr<std::FILE, int (*)(std::FILE*)> stream_{nullptr, std::fclose};
};
