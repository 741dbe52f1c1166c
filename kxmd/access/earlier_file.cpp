#include "access/earlier_file.h"

#include <cstdio>
#include <memory>

#include "access/complain.h"
#include "access/local_message.h"
#include "kxcore/files.h"
#include "win/file_stream.h"
#include "win/files.h"

namespace {

// Such as plan_1.dwg; empty when all such names are taken.
KxString freeNameBeside(const KxString& path) {
  constexpr int kMost = 500, kExtension = 4;
  const std::size_t length = path.view().size() - std::min<std::size_t>(path.view().size(), kExtension);
  const std::wstring_view base = path.view().substr(0, length), extension = path.view().substr(length);
  for (int number = 1; number <= kMost; ++number)
    if (const KxString name = text::format(L"%s_%d%s", base, number, extension); !kxutPathExists(name))
      return name;
  return {};
}

using Stream = std::unique_ptr<std::FILE, int (*)(std::FILE*)>;

Stream open(const KxString& path) { return {_wfopen(path, L"rb"), std::fclose}; }

bool haveSameContents(const KxString& a, const KxString& b) {
  const Stream one = open(a), other = open(b);
  if (!one || !other) return false;
  char ofOne[4096], ofOther[4096];
  for (;;) {
    const std::size_t read = std::fread(ofOne, 1, sizeof ofOne, one.get());
    if (std::fread(ofOther, 1, sizeof ofOther, other.get()) != read ||
        !std::equal(ofOne, ofOne + read, ofOther))
      return false;
    if (read < sizeof ofOne) return true;
  }
}

}  // namespace

bool writeOverFile(const KxString& path, const std::function<bool()>& write) {
  if (!kxutPathExists(path)) {
    const bool isWhole = write();
    if (!isWhole) DeleteFileW(path);
    return isWhole;
  }
  const KxString copy = freeNameBeside(path);
  if (copy.isEmpty() || !CopyFileW(path, copy, TRUE)) return false;
  const bool isWritten = write();
  if (isWritten || haveSameContents(path, copy))
    DeleteFileW(copy);
  else if (!MoveFileExW(copy, path, MOVEFILE_REPLACE_EXISTING))
    complain(messageText(35140, L"\n无法恢复 %s，原文件的副本是 %s。\n"), path, copy);
  return isWritten;
}
