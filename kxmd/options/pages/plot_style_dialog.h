#pragma once

#include <initializer_list>

#include "dialogs/control_tips.h"
#include "kstx/controls.h"
#include "kstx/dialog.h"
#include "kxbase/array.h"

// With which plot styles new drawings begin. What is confirmed here holds at once.
class CPlotStyleTableDlg : public Explained<CKxUiDialog> {
 public:
  CPlotStyleTableDlg();

 protected:
  BOOL OnInitDialog() override;
  void OnOK() override;
  BOOL OnByColor() { return changePolicy(1); }
  BOOL OnNamed() { return changePolicy(0); }
  BOOL OnTable();
  BOOL OnManager();

  DECLARE_MESSAGE_MAP()

 private:
  BOOL changePolicy(int policy);
  void fillTableList();
  void fillLayerZeroList();
  void fillNewObjectList();
  // With the styles of the table behind the first entries; only one when colours decide.
  void fillStyleList(CComboBox& list, const KxString& wanted,
                     std::initializer_list<const wchar_t*> first) const;
  KxArray<KxString> readStyleNames() const;

  int policy_ = 0;  // 1 by colour, 0 by name
  KxString layerZeroStyle_;
  KxString newObjectStyle_;
  KxString styleSheet_;  // the file of a table; empty for none
  CKxUiComboBox tables_;
  CKxUiComboBox layerZeroStyles_;
  CKxUiComboBox newObjectStyles_;
};
