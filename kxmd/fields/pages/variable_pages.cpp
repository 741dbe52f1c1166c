/*
 * Runs the pages that list variables and build a field code from the chosen one. VariablePage does
 * the common work: it fills the list, restores a choice, and on each refresh asks the derived
 * class for the format page that suits the variable. The format from that page and a version
 * suffix then go with the prefixed name to the host dialog. The derived classes supply the names,
 * the pages and the suffix, for system variables and for a fixed set of program variables.
 */
#include "fields/pages/variable_pages.h"

#include "access/local_message.h"
#include "fields/field_code.h"
#include "fields/field_dialog.h"
#include "fields/field_settings.h"
#include "fields/pages/format_tokens.h"
#include "kxbase/registry.h"
#include "kxbase/status.h"
#include "kxcore/variables.h"
#include "strings/one_of.h"

namespace {

constexpr int kFrame = 40131, kLabel = 40132, kVariables = 40133;

constexpr _dlgControlTag kSizing[] = {
    {kVariables, 16, 50}, {kVariables, 32, 100}, {kFrame, 1, 50}, {kFrame, 16, 50}, {kFrame, 32, 100}};

// Their values are real numbers like any other.
constexpr const wchar_t* kAngleVariables[] = {L"ucsaxisang", L"dimjogang", L"angbase",  L"lastangle",
                                              L"hpang",      L"gfang",     L"polarang", L"snapang"};

// The list of the program page is filled from this table, and the type recorded here chooses the
// format page; the variable's value is not consulted.
constexpr struct {
  const wchar_t* name;
  int type;
} kProgramVariables[] = {
    {L"kxrx_cmd_modal", RTSHORT},
    {L"kxrx_cmd_redraw", RTSHORT},
    {L"kxrx_cmd_transparent", RTSHORT},
    {L"kxrx_cmd_usepickset", RTSHORT},
    {L"initstring", RTSTR},
    {L"pause", RTSTR},
    {L"pi", RTREAL},
};

// A variable that can't be read counts as a short integer, so it gets the integer page instead of
// none.
int typeOf(const KxString& variable) {
  KxResBuf value;
  if (kxedGetVar(variable, &value) != RTNORM) return RTSHORT;
  kxutDelBuffer(value.text);
  return value.type;
}

}  // namespace

BEGIN_MESSAGE_MAP(VariablePage, CVrFdUiFieldFormatBaseDialog)
ON_LBN_SELCHANGE(kVariables, &VariablePage::OnVariableChanged)
END_MESSAGE_MAP()

VariablePage::VariablePage(CVrFdUiFieldDialog& fieldDialog, const Kind& kind,
                           std::vector<CVrFdUiFieldFrmBaseWnd*> formatPages)
    : CVrFdUiFieldFormatBaseDialog(fieldDialog),
      kind_(kind),
      formatPages_(*this, kFrame, std::move(formatPages)) {}

BOOL VariablePage::OnInitDialog() {
  CVrFdUiFieldFormatBaseDialog::OnInitDialog();
  variables_.SubclassDlgItem(kVariables, this);
  formatPages_.create();
  fill(variables_);
  // The list must be filled by now, as its count goes along with the stored index. An existing
  // field comes after this, so that its variable wins over the remembered one.
  variables_.SetCurSel(readFieldDialogSetting(kind_.setting, variables_.GetCount(), 0));
  if (hostFieldDialog().isExisting(kind_.pageKind)) selectExisting();
  SetControlProperty(kSizing, static_cast<int>(std::size(kSizing)));
  layoutPages();
  return TRUE;
}

void VariablePage::selectExisting() {
  const int found = variables_.FindStringExact(-1, hostFieldDialog().existingExpression);
  // When the list lacks the variable, the remembered choice stays, but the format of the existing
  // field is still read.
  if (found >= 0) variables_.SetCurSel(found);
  formatPages_.readAdditionalFormat(hostFieldDialog().existingFormat);
}

void VariablePage::refreshPreview() {
  const int selected = variables_.GetCurSel();
  // An empty list or one without a selection gives a negative index, and the host's field is left
  // alone.
  if (selected < 0) return;
  CString text;
  variables_.GetText(selected, text);
  const KxString name = static_cast<const wchar_t*>(text);
  CVrFdUiFieldFrmBaseWnd* page = formatPageFor(name);
  // On the program page, pi becomes Lisp.pi; system variables have an empty prefix.
  const KxString expression = KxString(kind_.prefix) + name.view();
  // The page is shown before the code is built, because the format comes from it, and the suffix
  // in turn depends on the format.
  const KxString format = formatPages_.show(page, expression);
  FieldCodeDetails details;
  details.versionSuffix = evaluatorSuffix(format);
  const KxString value =
      hostFieldDialog().setFieldFromCode(expression + formatClause(format).view(), details);
  // There is no page for a variable whose type has no formats; its field is set all the same.
  if (page) page->setPageTexts(name + L":", value);
}

