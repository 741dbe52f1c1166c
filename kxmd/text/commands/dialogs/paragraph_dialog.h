#pragma once

#include <array>
#include <set>

#include "dialogs/length_field.h"
#include "kstx/dialog.h"
#include "text/commands/dialogs/tab_stop_list.h"

// Shows the format of a paragraph, and answers what the user has set, which may be what was shown. What is
// switched off starts from what he had the last time.
class CParagraphDlg : public CKxUiDialog {
 public:
  CParagraphDlg(const TextEditorParagraphFormat& format, double textHeight);

  const ParagraphChanges& changes() const { return changes_; }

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
  void OnTabType() { updateEnabled(); }
  void OnChosen(UINT id);
  void OnTyped(UINT id);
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
  bool isSet(int first, int last) const;
  int chosenAlignment() const;
  void noteChanges();
  bool isOn(int id) const { return IsDlgButtonChecked(id) == BST_CHECKED; }

  const TextEditorParagraphFormat format_;
  const double textHeight_;
  std::array<LengthField, 5> lengths_;  // indents and spaces
  TextEditorLineSpacing lineSpacing_;
  TabStopList tabs_;
  std::set<int> set_;      // the controls that the user has changed
  bool isShowing_ = true;  // the dialog writes into its own fields
  ParagraphChanges changes_;
};
