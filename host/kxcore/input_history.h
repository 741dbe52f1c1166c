/*
 * Remembers the latest typed inputs, oldest first, for the history interface.
 */
#pragma once

#include <string>
#include <vector>

#include "kxcore/input_history.h"

class InputHistory : public CVrInputHistory {
 public:
  int count() const override { return static_cast<int>(entries.size()); }
  const wchar_t* entry(int index) const override {
    // An index outside the list throws. The pointer holds only until the entries change.
    return entries.at(static_cast<std::size_t>(index)).c_str();
  }

  // The newest comes last; what was typed again isn't there twice.
  void add(const std::wstring& typed) {
    constexpr std::size_t kMost = 20;
    // Erasing comes before the limit is checked: repeating one of 20 entries leaves 19 and drops
    // nothing else, while a new one pushes out the oldest.
    std::erase(entries, typed);
    if (entries.size() == kMost) entries.erase(entries.begin());
    entries.push_back(typed);
  }

  std::vector<std::wstring> entries;
};
