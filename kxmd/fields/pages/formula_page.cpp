/*
 * Lets the user write a formula, insert ranges and cells picked from tables, and see its value.
 * The text in the edit control is the source: a refresh turns it into an expression with table
 * references, adds the format clause and gives both to the host dialog as the field's code. A new
 * formula starts on the plain integer page, and evaluating it switches to the page with number
 * formats for good. The tables that the formula may refer to gather in tableIds_, from the
 * existing field, the host table and picks.
 */
#include "fields/pages/formula_page.h"

#include "access/local_message.h"
#include "dialogs/hidden_dialog.h"
#include "fields/field_code.h"
#include "fields/field_dialog.h"
#include "fields/formula_decimals.h"
#include "fields/formula_picking.h"
#include "fields/formula_text.h"
#include "kxdb/field.h"

namespace {

// The first three must stay consecutive, because one handler serves the range from kAverage to
// kCount.
constexpr int kAverage = 40141, kSum = 40142, kCount = 40143, kCell = 40144, kFrame = 40145, kFormula = 40147,
              kEvaluate = 40148;

constexpr _dlgControlTag kSizing[] = {
    {kFrame, 16, 100}, {kFormula, 16, 100}, {kFormula, 32, 100}, {kEvaluate, 2, 100}};

const wchar_t* functionOf(UINT button) {
  return button == kAverage ? L"Average" : button == kSum ? L"Sum" : L"Count";
}

}  // namespace

BEGIN_MESSAGE_MAP(CVrFdUiFieldFormatFormulaDialog, CVrFdUiFieldFormatBaseDialog)
ON_CONTROL_RANGE(BN_CLICKED, kAverage, kCount, &CVrFdUiFieldFormatFormulaDialog::OnPickFunction)
ON_BN_CLICKED(kCell, &CVrFdUiFieldFormatFormulaDialog::OnPickCell)
ON_BN_CLICKED(kEvaluate, &CVrFdUiFieldFormatFormulaDialog::OnEvaluate)
END_MESSAGE_MAP()

BOOL CVrFdUiFieldFormatFormulaDialog::OnInitDialog() {
  CVrFdUiFieldFormatBaseDialog::OnInitDialog();
  CVrFdUiFieldDialog& dialog = hostFieldDialog();
  formulaEdit_.SubclassDlgItem(kFormula, this);
  formulaEdit_.rootNode = dialog.rootFieldNode.get();
  formulaEdit_.fieldDialog = &dialog;
  // The pages need their windows before the button on one of them can be moved.
  formatPages_.create();
  placeAdditionalFormatButton();
  // Must precede the host table's addition, since it replaces tableIds_, and loadText, since it
  // sets the code to be loaded.
  if (dialog.isExisting(kFormulaPage)) loadExisting();
  if (dialog.hostTableId.isValid() && !tableIds_.contains(dialog.hostTableId))
    tableIds_.append(dialog.hostTableId);
  formulaEdit_.loadText();
  // Taken after loading, so that isTextChanged compares with the text the user starts from.
  codeBefore_ = formulaEdit_.codeText;
  SetControlProperty(kSizing, static_cast<int>(std::size(kSizing)));
  layoutPages();
  return TRUE;
}

void CVrFdUiFieldFormatFormulaDialog::loadExisting() {
  const CVrFdUiFieldDialog& dialog = hostFieldDialog();
  // Undone by storedFormula, which turns the shown form into the stored one again.
  formulaEdit_.codeText = formulaToShow(bareTableReference(dialog.existingExpression, dialog.hostTableId));
  tableIds_ = dialog.existingObjectIds;
  realPage_.readAdditionalFormat(dialog.existingFormat);
  // An existing formula opens with its formats, without a click on Evaluate.
  isRealPageShown_ = true;
}

// Below the precisions, where this page is narrow.
void CVrFdUiFieldFormatFormulaDialog::placeAdditionalFormatButton() {
  constexpr int kPrecision = 40157, kAdditional = 40162, kGap = 2;
  CWnd* button = realPage_.GetDlgItem(kAdditional);
  CRect box, place;
  realPage_.GetDlgItem(kPrecision)->GetWindowRect(&box);
  button->GetWindowRect(&place);
  // The offset keeps the button's size. With the box's left at 10 and bottom at 50, a button at
  // 200, 20 moves by -190 and 32 to 10, 52.
  place.OffsetRect(box.left - place.left, box.bottom + kGap - place.top);
  realPage_.ScreenToClient(&place);
  button->MoveWindow(place);
}

