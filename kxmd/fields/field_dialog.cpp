/*
 * Runs the dialog in which a field is chosen: the category fills the name list, the selected name
 * decides the page, and that page builds the code of the field in rootFieldNode. List rows carry
 * their category or catalogue row as item data, so lookups don't depend on a position on the
 * screen. While the dialog opens, a page is shown first and the existing field is put back from
 * original_ afterwards. OK has the shown page validate and apply its part before the dialog may
 * close.
 */
#include "fields/field_dialog.h"

#include "access/local_message.h"
#include "afx/data_exchange.h"
#include "fields/field_code.h"
#include "fields/field_settings.h"
#include "kstx/message_box.h"
#include "kxcore/help.h"
#include "win/dialog.h"

namespace {

constexpr UINT kTemplate = 40070;
constexpr int kCategories = 40071, kNames = 40072, kExpression = 40073, kFrame = 40074, kOk = 40075,
              kCancel = 40076, kHelp = 40077, kExpressionLabel = 40078;

constexpr struct {
  std::uint32_t message;
  const wchar_t* text;
  FieldCategory category;
} kCategoryNames[] = {
    {31601, L"打印", kPlotFields},       {31602, L"对象", kObjectFields},
    {31603, L"其他", kOtherFields},      {31604, L"日期和时间", kDateFields},
    {31605, L"图纸集", kSheetSetFields}, {31606, L"文档", kDocumentFields},
    {31607, L"已链接", kLinkedFields},   {31608, L"全部", kAllFields},
};

// A control may have several rows. OnInitDialog passes the table together with its length, so a
// new row needs no other change.
constexpr _dlgControlTag kSizing[] = {
    {kCategories, 16, 30},
    {kNames, 16, 30},
    {kNames, 32, 100},
    {kFrame, 1, 30},
    {kFrame, 16, 70},
    {kFrame, 32, 100},
    {kExpressionLabel, 2, 100},
    {kExpressionLabel, 16, 100},
    {kExpression, 2, 100},
    {kExpression, 16, 100},
    {kOk, 1, 100},
    {kOk, 2, 100},
    {kCancel, 1, 100},
    {kCancel, 2, 100},
    {kHelp, 1, 100},
    {kHelp, 2, 100},
};

}  // namespace

BEGIN_MESSAGE_MAP(CVrFdUiFieldDialog, CVrFdUiFieldBaseDialog)
ON_LBN_SELCHANGE(kNames, &CVrFdUiFieldDialog::OnFieldChanged)
ON_CBN_SELCHANGE(kCategories, &CVrFdUiFieldDialog::OnCategoryChanged)
ON_BN_CLICKED(kOk, &CVrFdUiFieldDialog::OnOK)
ON_BN_CLICKED(kCancel, &CVrFdUiFieldDialog::OnCancelButton)
ON_BN_CLICKED(kHelp, &CVrFdUiFieldDialog::OnHelp)
ON_MESSAGE(WM_HELP, &CVrFdUiFieldDialog::OnHelpInfo)
END_MESSAGE_MAP()

CVrFdUiFieldDialog::CVrFdUiFieldDialog(std::unique_ptr<FieldNode> root, CWnd* parent)
    : CVrFdUiFieldBaseDialog(kTemplate, parent),
      rootFieldNode(root ? std::move(root) : std::make_unique<FieldNode>()),
      catalogue_(buildFieldCatalogue()) {
  SetDialogName(L"FieldDialog");
  const KxDbField& field = *rootFieldNode->field;
  read(field, catalogue_);
  // Without a raw code original_ stays null, and restoreExistingField then has nothing to put
  // back.
  if (!existingRawCode.isEmpty())
    original_ = KxDbObjectPointer<KxDbField>(static_cast<KxDbField*>(field.clone()));
}

CVrFdUiFieldDialog::~CVrFdUiFieldDialog() = default;

void CVrFdUiFieldDialog::DoDataExchange(CDataExchange* exchange) {
  CVrFdUiFieldBaseDialog::DoDataExchange(exchange);
  DDX_Control(exchange, kCategories, categoryCombo_);
  DDX_Control(exchange, kNames, fieldList_);
}

