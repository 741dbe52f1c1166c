#include "access/replaced_file.h"

#include "kxcore/paths.h"

ReplacedFile::ReplacedFile(const KxString& path) : path_(path) {
  KxString folder, name;
  kxutSplitPath(path, folder, name);
  if (GetTempFileNameW(folder.isEmpty() ? L"." : folder, L"new", 0, beside_))
    stream_.reset(_wfopen(beside_, L"w+b"));
}

ReplacedFile::~ReplacedFile() {
  stream_.reset();
  if (*beside_) DeleteFileW(beside_);
}

bool ReplacedFile::finish() {
  if (!stream_) return false;
  const bool isWhole = std::ferror(stream_.get()) == 0;
  const bool closed = std::fclose(stream_.release()) == 0;
  return isWhole && closed && MoveFileExW(beside_, path_, MOVEFILE_REPLACE_EXISTING);
}
