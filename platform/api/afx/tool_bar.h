#pragma once

#include <span>

#include "afx/image_list.h"
#include "win/tool_bar.h"

// A row of buttons, with other controls in its gaps. Its parent hears of all of them.
class CToolBar : public CWnd {
 public:
  ~CToolBar() override;

  using CWnd::Create;
  BOOL Create(CWnd* parent, DWORD style, UINT id);
  void SetSizes(SIZE button, SIZE picture);
  void SetImageList(CImageList* pictures);
  void SetDisabledImageList(CImageList* pictures);

  BOOL AddButtons(std::span<const TBBUTTON> buttons);
  // The first line says what the button is, the rest explains it.
  void SetButtonText(int index, LPCWSTR text);
  void GetItemRect(int index, RECT* place) const;
  int CommandToIndex(UINT id) const;

  // Of the button with the command.
  UINT GetState(UINT id) const;
  void SetState(UINT id, UINT state);
  BOOL IsButtonChecked(UINT id) const { return (GetState(id) & TBSTATE_CHECKED) != 0; }
  void ChangeBitmap(UINT id, int picture);

 protected:
  BOOL OnCommand(WPARAM wParam, LPARAM lParam) override;
  BOOL OnNotify(WPARAM wParam, LPARAM lParam, LRESULT* result) override;
};
