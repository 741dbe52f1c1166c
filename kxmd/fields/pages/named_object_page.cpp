/*
 * Lets the user choose a kind of named object and then one object of that kind, and makes a field
 * of that object's Name property. Each entry of the type combo box carries the id of the container
 * that holds such objects, and each row of the list carries the id of its object. Choosing a type
 * refills the list from its container, and a refill ends in refreshPreview, which builds the field
 * code from the selected row and passes it to the host dialog.
 */
#include "fields/pages/named_object_page.h"

#include "access/host_access.h"
#include "access/local_message.h"
#include "access/working_drawing.h"
#include "fields/field_code.h"
#include "fields/field_dialog.h"
#include "fields/field_settings.h"
#include "kxcore/general_services.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/dependent_records.h"
#include "kxdb/dictionary.h"
#include "kxdb/dimension_style.h"
#include "kxdb/layer.h"
#include "kxdb/linetype.h"
#include "kxdb/named_objects.h"
#include "kxdb/text_style.h"
#include "kxdb/view_records.h"

namespace {

constexpr int kTypes = 40125, kObjects = 40127, kFrame = 40128;

constexpr _dlgControlTag kSizing[] = {{kTypes, 16, 50}, {kObjects, 16, 50}, {kObjects, 32, 100},
                                      {kFrame, 1, 50},  {kFrame, 16, 50},   {kFrame, 32, 100}};

template <typename Table>
KxDbObjectId tableOf(const KxDbDatabase& drawing) {
  return drawing.symbolTableId(Table::desc());
}

// Table styles are kept in a dictionary and not in a symbol table, which is why fillObjectList has
// to try both kinds of container.
KxDbObjectId tableStyles(const KxDbDatabase& drawing) {
  return hostGeneralServices()->namedObjects().tableStyleDictionary(drawing);
}

// The NamedObjType setting stores a position in the combo box that is filled from these rows, so
// moving or inserting a row can make a saved setting select another kind.
constexpr struct {
  std::uint32_t message;
  const wchar_t* text;
  KxDbObjectId (*container)(const KxDbDatabase& drawing);
} kObjectTypes[] = {
    {31833, L"Dimstyle", tableOf<KxDbDimStyleTable>}, {31834, L"Tablestyle", tableStyles},
    {31835, L"Block", tableOf<KxDbBlockTable>},       {31836, L"View", tableOf<KxDbViewTable>},
    {31837, L"Layer", tableOf<KxDbLayerTable>},       {31838, L"Textstyle", tableOf<KxDbTextStyleTable>},
    {31839, L"Linetype", tableOf<KxDbLinetypeTable>},
};

// The user knows neither the blocks of layouts nor those that have no name of their own.
bool isOffered(KxDbSymbolTableRecord& record) {
  // A dependent record is offered only once it is resolved; this holds for the records of each
  // table, not just for blocks.
  if (kxdbIsDependent(record) && !kxdbIsResolved(record)) return false;
  const auto* block = KxDbBlockTableRecord::cast(&record);
  // Records other than blocks pass here. A block named "Door" without a layout is offered, while
  // one named "*U12" is not.
  return !block || (block->layoutId().isNull() && !block->getName().view().starts_with(L'*'));
}

}  // namespace

BEGIN_MESSAGE_MAP(CVrFdUiFieldFormatNamedObjDialog, CVrFdUiFieldFormatBaseDialog)
ON_CBN_SELCHANGE(kTypes, &CVrFdUiFieldFormatNamedObjDialog::OnTypeChanged)
ON_LBN_SELCHANGE(kObjects, &CVrFdUiFieldFormatNamedObjDialog::refreshPreview)
END_MESSAGE_MAP()

BOOL CVrFdUiFieldFormatNamedObjDialog::OnInitDialog() {
  CVrFdUiFieldFormatBaseDialog::OnInitDialog();
  typeCombo_.SubclassDlgItem(kTypes, this);
  objectList_.SubclassDlgItem(kObjects, this);
  formatPages_.create();
  if (const KxDbDatabase* drawing = workingDrawing()) {
    // AddString returns the position of the new entry, so the container id lands on the right
    // entry even if the control sorts its texts.
    for (const auto& type : kObjectTypes)
      typeCombo_.SetItemData(typeCombo_.AddString(messageText(type.message, type.text)),
                             type.container(*drawing).number());
    // The object of an edited field takes precedence over the type used last. Either way the
    // object list is filled and the preview refreshed; without a working drawing both lists stay
    // empty.
    if (!selectExistingObject()) {
      typeCombo_.SetCurSel(readFieldDialogSetting(L"NamedObjType", typeCombo_.GetCount(), 0));
      OnTypeChanged();
    }
  }
  SetControlProperty(kSizing, static_cast<int>(std::size(kSizing)));
  layoutPages();
  return TRUE;
}

