/*
 * Turns the selection on the sheet set page into a field code, the data that goes with it and the
 * preview. refreshPreview runs the whole path: buildSheetSetCode joins path, format and link,
 * fieldData describes the component and its drawing, and the host dialog returns the value to
 * show. An empty code means that the choice is incomplete, and fieldData is then not called, as it
 * needs a database and a component.
 */
#include "access/local_message.h"
#include "afx/file.h"
#include "fields/field_code.h"
#include "fields/pages/sheet_code.h"
#include "fields/pages/sheet_set_page.h"
#include "kxcore/files.h"
#include "tables/links/data_links.h"

namespace {

constexpr int kLink = 40209;
constexpr const wchar_t* kNoValue = L"####";

// The evaluators of the first version don't know them.
bool isLaterProperty(const KxString& name) {
  // The last four are also marked isLater in the table of the placeholder page; the two places
  // have to agree.
  constexpr const wchar_t* kLater[] = {L"ProjectNumber",    L"ProjectName",    L"ProjectPhase",
                                       L"ProjectMilestone", L"RevisionNumber", L"RevisionDate",
                                       L"IssuePurpose",     L"Category"};
  return std::any_of(std::begin(kLater), std::end(kLater), [&](const wchar_t* each) { return name == each; });
}

}  // namespace

KxString CVrFdUiFieldFormatSheetSetDialog::propertyName() const {
  if (!currentComponent_) return {};
  const auto type = library_.tools->getComponentType(currentComponent_);
  // The property list is empty for these types, so their one property is fixed here.
  const bool hasOnlyName = type == SMTools::kSubset || type == SMTools::kViewCategory;
  return hasOnlyName ? KxString(L"Name") : propertyPage_.selectedPropertyName().value_or(L"");
}

// For a sheet or a view that has a place in a drawing.
KxString CVrFdUiFieldFormatSheetSetDialog::linkClause() const {
  // Needs a component; buildSheetSetCode checks for one before it calls this.
  const auto type = library_.tools->getComponentType(currentComponent_);
  const bool canHaveLink = type == SMTools::kSheet || type == SMTools::kSheetView;
  KxString drawing, layout;
  if (!canHaveLink || IsDlgButtonChecked(kLink) != BST_CHECKED) return {};
  library_.tools->getHyperlinkParts(currentComponent_, drawing, layout);
  if (drawing.isEmpty() && layout.isEmpty()) return {};
  // A drawing A.dwg with the layout Plan gives \href "A.dwg#,Plan##1" after a space.
  return KxString().format(L" \\href \"%s#,%s##1\"", drawing, layout);
}

// Empty when nothing is chosen.
KxString CVrFdUiFieldFormatSheetSetDialog::buildSheetSetCode() const {
  const KxString property = propertyName();
  const std::optional<KxString> format = propertyPage_.caseFormat();
  if (!currentComponent_ || property.isEmpty() || !format) return {};
  const SMTools& tools = *library_.tools;
  const SMComponent* sheetSet = tools.getSheetSet(currentDatabase_);
  SheetPath path{tools.getDatabaseFileName(currentDatabase_), {}, property};
  // The id stays empty for the sheet set itself, which is how loadExistingField recognises it.
  if (currentComponent_ != sheetSet) path.componentId = tools.getId(currentComponent_);
  return sheetPathText(path, tools.getId(sheetSet)) + formatClause(*format).view() + linkClause().view();
}

SheetSetFieldData CVrFdUiFieldFormatSheetSetDialog::fieldData() const {
  const SMTools& tools = *library_.tools;
  const SMComponent* sheetSet = tools.getSheetSet(currentDatabase_);
  SheetSetFieldData data;
  data.sheetSetFile = tools.getDatabaseFileName(currentDatabase_);
  data.sheetSetId = tools.getId(sheetSet);
  data.propertyName = propertyName();
  // The sheet set has no component or drawing, so those fields keep their defaults.
  if (currentComponent_ == sheetSet) return data;
  data.componentName = L"Component";
  data.componentId = tools.getId(currentComponent_);
  KxString file;
  tools.getSheetDrawingFile(currentComponent_, file);
  // Nothing is known for sure of a drawing that another program is writing.
  CFile drawing;
  // Without modeCreate the opening neither creates nor empties the file. A file that doesn't exist
  // skips this test, and its name is still recorded.
  if (kxutPathExists(file) && !drawing.Open(file, CFile::modeWrite | CFile::shareDenyWrite)) return data;
  data.drawingFile = file;
  if (KxDbImpDate date; getFileModifiedDate(file, date)) data.drawingFileDate = date.packedValue();
  return data;
}

void CVrFdUiFieldFormatSheetSetDialog::refreshPreview() {
  const KxString code = buildSheetSetCode();
  KxString value = kNoValue;
  if (code.isEmpty())
    hostFieldDialog().clearFieldCode();
  else
    value = hostFieldDialog().setSheetSetFieldFromCode(code, fieldData(),
                                                       isLaterProperty(propertyName()) ? L".16.2" : L"");
  // With no component there is no property to name, so a general caption is given.
  if (!currentComponent_) return propertyPage_.setValue(kNoValue, messageText(31862, L"Preview(P):"));
  switch (library_.tools->getComponentType(currentComponent_)) {
    case SMTools::kSubset:
      return propertyPage_.setValue(value, messageText(31861, L"SheetSubsetName:"));
    case SMTools::kViewCategory:
      return propertyPage_.setValue(value, messageText(31863, L"ViewCategoryName:"));
    default:
      // Without a caption the inner page uses the name of the selected property.
      return propertyPage_.setValue(value);
  }
}