BOOL CVrFdUiFieldDialog::OnInitDialog() {
  // The base class comes first because its data exchange binds the combo box and the list to their
  // windows; the calls below fill them.
  CVrFdUiFieldBaseDialog::OnInitDialog();
  fillCategories();
  existingRawCode.isEmpty() ? selectRemembered() : selectExisting();
  // Has to follow the selection, because showing a page clears the code of the field.
  restoreExistingField();
  SetControlProperty(kSizing, static_cast<int>(std::size(kSizing)));
  layoutPages();
  moveBesideParent();
  return TRUE;
}

// --- categories and names

void CVrFdUiFieldDialog::fillCategories() {
  // AddString answers the index at which the row landed, so the category goes to the right row
  // even if the box sorts its texts.
  for (const auto& each : kCategoryNames)
    categoryCombo_.SetItemData(categoryCombo_.AddString(messageText(each.message, each.text)), each.category);
}

void CVrFdUiFieldDialog::fillFieldList() {
  fieldList_.ResetContent();
  const unsigned list = static_cast<unsigned>(categoryCombo_.GetItemData(categoryCombo_.GetCurSel()));
  // The list holds a part of the catalogue, so each entry keeps its catalogue row. If rows 4 and 9
  // are listed in that order, list index 1 carries 9.
  for (int row = 0; row < catalogue_.length(); ++row)
    if (catalogue_[row].isListedIn(list))
      fieldList_.SetItemData(fieldList_.AddString(catalogue_[row].displayName), static_cast<unsigned>(row));
}

void CVrFdUiFieldDialog::selectRemembered() {
  categoryCombo_.SetCurSel(readFieldDialogSetting(L"Category", categoryCombo_.GetCount(), 0));
  fillFieldList();
  // The stored index counts within the list of one category, so the category has to be selected
  // and the list filled before.
  fieldList_.SetCurSel(readFieldDialogSetting(L"FieldList", fieldList_.GetCount(), 0));
  showSelectedPage();
}

// A field that no page can show has neither a name nor a page.
void CVrFdUiFieldDialog::selectExisting() {
  // When editingExistingField is false, the second loop doesn't run, the list stays without a
  // selection and page_ stays null.
  const unsigned category = editingExistingField ? existingCategory : kAllFields;
  for (int i = 0; i < categoryCombo_.GetCount(); ++i)
    if (categoryCombo_.GetItemData(i) == category) categoryCombo_.SetCurSel(i);
  fillFieldList();
  for (int i = 0; editingExistingField && i < fieldList_.GetCount(); ++i)
    if (fieldList_.GetItemData(i) == static_cast<unsigned>(existingRow)) fieldList_.SetCurSel(i);
  showSelectedPage();
}

void CVrFdUiFieldDialog::OnCategoryChanged() {
  fillFieldList();
  fieldList_.SetCurSel(0);
  // SetCurSel sends no LBN_SELCHANGE, so the handler is called by hand.
  OnFieldChanged();
}

void CVrFdUiFieldDialog::OnFieldChanged() {
  // Stays set even if the user returns to the first name, so OK then treats the field as edited.
  isChanged_ = true;
  showSelectedPage();
}

// Null when nothing is selected, as the list answers -1 then. The pointer leads into catalogue_,
// which is const and lives as long as the dialog.
const FieldCatalogueRow* CVrFdUiFieldDialog::selectedRow() const {
  const int selected = fieldList_.GetCurSel();
  return selected < 0 ? nullptr : &catalogue_[static_cast<int>(fieldList_.GetItemData(selected))];
}

KxString CVrFdUiFieldDialog::selectedFieldName() const {
  const FieldCatalogueRow* row = selectedRow();
  return row ? row->displayName : KxString();
}

// --- pages

FieldPage* CVrFdUiFieldDialog::pageFor(unsigned pageKind) {
  // Pages are kept by maker and not by kind: kinds with the same maker share one window, and
  // prepareFor tells it which kind it has to show.
  const FieldPageMaker* maker = fieldPageMaker(pageKind);
  if (!maker) return nullptr;
  for (const auto& [madeBy, page] : pages_)
    if (madeBy == maker) return page.get();
  pages_.emplace_back(maker, maker->make(*this));
  // The page itself is held by a unique_ptr, so this pointer stays good when pages_ grows and
  // moves its elements.
  FieldPage* page = pages_.back().second.get();
  page->Create(maker->templateId, this);
  // Places the new page too, which is why it has been added to pages_ and has got its window
  // before.
  layoutPages();
  return page;
}

