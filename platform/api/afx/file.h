#pragma once

#include <cstdio>
#include <memory>

#include "win/types.h"

// Thrown when a file can't be read or written to its end.
struct CFileException {};

// A file that is open until the object goes.
class CFile {
 public:
  enum OpenFlags {
    modeRead = 0,
    modeWrite = 1,
    modeReadWrite = 2,
    shareExclusive = 0x10,
    shareDenyWrite = 0x20,
    modeCreate = 0x1000
  };

  // Fails for a file that another program writes to, when others are to be kept from that.
  BOOL Open(LPCWSTR name, UINT flags);
  // Answers how much there was.
  UINT Read(void* buffer, UINT size);
  void Write(const void* bytes, UINT count);
  std::uint64_t GetLength();
  void Close();

  // When it was opened, in seconds since 1970, universal time.
  std::int64_t GetLastWriteTime() const { return lastWriteTime_; }

 private:
  struct CloseStream {
    void operator()(std::FILE* stream) const { std::fclose(stream); }
  };
  std::unique_ptr<std::FILE, CloseStream> stream_;
  std::int64_t lastWriteTime_ = 0;
};
