/*
 * Lets the user edit a single-line text in a modal dialog when the TEXTED variable asks for that.
 * The constructor takes the present words, DoDataExchange carries them to and from the edit
 * control, and editInTextDialog writes them back after OK if they differ.
 */
#include "text/commands/dialogs/text_dialog.h"

#include "access/resource_scope.h"
#include "access/variables.h"
#include "afx/data_exchange.h"
#include "kxcore/text_entry.h"
#include "kxdb/attribute.h"
#include "text/editor/edited_object.h"

namespace {
constexpr UINT kTemplate = 42800;
constexpr int kText = 42801, kAssist = 42802;
}  // namespace

BEGIN_MESSAGE_MAP(CTextDlg, CKxUiDialog)
ON_BN_CLICKED(kAssist, &CTextDlg::OnAssist)
END_MESSAGE_MAP()

CTextDlg::CTextDlg(const KxString& initial) : CKxUiDialog(kTemplate), text(initial) {}

void CTextDlg::DoDataExchange(CDataExchange* exchange) {
  CKxUiDialog::DoDataExchange(exchange);
  DDX_Text(exchange, kText, text);
}

void CTextDlg::OnAssist() { kxedAssistTextEntry(0); }

// What wasn't changed keeps its fields.
bool editInTextDialog(KxDbText& text) {
  constexpr int kInDialog = 1;
  // An unset variable compares unequal too, so the caller gets false and can use another editor.
  if (integerVariable(L"TEXTED") != kInDialog) return false;
  const ResourceModuleScope resources;
  CTextDlg dialog(text.textString());
  // Cancelling still answers true: the result tells that the dialog has dealt with the text, not
  // that the text changed.
  if (dialog.DoModal() != IDOK) return true;
  const KxString edited(dialog.text);
  if (edited == text.textString()) return true;
  // An attribute may become empty. Other texts keep their old words, and the user is told so.
  if (edited.isEmpty() && !text.isKindOf(KxDbAttribute::desc())) {
    tellOfKeptWords();
    return true;
  }
  // The field goes before the typed words are set, as they take the place of its result.
  if (text.hasFields()) text.removeField(L"TEXT");
  text.setTextString(edited);
  return true;
}
