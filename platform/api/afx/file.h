#pragma once

#include "win/types.h"

// A file that is open for reading until the object goes.
class CFile {
 public:
  enum OpenFlags { modeRead = 0, shareDenyWrite = 0x20 };

  CFile() = default;
  ~CFile() { Close(); }
  CFile(const CFile&) = delete;
  CFile& operator=(const CFile&) = delete;

  // Fails for a file that another program writes to, when others are to be kept from that.
  BOOL Open(LPCWSTR name, UINT flags);
  void Close() { isOpen_ = false; }

  // In seconds since 1970, universal time.
  std::int64_t GetLastWriteTime() const { return lastWriteTime_; }

 private:
  bool isOpen_ = false;
  std::int64_t lastWriteTime_ = 0;
};
