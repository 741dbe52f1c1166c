#pragma once

#include <optional>
#include <vector>

#include "access/transaction.h"
#include "afx/controls.h"
#include "dialogs/control_tips.h"
#include "dialogs/length_field.h"
#include "kstx/dialog.h"
#include "kxdb/open.h"
#include "kxdb/table.h"

// Orders and deletes the contents of a cell, and lays them out. What the user does there is done at once, and
// taken back when he cancels.
class CKxTableContentMgrDlg : public Explained<CKxUiDialog> {
 public:
  // With a row or a column below 0 it is for the cell that is selected.
  CKxTableContentMgrDlg(CWnd* parent, KxDbObjectId table, int row, int column);

  BOOL PreTranslateMessage(MSG* message) override;

 protected:
  BOOL OnInitDialog() override;
  void OnOK() override;
  void OnCancel() override;
  void onMoveUp() { moveSelectedContent(-1); }
  void onMoveDown() { moveSelectedContent(1); }
  void deleteSelectedContent();
  void updateMoveButtons();

  DECLARE_MESSAGE_MAP()

 private:
  bool loadCellContents();
  void fillContentList(int selected);
  void moveSelectedContent(int step);
  void showListMenu(const POINT& at);
  KxString selectedLabel() const;
  bool isOn(int id) const { return GetDlgItem(id)->IsWindowEnabled(); }

  const KxDbObjectId tableId_;
  int row_, column_;
  std::optional<DrawingTransaction> transaction_;
  KxDbObjectPointer<KxDbTable> table_;  // open while the user works
  std::vector<KxString> labels_;        // of each content; empty for one that isn't listed
  CListBox list_;
  LengthField spacing_;
};
