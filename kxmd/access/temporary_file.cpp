#include "access/temporary_file.h"

#include <cstdio>

#include "win/file_stream.h"

TemporaryFile::TemporaryFile(const wchar_t* prefix, std::string_view contents) {
  wchar_t folder[MAX_PATH] = L"", name[MAX_PATH] = L"";
  if (!GetTempPathW(MAX_PATH, folder) || !GetTempFileNameW(folder, prefix, 0, name)) return;
  name_ = name;
  std::FILE* file = _wfopen(name, L"wb");
  if (!file) return;
  const bool isWritten =
      contents.empty() || std::fwrite(contents.data(), 1, contents.size(), file) == contents.size();
  if (std::fclose(file) == 0 && isWritten) path_ = name_;
}
