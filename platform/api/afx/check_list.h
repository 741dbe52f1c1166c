#pragma once

#include "afx/controls.h"

// A list box with a check box before each entry.
class CCheckListBox : public CListBox {
 public:
  ~CCheckListBox() override;

  int GetCheck(int at) const;
  void SetCheck(int at, int check);

 protected:
  void PreSubclassWindow() override;
};