void VariablePage::OnVariableChanged() {
  // Has to come before the refresh, or the code of the new variable would be built while the
  // conversion chosen for the old one is still there.
  formatPages_.removeConversion();
  refreshPreview();
}

void VariablePage::saveSettings() {
  writeFieldDialogSetting(kind_.setting, variables_.GetCurSel());
  formatPages_.saveSettings();
}

// --- system variables

CVrFdUiFieldFormatSysvarDialog::CVrFdUiFieldFormatSysvarDialog(CVrFdUiFieldDialog& fieldDialog)
    : VariablePage(fieldDialog, {kSystemVariablePage, L"Sysvar", L""},
                   {&integerPage_, &textPage_, &realPage_, &anglePage_, &datePage_, &pointPage_}) {}

void CVrFdUiFieldFormatSysvarDialog::fill(CKdUiListBox& variables) {
  const auto* names = dynamic_cast<const KxRxDictionary*>(kxrxSysRegistry()->at(L"KXDB_SYSVARDICT"));
  // Without the dictionary the list stays empty, and refreshPreview then does nothing.
  if (!names) return;
  for (const auto& [name, entry] : names->entries()) variables.AddString(text::lower(name).c_str());
}

CVrFdUiFieldFrmBaseWnd* CVrFdUiFieldFormatSysvarDialog::formatPageFor(const KxString& name) {
  // These tests by name go before the one by type, which can't tell such values apart: angbase,
  // for one, holds a plain real number and would land on the page for reals.
  if (isBooleanSysvar(name)) return &textPage_;
  if (text::isOneOf(name.view(), kAngleVariables)) return &anglePage_;
  if (name.compareNoCase(L"date") == 0) return &datePage_;
  switch (typeOf(name)) {
    case RTREAL:
      return &realPage_;
    case RTPOINT:
    case RT3DPOINT:
      return &pointPage_;
    case RTSHORT:
    case RTLONG:
      return &integerPage_;
    case RTANG:
    case RTORINT:
      return &anglePage_;
    case RTSTR:
      return &textPage_;
    default:
      return nullptr;
  }
}

KxString CVrFdUiFieldFormatSysvarDialog::evaluatorSuffix(const KxString& format) const {
  // One of these tokens anywhere in the format is enough: "%lu2%ps" gives .16.2, while "%lu2%pr3"
  // gives no suffix.
  constexpr const wchar_t* kNewTokens[] = {L"%ct", L"%ps", L"%th", L"%zs"};
  return std::any_of(std::begin(kNewTokens), std::end(kNewTokens),
                     [&](const wchar_t* token) { return format.find(token) >= 0; })
             ? L".16.2"
             : L"";
}

// --- variables of programs

CVrFdUiFieldFormatLspvarDialog::CVrFdUiFieldFormatLspvarDialog(CVrFdUiFieldDialog& fieldDialog)
    : VariablePage(fieldDialog, {kLispVariablePage, L"Lspvar", L"Lisp."},
                   {&integerPage_, &realPage_, &textPage_}) {}

BOOL CVrFdUiFieldFormatLspvarDialog::OnInitDialog() {
  SetDlgItemText(kLabel, messageText(31769, L"Lisp 变量(&V):"));
  return VariablePage::OnInitDialog();
}

void CVrFdUiFieldFormatLspvarDialog::fill(CKdUiListBox& variables) {
  for (const auto& variable : kProgramVariables) variables.AddString(variable.name);
}

CVrFdUiFieldFrmBaseWnd* CVrFdUiFieldFormatLspvarDialog::formatPageFor(const KxString& name) {
  // The name must be in the table, since the result is used without a test for the end. It comes
  // from the list that fill loads from the same table.
  const auto* variable = std::find_if(std::begin(kProgramVariables), std::end(kProgramVariables),
                                      [&](const auto& each) { return name == each.name; });
  switch (variable->type) {
    case RTREAL:
      return &realPage_;
    case RTSTR:
      return &textPage_;
    default:
      return &integerPage_;
  }
}
