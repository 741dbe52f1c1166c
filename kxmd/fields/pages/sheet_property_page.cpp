/*
 * Shows the properties and letter cases for whatever is selected on the owning sheet set page, and
 * keeps the user's choice of both. The owner decides what the lists hold; its refreshPreview reads
 * the choice through caseFormat and selectedPropertyName and returns the result through setValue.
 * The property list and names_ run in parallel, one holding the text shown and the other the name
 * used in codes, so they are cleared and extended together.
 */
#include "fields/pages/sheet_property_page.h"

#include "access/local_message.h"
#include "afx/data_exchange.h"
#include "fields/field_dialog.h"
#include "fields/field_settings.h"
#include "fields/sheet_set_library.h"
#include "win/dialog.h"

namespace {

constexpr UINT kTemplate = 40217;
constexpr int kCaption = 40203, kValue = 40204, kCases = 40206, kPropertyLabel = 40207, kProperties = 40208;
constexpr const wchar_t* kCaseSetting = L"String";

constexpr _dlgControlTag kSizing[] = {{kValue, 16, 100},       {kCases, 16, 100},    {kCases, 32, 50},
                                      {kPropertyLabel, 2, 50}, {kProperties, 2, 50}, {kProperties, 16, 100},
                                      {kProperties, 32, 50}};

struct Property {
  std::uint32_t message;
  const wchar_t* text;
  const wchar_t* name;
};

constexpr Property kSheetSetProperties[] = {
    {31847, L"SheetSetName", L"Name"},           {31848, L"SheetSetDescription", L"Description"},
    {31849, L"ProjectNumber", L"ProjectNumber"}, {31850, L"ProjectName", L"ProjectName"},
    {31851, L"ProjectPhase", L"ProjectPhase"},   {31852, L"ProjectMilestone", L"ProjectMilestone"}};

constexpr Property kSheetProperties[] = {{31853, L"SheetNumberAndTitle", L"NumberAndTitle"},
                                         {31854, L"SheetTitle", L"Title"},
                                         {31855, L"SheetNumber", L"Number"},
                                         {31856, L"SheetDescription", L"Description"},
                                         {31857, L"RevisionNumber", L"RevisionNumber"},
                                         {31858, L"RevisionDate", L"RevisionDate"},
                                         {31859, L"IssuePurpose", L"IssuePurpose"},
                                         {31860, L"Category", L"Category"}};

constexpr Property kViewProperties[] = {{31864, L"ViewNumberAndTitle", L"NumberAndTitle"},
                                        {31865, L"ViewTitle", L"Title"},
                                        {31866, L"ViewNumber", L"Number"}};

// By the kind of properties.
const struct {
  // PropertyKind is the index into this table, so the entries must stay in the order sheet set,
  // sheet, view.
  std::span<const Property> properties;
  // Each kind needs its own setting because rows differ in meaning: row 1 is Description for a
  // sheet set but Title for a sheet.
  const wchar_t* setting;
} kKinds[] = {{kSheetSetProperties, L"SheetSetProp"},
              {kSheetProperties, L"SheetProp"},
              {kViewProperties, L"SheetViewProp"}};

}  // namespace

BEGIN_MESSAGE_MAP(CVrFdUiFieldFrmSheetSetWnd, CKxUiDialog)
ON_LBN_SELCHANGE(kCases, &CVrFdUiFieldFrmSheetSetWnd::onCaseChanged)
ON_LBN_SELCHANGE(kProperties, &CVrFdUiFieldFrmSheetSetWnd::onPropertyChanged)
END_MESSAGE_MAP()

BOOL CVrFdUiFieldFrmSheetSetWnd::create() { return Create(kTemplate, &owner_); }

void CVrFdUiFieldFrmSheetSetWnd::DoDataExchange(CDataExchange* exchange) {
  CKxUiDialog::DoDataExchange(exchange);
  DDX_Control(exchange, kCases, caseList_);
  DDX_Control(exchange, kProperties, propertyList_);
}

BOOL CVrFdUiFieldFrmSheetSetWnd::OnInitDialog() {
  CKxUiDialog::OnInitDialog();
  SetControlProperty(kSizing, static_cast<int>(std::size(kSizing)));
  return TRUE;
}

// The handlers of MFC would end just this inner dialog and leave the host open.
void CVrFdUiFieldFrmSheetSetWnd::OnCancel() { owner_.hostFieldDialog().EndDialog(IDCANCEL); }
void CVrFdUiFieldFrmSheetSetWnd::OnOK() { owner_.hostFieldDialog().confirm(); }

