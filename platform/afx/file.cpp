/*
 * Reads and writes files through a C stream that the object owns, after checking the sharing flags
 * against the machine's record of files in use. Open must have succeeded before Read, Write or
 * GetLength.
 */
#include "afx/file.h"

#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "win/file_stream.h"

BOOL CFile::Open(LPCWSTR name, UINT flags) {
  Files& files = Machine::current().files;
  constexpr UINT kWrites = modeWrite | modeReadWrite;
  const std::wstring file = files.fullName(name);
  const bool wantsAlone = flags & shareExclusive || flags & kWrites;
  // With shareDenyWrite a reader is refused only by a file held elsewhere, a writer also by one in
  // use.
  const bool isHeld = (flags & (shareDenyWrite | shareExclusive)) &&
                      (files.heldElsewhere.contains(file) || (wantsAlone && files.isInUse(file)));
  // This must come before _wfopen, whose mode "wb" would empty a file that is being refused.
  if (stream_ || isHeld) return FALSE;
  stream_.reset(_wfopen(name, flags & modeCreate ? L"wb" : flags & kWrites ? L"r+b" : L"rb"));
  lastWriteTime_ = files.lastWriteTime(name).value_or(0);
  return stream_ != nullptr;
}

UINT CFile::Read(void* buffer, UINT size) {
  const std::size_t read = std::fread(buffer, 1, size, stream_.get());
  // A short count at the end of the file is no error; ferror tells the two apart.
  if (std::ferror(stream_.get())) throw CFileException();
  return static_cast<UINT>(read);
}

void CFile::Write(const void* bytes, UINT count) {
  if (std::fwrite(bytes, 1, count, stream_.get()) != count) throw CFileException();
}

std::uint64_t CFile::GetLength() {
  const long at = std::ftell(stream_.get());
  std::fseek(stream_.get(), 0, SEEK_END);
  const long length = std::ftell(stream_.get());
  std::fseek(stream_.get(), at, SEEK_SET);
  return static_cast<std::uint64_t>(length);
}

// What was written may only now turn out not to fit.
void CFile::Close() {
  if (stream_ && std::fclose(stream_.release()) != 0) throw CFileException();
}
