#pragma once

#include <map>
#include <optional>

#include "platform/machine/file_stamp.h"
#include "platform/machine/memory.h"

// The clipboard's contents where all programs of the user find them, also after the one that copied them has
// ended. Without a shared folder nothing comes from it, and nothing goes there.
class SharedClipboard {
 public:
  using Contents = std::map<UINT, GlobalMemory::Block>;

  // Has the clipboard open to this program only.
  bool open();
  void close() { isOpen_.release(); }

  // What somebody else has copied since this was asked last; none when nobody has.
  std::optional<Contents> takeNew();
  // Answers whether it is there for the others. If not, what they knew comes back here.
  bool put(const Contents& contents);

 private:
  FileLock isOpen_;
  FileStamp known_;
};
