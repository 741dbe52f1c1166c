#pragma once

#include <array>

#include "dialogs/length_field.h"
#include "kstx/dialog.h"
#include "text/commands/dialogs/tab_stop_list.h"
#include "text/model/paragraph_format.h"

// The format of a paragraph. What is switched off starts from what the user had the last time.
class CParagraphDlg : public CKxUiDialog {
 public:
  CParagraphDlg(TextEditorParagraphFormat& format, double textHeight);

 protected:
  BOOL OnInitDialog() override;
  void OnOK() override;
  void OnCancel() override;
  void OnLengthLeft(UINT id);
  void OnLineSpacingLeft();
  void OnLineSpacingType();
  void OnTabPositionLeft() { leave(tabs_.position()); }
  void OnAddTab() { addTab(); }
  void OnChangeTab();
  void OnRemoveTab() { tabs_.removeSelected(); }
  void OnTabChosen() { tabs_.showSelected(); }
  void OnDecimalSign() { tabs_.changeTypeOfSelected(); }
  void OnSwitched() { updateEnabled(); }
  void OnPaint();

  DECLARE_MESSAGE_MAP()

 private:
  LengthField lineSpacingField() const;
  void showLineSpacing();
  void updateEnabled();
  bool check(LengthField& field);
  void leave(LengthField& field);
  bool addTab();
  bool checkLineSpacing();
  bool isOn(int id) const { return IsDlgButtonChecked(id) == BST_CHECKED; }

  TextEditorParagraphFormat& format_;
  const double textHeight_;
  std::array<LengthField, 5> lengths_;  // indents and spaces
  TextEditorLineSpacing lineSpacing_;
  TabStopList tabs_;
};
