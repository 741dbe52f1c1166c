#pragma once

#include "fields/field_edit.h"
#include "fields/pages/list_format_pages.h"
#include "fields/pages/number_format_pages.h"
#include "kxbase/array.h"
#include "kxdb/object_id.h"

// A formula over numbers, other fields and cells of tables.
class CVrFdUiFieldFormatFormulaDialog : public CVrFdUiFieldFormatBaseDialog {
 public:
  using CVrFdUiFieldFormatBaseDialog::CVrFdUiFieldFormatBaseDialog;

  void layoutPages() override { formatPages_.layout(); }
  void refreshPreview() override;
  KxString valueText(const KxString& expression) override;
  KxString formattedPreview(const KxString& expression, const KxString& formatClause) override;
  bool validateAndApply() override;
  void saveSettings() override;
  bool isTextChanged() const override { return formulaEdit_.codeText != codeBefore_; }

 protected:
  BOOL OnInitDialog() override;
  void OnPickFunction(UINT id);
  void OnPickCell();
  void OnEvaluate();

  DECLARE_MESSAGE_MAP()

 private:
  void loadExisting();
  void placeAdditionalFormatButton();
  // The formula as its code has it, or as it reads outside of its table.
  KxString expressionOf(const KxString& formula, KxArray<KxDbObjectId>& used) const;
  KxString storedFormula() const;
  KxString outsideOfTable() const;
  template <typename Pick>
  void insertPicked(Pick pick);

  CFieldEditCtrl formulaEdit_;
  KxString codeBefore_;
  KxArray<KxDbObjectId> tableIds_;  // that the formula may name by their numbers
  CVrFdUiFieldFrmShortWnd integerPage_{*this, CVrFdUiFieldFrmBaseWnd::kCompact};
  CVrFdUiFieldFrmRealWnd realPage_{*this, CVrFdUiFieldFrmBaseWnd::kCompact};
  FormatPages formatPages_{*this, 40145, {&integerPage_, &realPage_}};
  bool isRealPageShown_ = false;
};
