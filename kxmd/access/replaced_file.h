#pragma once

#include <memory>

#include "kxbase/string.h"
#include "win/file_stream.h"

// A file on its way. It has no name until all of it is there, so that nothing remains of one that is cut
// short.
class ReplacedFile {
 public:
  explicit ReplacedFile(const KxString& path);

  // Null when it can't be written, and behind the end.
  std::FILE* stream() const { return stream_.get(); }
  // Answers whether the new file stands in its place; otherwise the earlier one does.
  bool finish();

 private:
  const KxString path_;
  std::unique_ptr<std::FILE, int (*)(std::FILE*)> stream_{nullptr, std::fclose};
};
