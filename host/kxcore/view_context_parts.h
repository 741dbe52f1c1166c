/*
 * Keeps entries in a public vector that its owner fills, and serves them by index through
 * CVrInputHistory.
 */
#pragma once

#include <string>
#include <vector>

#include "kxcore/input_history.h"

class InputHistory : public CVrInputHistory {
 public:
  int count() const override { return static_cast<int>(entries.size()); }
  /* The pointer holds until the entries change; an index outside them throws. */
  const wchar_t* entry(int index) const override {
    return entries.at(static_cast<std::size_t>(index)).c_str();
  }

  std::vector<std::wstring> entries;
};
