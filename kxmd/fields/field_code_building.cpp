/*
 * Turns what a page of the dialog has chosen into a field code, stores it in the root field and
 * works out the text to show as its value. Setting a field clears its old data, stores the new,
 * then sets the code and evaluates; the data has to be there first because the evaluation may need
 * it. Previews mostly run on a temporary field, so that the edited one stays as it is. Dashes or
 * number signs stand for a value that is missing.
 */
#include "fields/field_code.h"
#include "fields/field_dialog.h"
#include "kxbase/registry.h"
#include "kxcore/field_services.h"

namespace {

constexpr int kExpression = 40073;
constexpr const wchar_t* kNoValue = L"----";
constexpr const wchar_t* kNoSheetValue = L"####";

KxString orElse(const KxString& value, const wchar_t* missing) {
  return value.isEmpty() ? KxString(missing) : value;
}

// A null id or an empty list leaves the field without that entry instead of storing an empty one.
void nameObjects(KxDbField& field, KxDbObjectId objectId, const KxArray<KxDbObjectId>& objectIds) {
  if (!objectId.isNull()) field.setData(L"ObjectPropertyId", KxDbSoftPointerId(objectId));
  if (!objectIds.isEmpty()) kxdbSetFieldObjectIds(&field, objectIds);
}

}  // namespace

// Without a selected row the code is empty. The value is an argument of the format, not part of
// it, so percent signs in it are kept.
KxString CVrFdUiFieldDialog::codeOf(const KxString& value, const KxString& versionSuffix) const {
  const FieldCatalogueRow* row = selectedRow();
  if (!row) return {};
  std::wstring code(KxString().format(row->codeTemplate, value).view());
  // The first blank follows the evaluator, so with the suffix ".16.2" the code \AcSm Sheet.Number
  // becomes \AcSm.16.2 Sheet.Number. Without a blank the suffix is left out.
  if (const std::size_t blank = code.find(L' '); blank != code.npos) code.insert(blank, versionSuffix);
  return bareCode(code);
}

// Dates, expressions and hyperlinks are read from the code itself.
bool CVrFdUiFieldDialog::isValueShownByCode() const {
  const FieldCatalogueRow* row = selectedRow();
  return row &&
         (row->pageKind == kDatePage || row->pageKind == kDieselPage || row->pageKind == kHyperlinkPage);
}

// The marks are added for display; an empty code shows nothing rather than an empty pair of marks.
void CVrFdUiFieldDialog::showCode(const KxString& code) {
  SetDlgItemText(kExpression, code.isEmpty() ? code : embeddedCode(code));
}

void CVrFdUiFieldDialog::clearFieldCode() {
  isChanged_ = true;
  KxDbField& field = *rootFieldNode->field;
  kxdbClearFieldData(&field);
  field.setFieldCode({});
  showCode({});
}

// Changes the root field itself and returns its evaluated text. It leaves the field's data alone,
// so callers clear and fill that beforehand.
KxString CVrFdUiFieldDialog::setCode(const KxString& code) {
  isChanged_ = true;
  KxDbField& field = *rootFieldNode->field;
  field.setFieldCode(code);
  field.setEvaluationOption(63);
  // Has to come before the evaluation; without the service the field is evaluated unprepared.
  if (auto* services = KxEdFieldServices::cast(kxrxGetService(KxEdFieldServices::kNumber)))
    services->prepareForPreview(&field);
  field.evaluate();
  showCode(code);
  return field.getFieldCode(KxDbField::kEvaluatedText);
}

// The field gets the code of the value, while the text returned may come from another: a preview
// value, when given, is evaluated in its place on a temporary field.
KxString CVrFdUiFieldDialog::setFieldFromCode(const KxString& value, const FieldCodeDetails& details) {
  if (!selectedRow()) return kNoValue;
  KxDbField& field = *rootFieldNode->field;
  kxdbClearFieldData(&field);
  nameObjects(field, details.objectId, details.objectIds);
  if (details.objectPropertyOption) {
    field.setData(L"ObjectPropertyOption", 1);
    field.setData(L"ObjectPropertyOptionString", L"1");
  }
  const KxString code = codeOf(value, details.versionSuffix);
  setCode(code);
  // The field is already set at this point; just the separate preview is skipped.
  if (isValueShownByCode()) return kNoValue;
  const KxString preview =
      details.previewValue.isEmpty() ? code : codeOf(details.previewValue, details.versionSuffix);
  return orElse(evaluateFieldCode(preview, details.objectId, details.objectIds), kNoValue);
}

// Shows what a value would give without touching the root field or marking the dialog as changed.
KxString CVrFdUiFieldDialog::previewFieldValue(const KxString& value, const FieldCodeDetails& details) {
  if (!selectedRow() || isValueShownByCode()) return kNoValue;
  return orElse(evaluateFieldCode(codeOf(value, details.versionSuffix), details.objectId, details.objectIds),
                kNoValue);
}

// Unlike setFieldFromCode(), this returns what the root field itself evaluates to, since the sheet
// set data is stored there and a temporary field would lack it.
KxString CVrFdUiFieldDialog::setSheetSetFieldFromCode(const KxString& value, const SheetSetFieldData& data,
                                                      const KxString& versionSuffix) {
  if (!selectedRow()) return kNoSheetValue;
  KxDbField& field = *rootFieldNode->field;
  kxdbClearFieldData(&field);
  const std::pair<const wchar_t*, const KxString&> texts[] = {
      {L"SheetSetFile", data.sheetSetFile},         {L"SheetSetId", data.sheetSetId},
      {L"SheetSetPropertyName", data.propertyName}, {L"SheetSetCompId", data.componentId},
      {L"SheetSetCompName", data.componentName},    {L"SheetSetDwgFile", data.drawingFile},
  };
  // Empty texts are left out, so the field holds no entry for what the page doesn't know. A date
  // of -1 below likewise means none.
  for (const auto& [name, text] : texts)
    if (!text.isEmpty()) field.setData(name, text);
  if (data.drawingFileDate != -1) field.setData(L"SheetSetDwgFileDate", data.drawingFileDate);
  return orElse(setCode(codeOf(value, versionSuffix)), kNoSheetValue);
}

// An exception during evaluation ends here as an empty text, which the callers above replace with
// dashes.
KxString CVrFdUiFieldDialog::evaluateFieldCode(const KxString& code, KxDbObjectId objectId,
                                               const KxArray<KxDbObjectId>& objectIds) {
  try {
    const KxDbObjectPointer<KxDbField> field(new KxDbField);
    field->setEvaluationOption(63);
    // A single object takes precedence; the list is used when there is none.
    nameObjects(*field, objectId, objectId.isNull() ? objectIds : KxArray<KxDbObjectId>());
    field->setFieldCode(code);
    field->evaluate();
    return field->getFieldCode(KxDbField::kEvaluatedText);
  } catch (...) {
    return {};
  }
}
