#pragma once

#include "afx/controls.h"
#include "fields/field_dialog.h"
#include "fields/pages/sheet_property_page.h"
#include "fields/pages/sheet_tree.h"
#include "fields/sheet_set_library.h"

// A sheet set, one of its subsets, sheets, categories of views or views, chosen from a file.
class CVrFdUiFieldFormatSheetSetDialog : public CVrFdUiFieldFormatBaseDialog {
 public:
  using CVrFdUiFieldFormatBaseDialog::CVrFdUiFieldFormatBaseDialog;

  // The row for views has a tree of its own.
  void prepareFor(unsigned pageKind) override;
  void refreshPreview() override;
  void layoutPages() override;

 protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  void onSelectionChanged(NMHDR*, LRESULT* result);
  void onItemExpanded(NMTREEVIEW* notice, LRESULT* result);
  void onSheetSetChanged();
  void onBrowse();

  DECLARE_MESSAGE_MAP()

 private:
  void listSheetSet(SMDatabase* database);
  void selectListed(const SMDatabase* database);
  bool openSheetSet(const KxString& file);
  void restoreLastSheetSet();
  void loadExistingField();
  void fillTree();
  void takeSelection();
  void updatePropertyPage();
  KxString buildSheetSetCode() const;
  KxString linkClause() const;
  SheetSetFieldData fieldData() const;
  KxString propertyName() const;

  SheetSetLibrary library_;
  SMDatabase* currentDatabase_ = nullptr;
  SMComponent* currentComponent_ = nullptr;
  unsigned pageKind_ = 0;
  bool isFilling_ = false;  // what the tree tells meanwhile isn't the user's doing
  bool wasLoaded_ = false;  // the existing field
  SheetTree componentTree_;
  CKxUiComboBox sheetSetBox_;
  CVrFdUiFieldFrmSheetSetWnd propertyPage_{*this};
};