// --- upper and lower case

void CVrFdUiFieldFrmSheetSetWnd::fillCaseList(bool clearOnly) {
  // An emptied list has no selection, so caseFormat returns none and the owner builds no code.
  clearOnly ? caseList_.ResetContent() : caseList_.fill(kTextCases, kCaseSetting);
}

void CVrFdUiFieldFrmSheetSetWnd::selectCase(const KxString& format) {
  // A format that isn't in the list leaves the stored case untouched.
  if (caseList_.select(format)) caseList_.saveSelection(kCaseSetting);
}

std::optional<KxString> CVrFdUiFieldFrmSheetSetWnd::caseFormat() const {
  // None differs from an empty format: on none the owner gives up the code, while an empty format
  // still lets it build one.
  return caseList_.GetCurSel() < 0 ? std::nullopt : std::optional(caseList_.format());
}

void CVrFdUiFieldFrmSheetSetWnd::onCaseChanged() {
  owner_.refreshPreview();
  caseList_.saveSelection(kCaseSetting);
}

// --- properties

void CVrFdUiFieldFrmSheetSetWnd::showPropertyList(bool show) {
  for (const int id : {kPropertyLabel, kProperties}) GetDlgItem(id)->ShowWindow(show ? SW_SHOW : SW_HIDE);
  // Clearing names_ with the list keeps old names from being matched to new rows. fillPropertyList
  // relies on this to start empty.
  propertyList_.ResetContent();
  names_.clear();
}

void CVrFdUiFieldFrmSheetSetWnd::fillPropertyList(PropertyKind kind, const SMComponent* component) {
  // Set first, because addCustomProperties and saveProperty go by kind_.
  kind_ = kind;
  showPropertyList(true);
  for (const Property& property : kKinds[kind].properties) {
    propertyList_.AddString(messageText(property.message, property.text));
    // The row number serves as the index into names_, so the list must keep the order in which
    // rows are added.
    names_.push_back(property.name);
  }
  if (kind != kOfView) addCustomProperties(component);
  // The setting holds a row, not a name. For a sheet, rows 0 to 7 are the built-in properties and
  // row 8 is the first one added by the user.
  propertyList_.SetCurSel(readFieldDialogSetting(kKinds[kind].setting, propertyList_.GetCount(), 0));
}

void CVrFdUiFieldFrmSheetSetWnd::addCustomProperties(const SMComponent* component) {
  const SMTools* tools = hostSheetSetTools();
  // The built-in properties stay usable without the tools or a component.
  if (!tools || !component) return;
  KxArray<KxString> ofSheetSet, ofSheets;
  tools->getCustomPropertyNames(component, ofSheetSet, ofSheets);
  for (const KxString& name : kind_ == kOfSheetSet ? ofSheetSet : ofSheets) {
    propertyList_.AddString(name);
    names_.push_back(name);
  }
}

void CVrFdUiFieldFrmSheetSetWnd::selectProperty(const KxString& name) {
  const auto found = std::find(names_.begin(), names_.end(), name);
  if (found == names_.end()) return;
  // SetCurSel sends no LBN_SELCHANGE, so the choice is stored explicitly. The preview isn't
  // refreshed here; that is left to the caller.
  propertyList_.SetCurSel(static_cast<int>(found - names_.begin()));
  saveProperty();
}

std::optional<KxString> CVrFdUiFieldFrmSheetSetWnd::selectedPropertyName() const {
  const int selected = propertyList_.GetCurSel();
  // The list is empty for components with nothing but a name, and then this is none.
  return selected < 0 ? std::nullopt : std::optional(names_[static_cast<std::size_t>(selected)]);
}

void CVrFdUiFieldFrmSheetSetWnd::saveProperty() const {
  writeFieldDialogSetting(kKinds[kind_].setting, propertyList_.GetCurSel());
}

void CVrFdUiFieldFrmSheetSetWnd::onPropertyChanged() {
  owner_.refreshPreview();
  saveProperty();
}

void CVrFdUiFieldFrmSheetSetWnd::setValue(const KxString& value, const KxString& caption) {
  CString name;
  if (const int selected = propertyList_.GetCurSel(); selected >= 0) propertyList_.GetText(selected, name);
  // The fallback caption is the text of the selected row, not its name in codes, with a colon
  // added.
  SetDlgItemText(kCaption, caption.isEmpty() ? KxString(static_cast<LPCWSTR>(name)) + L":" : caption);
  SetDlgItemText(kValue, value);
}
