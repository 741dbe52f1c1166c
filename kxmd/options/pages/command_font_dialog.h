#pragma once

#include "afx/font_dialog.h"

// The fonts that suit the command line.
class CCmdBarFontDialog : public CFontDialog {
 public:
  CCmdBarFontDialog(const LOGFONTW& font, CWnd* parent);
};

// What the user chooses holds at once.
void chooseCommandFont(CWnd* parent);
