#include "session/vba/change_doc_dialog.h"

#include <algorithm>

#include "afx/data_exchange.h"
#include "session/vba/projects.h"
#include "session/vba/text_measure.h"
#include "win/dialog.h"

namespace {
constexpr UINT kTemplate = 62041;
constexpr int kDrawings = 62042, kPrompt = 62043;
}  // namespace

BEGIN_MESSAGE_MAP(CKxVbaChangeDocDlg, CExplainedDialog)
ON_BN_CLICKED(IDHELP, &CKdUiDialog::DoDialogHelp)
END_MESSAGE_MAP()

CKxVbaChangeDocDlg::CKxVbaChangeDocDlg(CWnd* parent, KxString macroName)
    : CExplainedDialog(kTemplate, parent), macroName_(std::move(macroName)) {}

void CKxVbaChangeDocDlg::DoDataExchange(CDataExchange* exchange) {
  CExplainedDialog::DoDataExchange(exchange);
  DDX_Control(exchange, kDrawings, drawings_);
}

BOOL CKxVbaChangeDocDlg::OnInitDialog() {
  CExplainedDialog::OnInitDialog();
  showPrompt();
  for (KxApDocument* document : openDocuments()) {
    const int at = drawings_.InsertString(drawings_.GetCount(), document->frameworkDocument()->GetTitle());
    drawings_.SetItemData(at, reinterpret_cast<std::uintptr_t>(document));
  }
  drawings_.SetCurSel(0);
  centre();
  return TRUE;
}

// A prompt that is too wide for its line gets whole ones.
void CKxVbaChangeDocDlg::showPrompt() {
  CWnd* label = GetDlgItem(kPrompt);
  CString prompt;
  label->GetWindowText(prompt);
  const KxString whole = KxString(prompt) + macroName_.view();
  const TextMeasure measure(*label);
  const SIZE size = measure.sizeOf(whole);
  RECT place;
  label->GetWindowRect(&place);
  if (place.right - place.left < size.cx + measure.averageWidth() && size.cy > 0) {
    ScreenToClient(&place);
    place.bottom = place.top + std::max<LONG>(1, (place.bottom - place.top) / size.cy) * size.cy;
    label->MoveWindow(place);
  }
  label->SetWindowText(whole);
}

void CKxVbaChangeDocDlg::OnOK() {
  const int at = drawings_.GetCurSel();
  chosen_ = at < 0 ? nullptr : reinterpret_cast<KxApDocument*>(drawings_.GetItemData(at));
  CExplainedDialog::OnOK();
}
