#pragma once

#include "fields/field_dialog.h"
#include "fields/pages/format_list.h"

// A property of whatever sheet or view the text will stand for, as in blocks that label views.
class CVrFdUiFieldFormatSheetSetInplaceDialog : public CVrFdUiFieldFormatBaseDialog {
 public:
  using CVrFdUiFieldFormatBaseDialog::CVrFdUiFieldFormatBaseDialog;

  void refreshPreview() override;
  bool validateAndApply() override;

 protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  void onPlaceholderChanged();
  void onFormatChanged();

  DECLARE_MESSAGE_MAP()

 private:
  void loadExistingField();
  void fillPlaceholderList();
  void fillFormatList();
  bool isCustom() const;
  bool isScale() const;
  KxString customName() const;

  CKdUiListBox placeholderList_;
  FormatList formatList_;
};
