/*
 * Two pages of the field dialog on which the user types the content: a link with its text, or a
 * DIESEL expression. On opening, each page takes over the existing field if it is of the page's
 * kind, then remembers the texts for isTextChanged. Typing only shows a preview code in the host
 * dialog; validateAndApply sets the field, or returns false without setting it.
 */
#include "fields/pages/typed_pages.h"

#include "access/named_service.h"
#include "dialogs/control_text.h"
#include "fields/field_code.h"
#include "fields/field_dialog.h"
#include "kxcore/edit_services.h"
#include "strings/characters.h"

namespace {

constexpr int kText = 40211, kEditHyperlink = 40212, kUrl = 40213, kExpression = 40201;

constexpr _dlgControlTag kHyperlinkSizing[] = {{kText, 16, 100}, {kUrl, 16, 100}};
constexpr _dlgControlTag kExpressionSizing[] = {{kExpression, 16, 100}, {kExpression, 32, 100}};

}  // namespace

// --- hyperlinks

BEGIN_MESSAGE_MAP(CVrFdUiFieldHyplnkDialog, FieldPage)
ON_BN_CLICKED(kEditHyperlink, &CVrFdUiFieldHyplnkDialog::OnEditHyperlink)
ON_EN_CHANGE(kText, &CVrFdUiFieldHyplnkDialog::refreshPreview)
END_MESSAGE_MAP()

BOOL CVrFdUiFieldHyplnkDialog::OnInitDialog() {
  FieldPage::OnInitDialog();
  const ExistingField& existing = hostFieldDialog();
  if (existing.isExisting(kHyperlinkPage)) {
    SetDlgItemText(kUrl, existing.existingFormat);
    SetDlgItemText(kText, existing.existingExpression);
  }
  // Read back from the controls after they are filled, so that taking over an existing field
  // doesn't count as a change.
  urlBefore_ = url();
  textBefore_ = displayText();
  SetControlProperty(kHyperlinkSizing, static_cast<int>(std::size(kHyperlinkSizing)));
  if (toolTip_.Create(this)) explainLongTexts();
  return TRUE;
}

KxString CVrFdUiFieldHyplnkDialog::url() const { return controlText(*this, kUrl); }
KxString CVrFdUiFieldHyplnkDialog::displayText() const { return controlText(*this, kText); }

// Those that may not fit into their controls.
void CVrFdUiFieldHyplnkDialog::explainLongTexts() {
  constexpr int kLong = 50;
  for (const int id : {kUrl, kText}) {
    CWnd* control = GetDlgItem(id);
    // The earlier tip is removed first, as the text may have changed or become shorter than the
    // limit.
    toolTip_.DelTool(control);
    if (const KxString text = controlText(*this, id); text.length() >= kLong) toolTip_.AddTool(control, text);
  }
  toolTip_.Activate(TRUE);
}

BOOL CVrFdUiFieldHyplnkDialog::PreTranslateMessage(MSG* message) {
  // The tip control sees mouse moves only when they are relayed. Messages can arrive before it is
  // created, hence the test of its window.
  if (toolTip_.m_hWnd && message->message == WM_MOUSEMOVE) toolTip_.RelayEvent(message);
  return FieldPage::PreTranslateMessage(message);
}

KxString CVrFdUiFieldHyplnkDialog::buildHyperlinkCode() const {
  // An address of nothing but spaces gives an empty code, which validateAndApply refuses.
  if (text::trim(url().view(), L" ").empty()) return {};
  // With the address a.htm and the text Plan, and nothing to escape, this gives \href
  // "a.htm##Plan#0" after a leading space.
  return KxString().format(L" \\href \"%s##%s#0\"", escapeQuotes(escapeAddress(url())),
                           escapeQuotes(displayText()));
}

void CVrFdUiFieldHyplnkDialog::refreshPreview() {
  hostFieldDialog().showCode(KxString(L"\\AcVar") + buildHyperlinkCode().view());
}

bool CVrFdUiFieldHyplnkDialog::isTextChanged() const {
  return url() != urlBefore_ || displayText() != textBefore_;
}

bool CVrFdUiFieldHyplnkDialog::validateAndApply() {
  const KxString code = buildHyperlinkCode();
  if (code.isEmpty()) return false;
  hostFieldDialog().setFieldFromCode(code);
  hostFieldDialog().url = url();
  hostFieldDialog().displayText = displayText();
  return true;
}

void CVrFdUiFieldHyplnkDialog::OnEditHyperlink() {
  auto* editor = namedService<CVrEditInteractive>(CVrEditInteractive::kName);
  KxString address = url(), text = displayText();
  if (!editor || !editor->editHyperlink(address, text, this)) return;
  // Without an address the text itself becomes the address.
  SetDlgItemText(kUrl, address.isEmpty() ? text : address);
  SetDlgItemText(kText, text);
  explainLongTexts();
  // The address control has no change handler in the message map, so a new address needs this call
  // to reach the preview.
  refreshPreview();
}

// --- expressions

BEGIN_MESSAGE_MAP(CVrFdUiFieldDieselDialog, FieldPage)
ON_EN_CHANGE(kExpression, &CVrFdUiFieldDieselDialog::refreshPreview)
END_MESSAGE_MAP()

BOOL CVrFdUiFieldDieselDialog::OnInitDialog() {
  FieldPage::OnInitDialog();
  if (hostFieldDialog().isExisting(kDieselPage))
    SetDlgItemText(kExpression, hostFieldDialog().existingExpression);
  before_ = expression();
  SetControlProperty(kExpressionSizing, static_cast<int>(std::size(kExpressionSizing)));
  return TRUE;
}

KxString CVrFdUiFieldDieselDialog::expression() const { return controlText(*this, kExpression); }

void CVrFdUiFieldDieselDialog::refreshPreview() {
  const KxString typed = expression();
  // For "$(+,1,2)" with two blanks after it, the last other character is at 7 and the length is 8.
  // If there are only blanks, npos + 1 wraps round to 0, which the next line takes as empty.
  const std::size_t length = typed.view().find_last_not_of(L" \t\r\n") + 1;
  const KxString shown = length == 0 ? KxString() : KxString(L" ") + typed.view().substr(0, length);
  hostFieldDialog().showCode(KxString(L"\\AcDiesel") + shown.view());
}

bool CVrFdUiFieldDieselDialog::validateAndApply() {
  const KxString trimmed = text::trim(expression().view(), L" ");
  if (trimmed.isEmpty()) return false;
  const KxString value = hostFieldDialog().evaluateFieldCode(KxString(L"\\AcDiesel ") + expression().view());
  // An expression that evaluates to its own text, apart from case and outer spaces, computes
  // nothing: if "hello" comes back as "hello", it is refused.
  if (value.compareNoCase(trimmed.view()) == 0) return false;
  hostFieldDialog().setFieldFromCode(trimmed);
  return true;
}
