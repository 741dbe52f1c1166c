#pragma once

#include <string_view>

#include "platform/machine/clipboard.h"

// A text in the place of what the clipboard has, for as long as it takes to paste it.
class LentClipboard {
 public:
  explicit LentClipboard(std::wstring_view text);
  ~LentClipboard();
  LentClipboard(const LentClipboard&) = delete;
  LentClipboard& operator=(const LentClipboard&) = delete;

 private:
  const WholeClipboard whole_;
  std::map<UINT, HGLOBAL> contents_;
  HWND owner_;
  bool isOwn_;
};
