#pragma once

#include <vector>

#include "afx/dc.h"
#include "kstx/dialog.h"

namespace TableUITools {

// Shows lines of text in colours, above its buttons. It makes itself as high as they need.
class CMessageBoxEx : public CKxUiDialog {
 public:
  enum Icon { kNoIcon = 0, kExclamation = 1, kInformation = 2, kQuestion = 3, kError = 4 };
  struct Line {
    KxString text;
    COLORREF color;
    bool isBold;
  };

  explicit CMessageBoxEx(CWnd* parent = nullptr);
  ~CMessageBoxEx() override;

  // --- to be set before DoModal
  COLORREF firstColor = 0x7D0000;
  COLORREF secondColor;  // of the system's own texts
  KxString caption, okCaption, cancelCaption, checkCaption;
  int topMargin, halfLineGap, textLeft;
  bool showsOk = true;
  bool showsCheck = false;
  bool isChecked = false;  // also afterwards
  bool allowsEscape = true;
  bool choosesDefaultButton = true;
  bool focusesHiddenControl = false;
  Icon icon = kExclamation;
  SIZE size{};  // nothing for that of the template
  std::vector<Line> lines;

  BOOL PreTranslateMessage(MSG* message) override;

 protected:
  BOOL OnInitDialog() override;
  void OnCancel() override;
  void OnCheck() { isChecked = !isChecked; }
  void OnPaint();

  DECLARE_MESSAGE_MAP()

 private:
  // Answers how high the text is with what stands around it.
  int drawLines(CDC& context, UINT format);
  void fitHeight();
  void placeButtons();
  void chooseDefaultButton();

  CFont normal_, bold_;
};

}  // namespace TableUITools