KxString CVrFdUiFieldFormatFormulaDialog::expressionOf(const KxString& formula,
                                                       KxArray<KxDbObjectId>& used) const {
  if (formula.isEmpty()) return {};
  // A copy, so that tables named in the text count for this call alone and don't pile up in
  // tableIds_ as the user types.
  KxArray<KxDbObjectId> tables = tableIds_;
  addNamedTables(formula, tables);
  return KxString(L" (") + rewriteTableReferences(formula, tables, used).view() + L")";
}

KxString CVrFdUiFieldFormatFormulaDialog::storedFormula() const {
  return formulaToStore(formulaEdit_.codeText);
}

KxString CVrFdUiFieldFormatFormulaDialog::outsideOfTable() const {
  return qualifyTableReferences(storedFormula(), hostFieldDialog().hostTableId);
}

void CVrFdUiFieldFormatFormulaDialog::refreshPreview() {
  CVrFdUiFieldFrmBaseWnd* page = &integerPage_;
  if (isRealPageShown_) page = &realPage_;
  // The pages get no expression, because the formula here changes with the text; valueText and
  // formattedPreview therefore ignore theirs and build it anew.
  const KxString clause = formatClause(formatPages_.show(page, {}));
  FieldCodeDetails details;
  const KxString expression = expressionOf(storedFormula(), details.objectIds);
  // Both expressions enter their tables in the same list, because a single details object goes to
  // the dialog with them.
  const KxString outside = expressionOf(outsideOfTable(), details.objectIds);
  if (isRealPageShown_) details.previewValue = outside + clause.view();
  const KxString value = hostFieldDialog().setFieldFromCode(expression + clause.view(), details);
  page->setPageTexts(messageText(31841, L"Preview:"),
                     expression.isEmpty() && !isRealPageShown_ ? L"####" : value);
}

KxString CVrFdUiFieldFormatFormulaDialog::formattedPreview(const KxString&, const KxString& formatClause) {
  FieldCodeDetails details;
  const KxString expression = expressionOf(outsideOfTable(), details.objectIds);
  return hostFieldDialog().previewFieldValue(expression + formatClause.view(), details);
}

KxString CVrFdUiFieldFormatFormulaDialog::valueText(const KxString& expression) {
  return formattedPreview(expression, formatClause(L"%lu2%pr8%zs8"));
}

void CVrFdUiFieldFormatFormulaDialog::OnEvaluate() {
  // Must be set first, as refreshPreview chooses the page by it.
  isRealPageShown_ = true;
  refreshPreview();
}

template <typename Pick>
void CVrFdUiFieldFormatFormulaDialog::insertPicked(Pick pick) {
  std::optional<PickedReference> picked;
  {
    // Lives to the end of the block, so the dialog is out of the way for the pick and no longer
    // when the text is inserted.
    const HiddenDialog aside(hostFieldDialog());
    picked = pick(hostFieldDialog().hostTableId);
  }
  // A cancelled pick changes neither the text nor the tables.
  if (!picked) return;
  formulaEdit_.insertText(picked->text);
  // Before evaluating, so that the new reference can be resolved to its table.
  if (!tableIds_.contains(picked->table)) tableIds_.append(picked->table);
  OnEvaluate();
}

void CVrFdUiFieldFormatFormulaDialog::OnPickFunction(UINT id) {
  insertPicked([&](KxDbObjectId ownTable) { return pickFormulaRange(functionOf(id), ownTable); });
}

void CVrFdUiFieldFormatFormulaDialog::OnPickCell() { insertPicked(pickFormulaCell); }

bool CVrFdUiFieldFormatFormulaDialog::validateAndApply() {
  // Gives the dialog the code of the latest text before it is accepted; an empty formula is
  // refused.
  refreshPreview();
  return !formulaEdit_.codeText.isEmpty();
}

void CVrFdUiFieldFormatFormulaDialog::saveSettings() {
  // The integer page has no settings, so the real page is called directly.
  if (IsWindowVisible() && !formulaEdit_.codeText.isEmpty()) realPage_.saveSettings();
}
