#pragma once

#include "dialogs/explained_dialog.h"
#include "dialogs/length_field.h"
#include "kxdb/mtext.h"

// The columns of a text as the user sets them.
struct ColumnSettings {
  KxDbMText::ColumnType type = KxDbMText::kNoColumns;
  bool hasAutoHeight = false;  // of dynamic columns
  int count = 1;               // of static ones
  double height = 0;
  double width = 0;  // of one column
  double gutter = 0;
  double total = 0;  // with the gutters

  friend bool operator==(const ColumnSettings&, const ColumnSettings&) = default;
};

class CColumnsDlg : public CExplainedDialog {
 public:
  CColumnsDlg(ColumnSettings& settings, double textHeight);

 protected:
  BOOL OnInitDialog() override;
  void OnOK() override;
  void OnType(UINT id);
  void OnHeightKind() { updateEnabled(); }
  void OnFieldLeft(UINT id);

  DECLARE_MESSAGE_MAP()

 private:
  void show();
  void updateEnabled();
  void becomeStatic(bool hadColumns);
  bool take(int id);
  bool takeCount();
  bool takeLength(int id);
  double widthOfColumns() const;
  void fitColumns();
  bool isOn(int id) const { return IsDlgButtonChecked(id) == BST_CHECKED; }

  ColumnSettings& settings_;
  ColumnSettings edited_;
  const double textHeight_;
  bool isChecking_ = false;
};
