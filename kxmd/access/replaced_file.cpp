#include "access/replaced_file.h"

#include <vector>

#include "kxcore/path_parts.h"
#include "win/files.h"

namespace {

// A new file in the folder of the one that it will replace, which goes unless it takes its place.
class FileBeside {
 public:
  explicit FileBeside(const KxString& path) {
    const KxString folder = folderOf(path);
    isThere_ = GetTempFileNameW(folder.isEmpty() ? L"." : folder, L"new", 0, path_) != 0;
  }
  ~FileBeside() {
    if (isThere_) DeleteFileW(path_);
  }
  FileBeside(const FileBeside&) = delete;
  FileBeside& operator=(const FileBeside&) = delete;

  bool isThere() const { return isThere_; }
  bool write(const std::vector<char>& contents) const {
    std::FILE* stream = isThere_ ? _wfopen(path_, L"wb") : nullptr;
    if (!stream) return false;
    const bool isWritten = std::fwrite(contents.data(), 1, contents.size(), stream) == contents.size();
    return std::fclose(stream) == 0 && isWritten;
  }
  bool replace(const KxString& path) const { return MoveFileExW(path_, path, MOVEFILE_REPLACE_EXISTING); }

 private:
  wchar_t path_[MAX_PATH] = L"";
  bool isThere_ = false;
};

bool readWritten(std::FILE* stream, std::vector<char>& contents) {
  const long size = std::fflush(stream) == 0 && std::ferror(stream) == 0 ? std::ftell(stream) : -1;
  if (size < 0) return false;
  std::rewind(stream);
  contents.resize(static_cast<std::size_t>(size));
  return std::fread(contents.data(), 1, contents.size(), stream) == contents.size();
}

}  // namespace

ReplacedFile::ReplacedFile(const KxString& path) : path_(path) {
  if (FileBeside(path).isThere()) stream_.reset(std::tmpfile());
}

bool ReplacedFile::finish() {
  const auto stream = std::move(stream_);
  std::vector<char> contents;
  if (!stream || !readWritten(stream.get(), contents)) return false;
  const FileBeside file(path_);
  return file.write(contents) && file.replace(path_);
}
