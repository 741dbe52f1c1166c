/*
 * Declares the dialog that turns a choice of font, size and typed height into a text height in
 * millimetres. Callers run it and read font() and textHeight() after OK.
 */
#pragma once

#include <vector>

#include "afx/controls.h"
#include "clipboard/ole/font_scale.h"
#include "dialogs/length_field.h"
#include "kstx/dialog.h"

// Asks how high the text of an object is to be.
class CScaleOleDlg : public CKxUiDialog {
 public:
  // The font that is shown first; -1 for any.
  CScaleOleDlg(std::vector<OleFontRecord> fonts, int font, double millimetresPerUnit);

  // An index into the fonts that were passed in; after OK it is never negative.
  int font() const { return font_; }
  double textHeight() const { return height_.value * millimetresPerUnit_; }

 protected:
  BOOL OnInitDialog() override;
  void OnOK() override;
  void onFontChange();
  void onSizeChange();
  template <int percent>
  void multiplyHeight();
  // Goes back to the entry that onFontChange handled last, so that the font shown and the list of
  // sizes belong together.
  void keepFont() { fontBox_.SetCurSel(shownFont_); }
  void keepSize() { sizeBox_.SetCurSel(shownSize_); }

  DECLARE_MESSAGE_MAP()

 private:
  void fillFontList();
  int chosenRecord() const;
  void showHeight(double height, KxString (*write)(double));

  std::vector<OleFontRecord> fonts_;
  int font_;
  // 25.4 for a field in inches: a typed 2 then means 50.8 millimetres.
  double millimetresPerUnit_;
  int shownFont_ = 0;
  int shownSize_ = 0;
  LengthField height_;
  CComboBox fontBox_;
  CComboBox sizeBox_;
};
