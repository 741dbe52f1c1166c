#include "text/commands/dialogs/attribute_definition_dialog.h"

#include "access/local_message.h"
#include "access/variables.h"
#include "afx/data_exchange.h"
#include "dialogs/hidden_dialog.h"
#include "kstx/message_box.h"
#include "kxcore/drawing_view.h"
#include "kxcore/text_editing.h"
#include "kxdb/mtext.h"
#include "win/dialog.h"

namespace {

constexpr UINT kTemplate = 40380;
constexpr int kTag = 40381, kPrompt = 40382, kValue = 40383, kLines = 40384;

using OpenDefinition = KxDbObjectPointer<KxDbAttributeDefinition>;

// The definition isn't seen while its lines are edited in its place.
class HiddenDefinition {
 public:
  explicit HiddenDefinition(KxDbObjectId id) : id_(id) { show(KxDb::kInvisible); }
  ~HiddenDefinition() { show(KxDb::kVisible); }
  HiddenDefinition(const HiddenDefinition&) = delete;
  HiddenDefinition& operator=(const HiddenDefinition&) = delete;

 private:
  void show(KxDb::Visibility visibility) const {
    if (const OpenDefinition definition(id_, KxDb::kForWrite); definition)
      definition->setVisibility(visibility);
    kxedUpdateDisplay();
  }

  const KxDbObjectId id_;
};

}  // namespace

BEGIN_MESSAGE_MAP(CAttdefEditDlg, CExplainedDialog)
ON_BN_CLICKED(IDHELP, &CAttdefEditDlg::OnHelp)
ON_BN_CLICKED(kLines, &CAttdefEditDlg::OnEditLines)
END_MESSAGE_MAP()

CAttdefEditDlg::CAttdefEditDlg(KxDbObjectId definition)
    : CExplainedDialog(kTemplate), definition_(definition) {}

void CAttdefEditDlg::load() {
  const OpenDefinition definition(definition_);
  if (!definition) return;
  saved_.reset(KxDbAttributeDefinition::cast(definition->clone()));
  if (definition->hasFields()) savedFields_.emplace(*definition);
}

void CAttdefEditDlg::DoDataExchange(CDataExchange* exchange) {
  CExplainedDialog::DoDataExchange(exchange);
  DDX_Text(exchange, kTag, tag_);
  DDX_Text(exchange, kPrompt, prompt_);
  DDX_Control(exchange, kValue, value_);
}

BOOL CAttdefEditDlg::OnInitDialog() {
  bool hasLines = false;
  {
    const OpenDefinition definition(definition_);
    if (definition) {
      tag_ = CString(definition->tag());
      prompt_ = CString(definition->prompt());
      hasLines = definition->isMTextAttributeDefinition();
    }
  }
  CExplainedDialog::OnInitDialog();
  if (hasLines) showLinesButton();
  value_.setAttributeId(definition_);
  value_.innerUpdate(0);
  return TRUE;
}

// The value is then only read, and leaves room for the button that edits it.
void CAttdefEditDlg::showLinesButton() {
  constexpr int kGap = 2;
  CWnd* button = GetDlgItem(kLines);
  button->ShowWindow(SW_SHOW);
  value_.SendMessage(EM_SETREADONLY, TRUE);
  value_.ModifyStyle(WS_TABSTOP, 0);
  RECT place, beside;
  value_.GetWindowRect(&place);
  button->GetWindowRect(&beside);
  POINT corner{place.left, place.top};
  ::ScreenToClient(m_hWnd, &corner);
  value_.MoveWindow(
      {corner.x, corner.y, corner.x + beside.left - kGap - place.left, corner.y + place.bottom - place.top});
  constexpr ControlTip kTips[] = {{kLines, 31382, L"打开多行编辑器"}};
  explainControls(kTips);
}

void CAttdefEditDlg::refuseTag() {
  KxUiMessageBox(messageText(31381, L"标记不能为空或包含空格。"), L"", MB_OK);
  CWnd* tag = GetDlgItem(kTag);
  tag->SetFocus();
  tag->SendMessage(EM_SETSEL, 0, -1);
}

void CAttdefEditDlg::OnOK() {
  if (!UpdateData(TRUE)) return;
  const std::wstring tag = text::upper(text::trim(static_cast<LPCWSTR>(tag_)));
  if (tag.empty() || tag.find(L' ') != tag.npos) return refuseTag();
  if (const OpenDefinition definition(definition_, KxDb::kForWrite); definition) {
    definition->setTag(tag);
    definition->setPrompt(static_cast<LPCWSTR>(prompt_));
  }
  value_.innerUpdate(1);
  EndDialog(IDOK);
}

// The button for several lines may have changed the definition already.
void CAttdefEditDlg::OnCancel() {
  if (const OpenDefinition definition(definition_, KxDb::kForWrite); definition && saved_) {
    if (!savedFields_ && definition->hasFields()) definition->removeField(L"TEXT");
    definition->setTextString(saved_->textString());
    if (const auto lines = saved_->getMTextAttributeDefinition())
      definition->setMTextAttributeDefinition(*lines);
    if (savedFields_ && !savedFields_->isEmpty()) savedFields_->giveTo(*definition);
  }
  EndDialog(IDCANCEL);
}

void CAttdefEditDlg::OnEditLines() {
  std::unique_ptr<KxDbMText> lines;
  if (const OpenDefinition definition(definition_); definition)
    lines = definition->getMTextAttributeDefinition();
  if (!lines) return;
  {
    const HiddenDialog behind(*this);
    const HiddenDefinition hidden(definition_);
    const bool isInPlace = integerVariable(L"ATTIPE").value_or(0) != 0;
    if (kxedEditMTextInteractive(lines.get(), isInPlace, isInPlace) == 1) {
      const bool hasFields = moveFields(*lines, definition_);
      const OpenDefinition definition(definition_, KxDb::kForWrite);
      if (definition) {
        if (!hasFields && definition->hasFields()) definition->removeField(L"TEXT");
        definition->setMTextAttributeDefinition(*lines);
        if (!hasFields) definition->updateMTextAttributeDefinition();
      }
    }
  }
  value_.innerUpdate(0);
  GetDlgItem(kLines)->SetFocus();
}
