#pragma once

#include "fields/field_page.h"
#include "fields/pages/format_list.h"

// Which parts of the drawing's file name are shown, and in which case.
class CVrFdUiFieldFileDialog : public FieldPage {
 public:
  using FieldPage::FieldPage;
  void refreshPreview() override;
  void saveSettings() override;

 protected:
  BOOL OnInitDialog() override;

  DECLARE_MESSAGE_MAP()

 private:
  enum PathMode { kNameOnly, kPathOnly, kPathAndName };

  int pathMode() const;
  void showParts(int pathMode, bool withExtension);
  void parseExistingFileFormat();
  int parts() const;

  FormatList cases_;
};
