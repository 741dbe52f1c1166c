#pragma once

#include <utility>

#include "afx/controls.h"
#include "fields/existing_field.h"
#include "fields/field_node.h"
#include "fields/field_page.h"
#include "fields/field_pages.h"
#include "kstx/controls.h"

// What a code says beyond its template.
struct FieldCodeDetails {
  KxDbObjectId objectId;
  KxString versionSuffix;                                     // of the evaluator, as in ".16.2"
  bool objectPropertyOption = false;                          // shows the value that a block's reference has
  KxArray<KxDbObjectId> objectIds = KxArray<KxDbObjectId>();  // that a formula names
  KxString previewValue;                                      // to be evaluated for the preview instead
};

// A component of a sheet set. What is empty isn't known.
struct SheetSetFieldData {
  KxString sheetSetFile;
  KxString sheetSetId;
  KxString propertyName;
  KxString componentId;
  KxString componentName;
  KxString drawingFile;
  std::int64_t drawingFileDate = -1;
};

// Lets the user choose a field: a category, a name from the catalogue, and the rest on a page for its kind.
class CVrFdUiFieldDialog : public CVrFdUiFieldBaseDialog, public ExistingField {
 public:
  // Without a node it makes a new field.
  explicit CVrFdUiFieldDialog(std::unique_ptr<FieldNode> root = nullptr, CWnd* parent = nullptr);
  ~CVrFdUiFieldDialog() override;

  // The field as chosen once the dialog was left with OK. Whoever needs it longer takes it out.
  std::unique_ptr<FieldNode> rootFieldNode;
  bool isEdited = false;              // at OK: the user did more than to look at an existing field
  KxDbObjectId hostTableId;           // the table whose cell is edited
  bool blockEditorRequested = false;  // the text belongs to a block
  KxDbObjectId blockEditorBlockId;    // that is open in the block editor
  // Of a chosen hyperlink, otherwise empty.
  KxString url;
  KxString displayText;

  void layoutPages() override;

  // --- for the pages
  void confirm() { OnOK(); }
  KxString selectedFieldName() const;
  // Put the page's part of the code into the field, show the code and answer the value.
  KxString setFieldFromCode(const KxString& value, const FieldCodeDetails& details = FieldCodeDetails());
  KxString setSheetSetFieldFromCode(const KxString& value, const SheetSetFieldData& data,
                                    const KxString& versionSuffix = {});
  // What doesn't count before OK.
  void showCode(const KxString& code);
  // For a page on which nothing is chosen.
  void clearFieldCode();
  // The value, without a change of the field.
  KxString previewFieldValue(const KxString& value, const FieldCodeDetails& details = FieldCodeDetails());
  // Empty when it can't be told.
  KxString evaluateFieldCode(const KxString& code, KxDbObjectId objectId = {},
                             const KxArray<KxDbObjectId>& objectIds = KxArray<KxDbObjectId>());

 protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  void OnOK() override;
  void OnCancelButton();
  void OnCategoryChanged();
  void OnFieldChanged();
  void OnHelp();
  LRESULT OnHelpInfo(WPARAM, LPARAM);

  DECLARE_MESSAGE_MAP()

 private:
  const FieldCatalogueRow* selectedRow() const;
  void fillCategories();
  void fillFieldList();
  void selectRemembered();
  void selectExisting();
  FieldPage* pageFor(unsigned pageKind);
  void showSelectedPage();
  void restoreExistingField();
  void moveBesideParent();
  void saveSettings();
  KxString codeOf(const KxString& value, const KxString& versionSuffix) const;
  KxString setCode(const KxString& code);
  bool isValueShownByCode() const;

  const KxArray<FieldCatalogueRow> catalogue_;
  KxDbObjectPointer<KxDbField> original_;  // as it was opened, when it has a code
  CComboBox categoryCombo_;
  CKdUiListBox fieldList_;
  std::vector<std::pair<const FieldPageMaker*, std::unique_ptr<FieldPage>>> pages_;
  FieldPage* page_ = nullptr;
  bool isChanged_ = false;
};
