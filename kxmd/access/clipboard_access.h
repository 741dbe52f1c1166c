#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "win/clipboard.h"

// What a block of memory holds; empty when it can't be read.
std::vector<BYTE> bytesOf(HGLOBAL memory);

// Tells the user that the clipboard hasn't taken what he copied or cut.
void tellNothingCopied();

// The clipboard, open for as long as this lives. False when it can't be had.
class ClipboardAccess {
 public:
  explicit ClipboardAccess(HWND window) : isOpen_(OpenClipboard(window)) {}
  ~ClipboardAccess() {
    if (isOpen_) CloseClipboard();
  }
  ClipboardAccess(const ClipboardAccess&) = delete;
  ClipboardAccess& operator=(const ClipboardAccess&) = delete;

  explicit operator bool() const { return isOpen_; }

  std::optional<std::vector<BYTE>> read(UINT format) const;
  // A text of 8-bit characters, up to its first zero or the end of what is there.
  std::optional<std::string> readText(UINT format) const;
  // Beside what the clipboard has in other formats.
  bool write(UINT format, const std::vector<BYTE>& bytes) const;
  // Answers whether what was written is there to stay.
  bool close() { return std::exchange(isOpen_, false) && CloseClipboard(); }
  // Whether a window of this process put the contents there.
  bool isOwnedHere() const;

 private:
  bool isOpen_;
};
