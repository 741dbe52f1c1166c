#pragma once

#include "kstx/controls.h"
#include "tables/toolbar/text_tip.h"

namespace TableUITools {

// An entry with this text is a line between others, which can't be chosen.
constexpr const wchar_t* styleSeparatorText = L"-%^!&&$$$~XXZ";
bool isStyleSeparator(const CComboBox& box, int entry);

class CKxTableStyleDDYCombox;

// The open list of a style box.
class CKxComboxList : public CKdUiListBox {
 public:
  explicit CKxComboxList(CKxTableStyleDDYCombox& box) : box_(box) {}

 protected:
  void OnLButtonDown(UINT keys, CPoint at);
  void OnLButtonDblClk(UINT, CPoint) {}
  void OnMouseMove(UINT keys, CPoint at);
  void OnMouseLeave();

  DECLARE_MESSAGE_MAP()

 private:
  // -1 where there is none.
  int entryAt(const CPoint& at, RECT& place) const;

  CKxTableStyleDDYCombox& box_;
  CTipWnd tip_;  // with the whole text of an entry that is cut
};

// A list of styles that drops down, with lines between its groups.
class CKxTableStyleDDYCombox : public CKdUiComboBox {
 public:
  CKxTableStyleDDYCombox() : list_(*this) {}

  void DrawItem(LPDRAWITEMSTRUCT item) override;

 protected:
  void PreSubclassWindow() override;
  void OnKeyDown(UINT key, UINT repeats, UINT flags);

  DECLARE_MESSAGE_MAP()

 private:
  CKxComboxList list_;
};

}  // namespace TableUITools

using CCellStyleComboBoxEx = TableUITools::CKxTableStyleDDYCombox;
