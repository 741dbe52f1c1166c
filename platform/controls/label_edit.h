#pragma once

#include "platform/controls/control.h"

// A control in which the user can change the texts of its items.
class LabelledControl : public Control {
 public:
  using Control::Control;

  // Ends what the user edits, keeping what was typed or not.
  void endEdit(bool keeps);
  // The edit, while it is open.
  HWND edit() const { return edit_; }

 protected:
  // Opens an edit over an item.
  HWND openEdit(const std::wstring& text, const RECT& place);
  // None when the user gave up.
  virtual void takeLabel(std::wstring* typed) = 0;
  // What stands in the open edit.
  std::wstring edited() const;

 private:
  HWND edit_ = nullptr;
};
