#include "host/kxdb/cell_writing.h"

#include "host/kxdb/formula_fields.h"
#include "host/kxdb/text_field.h"
#include "kxdb/database.h"

namespace {

// Becomes the cell's field, which shows the given one.
KxDbObjectPointer<KxDbField> cellFieldWith(KxDbDatabase* drawing, KxDbField* shown) {
  KxDbObjectPointer<KxDbField> field(new KxDbField);
  field->postInDatabase(drawing);
  const KxArray<KxDbField*> children{shown};
  field->setFieldCode(L"%<\\_FldIdx 0>%", KxDbField::kFieldCode | KxDbField::kTextField, &children);
  closeFields(children);
  return field;
}

}  // namespace

Kstx::ErrorStatus writeTyped(KxDbTable& table, int row, int column, int content, const KxString& typed) {
  constexpr int kParse = 4;
  if (typed.isEmpty()) {
    const bool isThere = content < table.numContents(row, column);
    return isThere ? table.deleteContent(row, column, content) : Kstx::eOk;
  }
  if (typed.length() < 2 || !typed.view().starts_with(L'=') || !table.database())
    return table.setValue(row, column, content, typed, kParse);
  auto* formula = new KxDbField;
  formula->setFieldCode(KxString().format(L"\\%s (%s)", kFormulaEvaluator, typed.kszPtr() + 1));
  KxDbObjectPointer<KxDbField> field = cellFieldWith(table.database(), formula);
  const Kstx::ErrorStatus status = table.setFieldId(row, column, content, field->objectId(), 0);
  if (status == Kstx::eOk)
    field->evaluate();
  else
    field->erase();
  return status;
}

Kstx::ErrorStatus writeText(KxDbTable& table, int row, int column, int content, const KxDbObject& text,
                            const KxString& contents) {
  const KxDbField* fields = textFieldOf(text);
  if (!fields || fields->childCount() == 0) return writeTyped(table, row, column, content, contents);
  const KxDbObjectPointer<KxDbField> copy = copyField(*fields, table.database(), table.objectId());
  const Kstx::ErrorStatus status = table.setFieldId(row, column, content, copy->objectId(), 0);
  if (status == Kstx::eOk)
    copy->evaluate();
  else
    copy->erase();
  return status;
}
