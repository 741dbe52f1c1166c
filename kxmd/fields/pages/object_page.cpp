/*
 * Shows the properties of a picked object and makes a field of the selected one.
 * loadObjectProperties is the common path for an edited field and a new pick: it collects the
 * properties, fills the list and selects a row, and refreshPreview then shows the format page that
 * suits the kind of value. That page supplies the format, from which the code is built and passed
 * to the host dialog, whose answer appears as the preview. List rows and properties_ share their
 * positions.
 */
#include "fields/pages/object_page.h"

#include <algorithm>

#include "access/local_message.h"
#include "fields/field_code.h"
#include "fields/field_dialog.h"
#include "fields/field_settings.h"
#include "fields/object_picking.h"
#include "kstx/message_box.h"
#include "kxdb/attribute.h"
#include "win/dialog.h"

namespace {

constexpr int kSelect = 40082, kObjectType = 40083, kProperties = 40085, kFrame = 40086, kBlockValue = 40087;

constexpr _dlgControlTag kSizing[] = {{kObjectType, 16, 50},  {kSelect, 1, 50},     {kProperties, 16, 50},
                                      {kProperties, 32, 100}, {kFrame, 1, 50},      {kFrame, 16, 50},
                                      {kFrame, 32, 100},      {kBlockValue, 1, 50}, {kBlockValue, 2, 100}};

constexpr const wchar_t* kBlockValueSetting = L"DisplayBlockValue";
// Takes the place of the evaluator suffix while the block value is shown.
constexpr const wchar_t* kBlockValueVersion = L".16.2";

}  // namespace

BEGIN_MESSAGE_MAP(CVrFdUiFieldFormatObjPropDialog, CVrFdUiFieldFormatBaseDialog)
ON_LBN_SELCHANGE(kProperties, &CVrFdUiFieldFormatObjPropDialog::OnPropertyChanged)
ON_BN_CLICKED(kSelect, &CVrFdUiFieldFormatObjPropDialog::OnSelectObject)
ON_BN_CLICKED(kBlockValue, &CVrFdUiFieldFormatObjPropDialog::refreshPreview)
END_MESSAGE_MAP()

CVrFdUiFieldFormatObjPropDialog::CVrFdUiFieldFormatObjPropDialog(CVrFdUiFieldDialog& fieldDialog)
    : CVrFdUiFieldFormatBaseDialog(fieldDialog),
      formatPages_(*this, kFrame,
                   {&integerPage_, &realPage_, &areaPage_, &anglePage_, &datePage_, &pointPage_,
                    &lineweightPage_, &scalePage_, &textPage_}) {}

BOOL CVrFdUiFieldFormatObjPropDialog::OnInitDialog() {
  CVrFdUiFieldFormatBaseDialog::OnInitDialog();
  propertyList_.SubclassDlgItem(kProperties, this);
  selectButton_.AutoLoad(kSelect, this);
  CheckDlgButton(kBlockValue, readFieldDialogSetting(kBlockValueSetting, 2, 1) ? BST_CHECKED : BST_UNCHECKED);
  // The format pages must exist before an additional format is read into them and before
  // loadFirstObject shows one.
  formatPages_.create();
  if (hostFieldDialog().isExisting(pageKind()))
    formatPages_.readAdditionalFormat(hostFieldDialog().existingFormat);
  loadFirstObject();
  SetControlProperty(kSizing, static_cast<int>(std::size(kSizing)));
  layoutPages();
  return TRUE;
}

// --- the object

void CVrFdUiFieldFormatObjPropDialog::loadFirstObject() {
  const CVrFdUiFieldDialog& dialog = hostFieldDialog();
  // The expression of the edited field serves as the name of the property to select. Without such
  // a field the list stays empty until the user picks an object.
  if (dialog.isExisting(kObjectPage))
    loadObjectProperties(dialog.existingObjectId, dialog.existingExpression);
}