bool CVrFdUiFieldFormatNamedObjDialog::selectExistingObject() {
  const CVrFdUiFieldDialog& dialog = hostFieldDialog();
  if (!dialog.isExisting(kNamedObjectPage) || dialog.existingObjectId.isNull()) return false;
  KxDbObjectId container;
  // The owner of a table record or dictionary entry is its container, which is the value stored
  // with the types. If the object can't be opened, the id stays null.
  if (const KxDbObjectPointer<KxDbObject> object(dialog.existingObjectId); object)
    container = object->ownerId();
  // The first type is the fallback where no container matches.
  typeCombo_.SetCurSel(0);
  for (int i = 0; i < typeCombo_.GetCount(); ++i)
    if (typeCombo_.GetItemData(i) == container.number()) typeCombo_.SetCurSel(i);
  fillObjectList(KxDbObjectId(typeCombo_.GetItemData(typeCombo_.GetCurSel())), dialog.existingObjectId);
  return true;
}

void CVrFdUiFieldFormatNamedObjDialog::OnTypeChanged() {
  const int type = typeCombo_.GetCurSel();
  // GetCurSel gives -1 while nothing is selected, and that must not be used to look up item data.
  if (type >= 0) fillObjectList(KxDbObjectId(typeCombo_.GetItemData(type)), {});
}

void CVrFdUiFieldFormatNamedObjDialog::addObject(const KxString& name, KxDbObjectId id) {
  objectList_.SetItemData(objectList_.AddString(name), id.number());
}

// A null id for the selected object means that the first row is taken.
void CVrFdUiFieldFormatNamedObjDialog::fillObjectList(KxDbObjectId container, KxDbObjectId selected) {
  objectList_.ResetContent();
  // A container that opens as neither a table nor a dictionary leaves the list empty.
  if (const KxDbObjectPointer<KxDbSymbolTable> table(container); table) {
    for (const KxDbObjectId& id : table->recordIds())
      if (const KxDbObjectPointer<KxDbSymbolTableRecord> record(id); record && isOffered(*record))
        addObject(record->getName(), id);
  } else if (const KxDbObjectPointer<KxDbDictionary> dictionary(container); dictionary) {
    for (const KxDbDictionaryEntry& entry : dictionary->entries()) addObject(entry.name, entry.id);
  }
  // On an empty list this selects nothing, and refreshPreview then finds -1 and clears the field
  // code.
  objectList_.SetCurSel(0);
  for (int i = 0; i < objectList_.GetCount(); ++i)
    if (objectList_.GetItemData(i) == selected.number()) objectList_.SetCurSel(i);
  refreshPreview();
}

void CVrFdUiFieldFormatNamedObjDialog::refreshPreview() {
  const KxString caption = messageText(31827, L"预览:");
  const int selected = objectList_.GetCurSel();
  if (selected < 0) {
    hostFieldDialog().clearFieldCode();
    // The integer page only serves as a placeholder here, with a dummy value in place of a
    // preview.
    formatPages_.show(&integerPage_, {});
    integerPage_.setPageTexts(caption, L"####");
    return;
  }
  FieldCodeDetails details;
  details.objectId = KxDbObjectId(objectList_.GetItemData(selected));
  // The page has to be shown first, since the format that show returns goes into the expression.
  const KxString format = formatPages_.show(&textPage_, L"Name");
  const KxString expression =
      objectPropertyRequest(details.objectId.number(), L"Name") + formatClause(format).view();
  textPage_.setPageTexts(caption, hostFieldDialog().setFieldFromCode(expression, details));
}

void CVrFdUiFieldFormatNamedObjDialog::saveSettings() {
  // A page that is hidden or has no objects leaves the stored settings as they are.
  if (!IsWindowVisible() || objectList_.GetCount() == 0) return;
  textPage_.saveSettings();
  writeFieldDialogSetting(L"NamedObjType", typeCombo_.GetCurSel());
}
