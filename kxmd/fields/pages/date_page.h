#pragma once

#include "fields/field_page.h"
#include "fields/pages/format_list.h"

// A date by one of many pictures, or by one that the user types.
class CVrFdUiFieldDateDialog : public FieldPage {
 public:
  using FieldPage::FieldPage;
  void refreshPreview() override;
  void saveSettings() override { samples_.saveSelection(L"Date"); }

 protected:
  BOOL OnInitDialog() override;
  void OnPictureEdited();

  DECLARE_MESSAGE_MAP()

 private:
  void readExisting();
  KxString picture() const;

  FormatList samples_;
  KxString picture_;  // typed; counts while no sample is selected
};