void CVrFdUiFieldFormatObjPropDialog::OnSelectObject() {
  const KxDbObjectId picked = pickFieldObject(hostFieldDialog());
  // A null id, as when nothing was picked, leaves the present object and its properties in place.
  if (picked.isNull()) return;
  // Opens the object only to find out whether it can be accessed; the present object is kept if
  // not.
  if (!KxDbObjectPointer<KxDbObject>(picked)) {
    KxUiMessageBox(messageText(31840, L"Invalid selection.The selected entity cannot be accessed."), nullptr,
                   MB_ICONEXCLAMATION);
    return;
  }
  // Must come before the load, which already builds the preview from the format of the page.
  formatPages_.removeConversion();
  loadObjectProperties(picked, {});
}

void CVrFdUiFieldFormatObjPropDialog::loadObjectProperties(KxDbObjectId object,
                                                           const KxString& selectedName) {
  propertyList_.ResetContent();
  pickedObject_ = object;
  KxDbObjectId attribute;
  // For an attribute, the properties of its owner are listed, and the attribute's id is kept to
  // find its row among them.
  if (const KxDbObjectPointer<KxDbAttribute> opened(object); opened) {
    attribute = object;
    pickedObject_ = opened->ownerId();
  }
  FieldProperties found;
  // A null object gives an empty list, and refreshPreview then clears the field code.
  if (!pickedObject_.isNull()) found = collectProperties(pickedObject_);
  properties_ = std::move(found.all);
  // Tells the text page, through setValueKind, that no property of this object has been shown yet.
  isShown_ = false;
  SetDlgItemText(kObjectType, found.objectType);
  for (const FieldProperty& property : properties_) propertyList_.AddString(property.displayName);
  selectProperty(selectedName, attribute);
  refreshPreview();
}

// The attribute's own text where one was picked.
void CVrFdUiFieldFormatObjPropDialog::selectProperty(const KxString& name, KxDbObjectId attribute) {
  propertyList_.SetCurSel(0);
  // A new pick comes without a name and keeps the first row.
  if (name.isEmpty()) return;
  const KxString wanted = presentPropertyName(name, pickedObject_);
  bool isFound = false;
  for (std::size_t i = 0; i < properties_.size(); ++i) {
    if (properties_[i].name.compareNoCase(wanted.view()) != 0) continue;
    // Without an attribute the first row of that name stays selected. With one the search goes on,
    // as several attributes can share a name, until the object id fits too; if none fits, the last
    // row of that name remains.
    if (isFound && attribute.isNull()) continue;
    propertyList_.SetCurSel(static_cast<int>(i));
    isFound = true;
    if (properties_[i].objectId == attribute) return;
  }
}

const FieldProperty* CVrFdUiFieldFormatObjPropDialog::selectedProperty() const {
  // No selection gives -1, which becomes a huge unsigned value, so the one comparison with the
  // size rejects it as well.
  const auto selected = static_cast<std::size_t>(propertyList_.GetCurSel());
  return propertyList_.IsWindowEnabled() && selected < properties_.size() ? &properties_[selected] : nullptr;
}

KxDbObjectId CVrFdUiFieldFormatObjPropDialog::objectOf(const FieldProperty& property) const {
  // Only properties that belong to another object than the picked one carry an id of their own.
  return property.objectId.isNull() ? pickedObject_ : property.objectId;
}

// --- the code

KxString CVrFdUiFieldFormatObjPropDialog::propertyExpression(const KxString& name,
                                                             KxDbObjectId object) const {
  return objectPropertyRequest(object.number(), name);
}

CVrFdUiFieldFrmBaseWnd* CVrFdUiFieldFormatObjPropDialog::formatPageFor(unsigned kind) {
  switch (kind) {
    case kNoProperty:
      return nullptr;
    case kIntegerProperty:
      return &integerPage_;
    case kRealProperty:
      return &realPage_;
    case kAreaProperty:
      return &areaPage_;
    case kAngleProperty:
      return &anglePage_;
    case kDateProperty:
      return &datePage_;
    case kPointProperty:
      return &pointPage_;
    case kLineweightProperty:
      return &lineweightPage_;
    case kScaleProperty:
      return &scalePage_;
    // The remaining kinds are texts; refreshPreview passes their distance from kTextProperty on to
    // the text page.
    default:
      return &textPage_;
  }
}

