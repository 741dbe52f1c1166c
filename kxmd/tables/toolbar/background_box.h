#pragma once

#include "kstx/color_boxes.h"

// The colours behind cells; the first entry is for none.
class CKxUiTableTrueColorComboBox : public CKxUiTrueColorComboBox {
 public:
  // Posted to the toolbar when another colour was chosen with the keyboard.
  static constexpr UINT kOtherColorMessage = WM_USER + 100;

  // Those that were used in earlier toolbars come too.
  void fill();
  // Has the next toolbars show what the user chose beyond the basic colours.
  void rememberColors() const;

  BOOL PreTranslateMessage(MSG* message) override;
  void DrawItem(LPDRAWITEMSTRUCT item) override;

 private:
  static constexpr int kNone = 115;  // the first entry's cargo
};
