#pragma once

#include "afx/wnd.h"

// Where a control stands in its dialog.
inline CRect controlPlace(const CWnd& dialog, int id) {
  CRect place;
  dialog.GetDlgItem(id)->GetWindowRect(&place);
  dialog.ScreenToClient(&place);
  return place;
}

inline void moveControl(const CWnd& dialog, int id, LONG right, LONG down) {
  CRect place = controlPlace(dialog, id);
  place.OffsetRect(right, down);
  dialog.GetDlgItem(id)->MoveWindow(place);
}