bool CVrFdUiFieldFormatObjPropDialog::showsBlockValue() const {
  // A hidden box counts as not checked, whatever its state. refreshPreview therefore has to show
  // or hide it before asking here.
  return GetDlgItem(kBlockValue)->IsWindowVisible() && IsDlgButtonChecked(kBlockValue) == BST_CHECKED;
}

void CVrFdUiFieldFormatObjPropDialog::refreshPreview() {
  const KxString caption = messageText(31827, L"预览:");
  const FieldProperty* property = selectedProperty();
  if (!property) {
    hostFieldDialog().clearFieldCode();
    formatPages_.show(&integerPage_, {});
    integerPage_.setPageTexts(caption, L"####");
    return;
  }
  CVrFdUiFieldFrmBaseWnd* page = formatPageFor(property->kind);
  // The text page has to know the kind of value before show asks for its format.
  if (page == &textPage_) textPage_.setValueKind(static_cast<int>(property->kind - kTextProperty), isShown_);
  isShown_ = true;
  const KxString format = formatPages_.show(page, property->name);
  // The block value is offered only for properties of the picked object itself, and only if the
  // block editor was requested.
  const bool mayShowBlockValue = hostFieldDialog().blockEditorRequested && property->objectId.isNull();
  GetDlgItem(kBlockValue)->ShowWindow(mayShowBlockValue ? SW_SHOW : SW_HIDE);

  FieldCodeDetails details;
  details.objectId = objectOf(*property);
  details.objectPropertyOption = showsBlockValue();
  details.versionSuffix =
      details.objectPropertyOption ? KxString(kBlockValueVersion) : evaluatorSuffix(format);
  const KxString code = propertyExpression(property->name, details.objectId) + formatClause(format).view();
  const KxString value = hostFieldDialog().setFieldFromCode(code, details);
  // A kind without a format page still sets the field, but has nowhere to show the preview.
  if (page) page->setPageTexts(caption, value);
}

// Ignores the expression it is given and builds one from the selected property. It only evaluates
// the value and leaves the field of the host dialog unchanged.
KxString CVrFdUiFieldFormatObjPropDialog::formattedPreview(const KxString&, const KxString& formatClause) {
  const FieldProperty* property = selectedProperty();
  if (!property) return {};
  FieldCodeDetails details;
  details.objectId = objectOf(*property);
  details.versionSuffix = evaluatorSuffix(formatClause);
  return hostFieldDialog().previewFieldValue(
      propertyExpression(property->name, details.objectId) + formatClause.view(), details);
}

KxString CVrFdUiFieldFormatObjPropDialog::valueText(const KxString& expression) {
  // Uses a fixed format, so the text does not depend on the unit and precision chosen on the page.
  return formattedPreview(expression, formatClause(L"%lu2%pr8%zs8"));
}

void CVrFdUiFieldFormatObjPropDialog::OnPropertyChanged() {
  // A conversion belongs to the former property and must be gone before the new preview is built.
  formatPages_.removeConversion();
  refreshPreview();
}

// --- the end

bool CVrFdUiFieldFormatObjPropDialog::validateAndApply() { return selectedProperty() != nullptr; }

void CVrFdUiFieldFormatObjPropDialog::saveSettings() {
  // Nothing is saved from a hidden page or without a selected property, so earlier settings
  // survive.
  if (!IsWindowVisible() || !selectedProperty()) return;
  writeFieldDialogSetting(kBlockValueSetting, IsDlgButtonChecked(kBlockValue) == BST_CHECKED);
  formatPages_.saveSettings();
}
