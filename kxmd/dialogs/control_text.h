#pragma once

#include "afx/controls.h"
#include "kxbase/string.h"

inline KxString controlText(const CWnd& control) {
  CString text;
  control.GetWindowText(text);
  return static_cast<const wchar_t*>(text);
}
inline KxString controlText(const CWnd& dialog, int id) { return controlText(*dialog.GetDlgItem(id)); }

// The chosen entry of a list, and else what stands above it.
inline KxString chosenText(const CComboBox& box) {
  const int item = box.GetCurSel();
  if (item < 0) return controlText(box);
  CString text;
  box.GetLBText(item, text);
  return static_cast<const wchar_t*>(text);
}
