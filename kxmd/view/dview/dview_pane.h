#pragma once

#include "kxcore/status_bar.h"

// Shows the value that is dragged at the left end of the status bar, in the place of the pane behind it.
class CKxDviewPane {
 public:
  explicit CKxDviewPane(int width);
  ~CKxDviewPane();
  CKxDviewPane(const CKxDviewPane&) = delete;
  CKxDviewPane& operator=(const CKxDviewPane&) = delete;

  void setText(const KxString& text) { hostPane_.text = text; }

 private:
  KxPane hostPane_{.name = L"KxDview"};
  KxApStatusBar* const bar_ = kxedGetApplicationStatusBar();  // null when there is none
};
