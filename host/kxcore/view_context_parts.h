#pragma once

#include <optional>
#include <string>
#include <vector>

#include "kxcore/grip_selection.h"
#include "kxcore/input_history.h"

class GripSelection : public CVrGripSelection {
 public:
  bool isActive() const override { return active; }
  bool isShown() const override { return shown; }
  bool gripAt(const KxGePoint3d&, KxGePoint3d& grip) const override {
    if (underCursor) grip = *underCursor;
    return underCursor.has_value();
  }

  bool active = false;
  bool shown = false;
  std::optional<KxGePoint3d> underCursor;
};

class InputHistory : public CVrInputHistory {
 public:
  int count() const override { return static_cast<int>(entries.size()); }
  const wchar_t* entry(int index) const override {
    return entries.at(static_cast<std::size_t>(index)).c_str();
  }

  std::vector<std::wstring> entries;
};
