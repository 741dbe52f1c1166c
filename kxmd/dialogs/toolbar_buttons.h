#pragma once

#include <span>

#include "afx/tool_bar.h"

// What stands in a toolbar, as a table has it.
struct ToolbarButton {
  // A place is a gap as wide as the control that stands there; a menu hangs below its button, or below an
  // arrow beside it.
  enum Kind { Gap, Place, Push, Check, Group, Menu, Label, WithMenu };

  Kind kind;
  int id = 0;
  int picture = 0;  // or the width of the control
  unsigned text = 0;
  const wchar_t* defaultText = L"";
};

void addButtons(CToolBar& bar, std::span<const ToolbarButton> buttons);
// This module's icons, in their order.
void loadPictures(CImageList& list, SIZE size, std::span<const int> icons);

// A list over the place that the toolbar keeps for it.
void createBox(CWnd& box, CToolBar& bar, int id, int listHeight, DWORD style);
// Where the menu of a button opens, on the screen.
POINT belowButton(const CToolBar& bar, UINT id);

// Switches one button.
class CToolCmdUI {
 public:
  CToolCmdUI(CToolBar& bar, UINT id) : bar_(bar), id_(id) {}

  void Enable(bool on);
  void SetCheck(bool on);

 private:
  void set(UINT state, bool on);

  CToolBar& bar_;
  const UINT id_;
};
