#pragma once

#include "fields/pages/list_format_pages.h"
#include "kxdb/object_id.h"

// The name of something that drawings keep by its name, as a layer.
class CVrFdUiFieldFormatNamedObjDialog : public CVrFdUiFieldFormatBaseDialog {
 public:
  using CVrFdUiFieldFormatBaseDialog::CVrFdUiFieldFormatBaseDialog;

  void layoutPages() override { formatPages_.layout(); }
  void refreshPreview() override;
  bool validateAndApply() override { return objectList_.GetCount() > 0; }
  void saveSettings() override;

 protected:
  BOOL OnInitDialog() override;
  void OnTypeChanged();

  DECLARE_MESSAGE_MAP()

 private:
  bool selectExistingObject();
  void fillObjectList(KxDbObjectId container, KxDbObjectId selected);
  void addObject(const KxString& name, KxDbObjectId id);

  CComboBox typeCombo_;  // with the containers of the objects
  CKdUiListBox objectList_;
  CVrFdUiFieldFrmShortWnd integerPage_{*this};
  CVrFdUiFieldFrmStringWnd textPage_{*this};
  FormatPages formatPages_{*this, 40128, {&integerPage_, &textPage_}};
};