void CVrFdUiFieldDialog::showSelectedPage() {
  const FieldCatalogueRow* row = selectedRow();
  if (!row) return;
  // The old page goes and the code is cleared before the new page is looked up. A kind without a
  // page thus leaves page_ null and no code of the former choice behind.
  if (page_) page_->ShowWindow(SW_HIDE);
  clearFieldCode();
  page_ = pageFor(row->pageKind);
  if (!page_) return;
  page_->prepareFor(row->pageKind);
  page_->ShowWindow(SW_SHOW);
  page_->refreshPreview();
}

void CVrFdUiFieldDialog::layoutPages() {
  // Before the window exists there is no frame to measure, so such a call does nothing.
  const CWnd* frame = m_hWnd ? GetDlgItem(kFrame) : nullptr;
  if (!frame) return;
  CRect place;
  frame->GetWindowRect(&place);
  // GetWindowRect answers screen coordinates, but the pages are children and are placed in client
  // coordinates.
  ScreenToClient(&place);
  for (const auto& [maker, page] : pages_) {
    CRect part = place;
    // A narrow page takes the left half: a frame from 200 to 600 gives it 200 to 400.
    if (maker->isNarrow) part.right = part.left + (place.right - place.left) / 2;
    page->MoveWindow(part);
  }
  Invalidate();
}

// What the pages made of the field while they opened isn't what the user wants.
void CVrFdUiFieldDialog::restoreExistingField() {
  isChanged_ = false;
  if (!original_) return;
  rootFieldNode->field = std::move(original_);
  showCode(rootFieldNode->field->getFieldCode());
}

// One that was opened from another dialog leaves that one in sight.
void CVrFdUiFieldDialog::moveBesideParent() {
  constexpr int kStep = 30;
  const CWnd* parent = GetParent();
  if (!parent || parent == AppMainWindow()) return;
  CRect place, parents;
  GetWindowRect(&place);
  parent->GetWindowRect(&parents);
  // The dialog keeps its size and takes its corner from the parent: one at 100, 50 puts it at 130,
  // 80.
  const int left = parents.left + kStep, top = parents.top + kStep;
  MoveWindow(CRect(left, top, left + place.right - place.left, top + place.bottom - place.top));
}

// --- the end

void CVrFdUiFieldDialog::OnOK() {
  saveSettings();
  // Emptied before the page applies its part, so that an OK that was refused leaves no hyperlink
  // for the next one.
  url.setEmpty();
  displayText.setEmpty();
  isEdited = isChanged_ || existingRawCode.isEmpty() || (page_ && page_->isTextChanged());
  // The page applies its part first, and the code is tested for emptiness after that. An existing
  // field that wasn't edited skips both tests. With no page, a new field that has no code is
  // refused and the dialog stays open.
  if (isEdited && ((page_ && !page_->validateAndApply()) || rootFieldNode->field->getFieldCode().isEmpty())) {
    KxUiMessageBox(messageText(31770, L"字段代码无效"), nullptr, MB_OK);
    return;
  }
  // Category and name are remembered after a successful OK alone; the settings of the pages are
  // saved on cancel and on a refused OK as well.
  writeFieldDialogSetting(L"Category", categoryCombo_.GetCurSel());
  writeFieldDialogSetting(L"FieldList", fieldList_.GetCurSel());
  EndDialog(IDOK);
}

void CVrFdUiFieldDialog::OnCancelButton() {
  saveSettings();
  EndDialog(IDCANCEL);
}

// Some settings belong to several pages: the one that is shown has the last word.
void CVrFdUiFieldDialog::saveSettings() {
  for (const auto& [maker, page] : pages_) page->saveSettings();
  if (page_) page_->saveSettings();
}

void CVrFdUiFieldDialog::OnHelp() { kxedFunHelp(L"FIELD"); }

LRESULT CVrFdUiFieldDialog::OnHelpInfo(WPARAM, LPARAM) {
  OnHelp();
  return TRUE;
}
