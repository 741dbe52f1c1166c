#include "afx/check_list.h"

CCheckListBox::~CCheckListBox() = default;

int CCheckListBox::GetCheck(int at) const {
  return static_cast<int>(SendMessage(LB_GETCHECK, static_cast<WPARAM>(at)));
}

void CCheckListBox::SetCheck(int at, int check) { SendMessage(LB_SETCHECK, static_cast<WPARAM>(at), check); }

void CCheckListBox::PreSubclassWindow() { ModifyStyle(0, LBS_CHECKBOXES); }
