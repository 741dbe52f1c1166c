#pragma once

#include <algorithm>
#include <string>

// Without the mark of its key: "Save" of "&Save", and "否" of "否(&N)".
inline std::wstring plainCaption(std::wstring caption) {
  caption.resize(std::min(caption.find(L"(&"), caption.size()));
  std::erase(caption, L'&');
  return caption;
}
