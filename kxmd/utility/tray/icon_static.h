#pragma once

#include "afx/controls.h"
#include "kxbase/string.h"
#include "win/bitmaps.h"

// Shows an icon over all of its area.
class KxIconStatic : public CButton {
 public:
  explicit KxIconStatic(const wchar_t* name) : name_(name) {}
  ~KxIconStatic() override { DestroyIcon(icon_); }

  // The control keeps the icon.
  void setIcon(HICON icon) { icon_ = icon; }

 protected:
  void OnPaint();

  DECLARE_MESSAGE_MAP()

 private:
  const KxString name_;
  HICON icon_ = nullptr;
};
