#pragma once

#include <memory>
#include <optional>

#include "dialogs/explained_dialog.h"
#include "kstx/attribute_edit.h"
#include "kxdb/attribute.h"
#include "text/commands/text_fields.h"

// Edits what a block asks for each of its references: the tag, the question and the proposed value.
class CAttdefEditDlg : public CExplainedDialog {
 public:
  explicit CAttdefEditDlg(KxDbObjectId definition);

  // Keeps the definition as it is, for Cancel. To be called before the dialog is shown.
  void load();

 protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  void OnOK() override;
  void OnCancel() override;
  void OnHelp() { DoDialogHelp(); }
  void OnEditLines();

  DECLARE_MESSAGE_MAP()

 private:
  void showLinesButton();
  void refuseTag();

  const KxDbObjectId definition_;
  std::unique_ptr<KxDbAttributeDefinition> saved_;
  std::optional<SavedFields> savedFields_;
  CString tag_;
  CString prompt_;
  CKxAttrEditCtrl value_;
};
