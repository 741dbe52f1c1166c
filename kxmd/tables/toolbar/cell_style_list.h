#pragma once

#include <optional>

#include "afx/controls.h"
#include "kxbase/array.h"
#include "kxbase/string.h"

// The entries of a list in which the user chooses the style of cells.
class CellStyleList {
 public:
  explicit CellStyleList(CComboBox& box) : box_(box) {}

  void fill(const KxArray<KxString>& names);
  // The one that all cells have, or an entry that says that they differ.
  void show(const KxArray<KxString>& used);

  // Nothing is chosen with the line, nor with cells that differ.
  std::optional<KxString> chosenStyle() const;
  std::optional<int> chosenOperation() const;  // of the table service

 private:
  int find(const KxString& name) const;

  CComboBox& box_;
  KxArray<KxString> names_;  // an entry's data is its place here, or below 0 for one without
};
