/*
 * Builds the fields that table cells hold and writes fields or formatted text into cells. Whatever
 * comes in ends as one parent field with the given fields as its children: makeParent posts it in
 * a drawing, and the cell then gets its id. Evaluation comes after the field is in place, and the
 * layout is recomputed after that, so that it measures the new result.
 */
#include "tables/copying/cell_fields.h"

#include "access/working_drawing.h"
#include "kxdb/field.h"
#include "kxdb/mtext.h"

namespace {

// Closes the children.
KxDbObjectId makeParent(KxDbDatabase* drawing, const KxArray<KxDbField*>& children, const KxString& code) {
  constexpr int kAlways = 63;
  const KxDbObjectPointer<KxDbField> parent(new KxDbField);
  parent->setEvaluationOption(kAlways);
  parent->postInDatabase(drawing);
  // The children have to stay open until the parent has taken them in with its code. They are
  // closed here because neither caller does it.
  parent->setFieldCode(code, KxDbField::kFieldCode | KxDbField::kTextField, &children);
  for (KxDbField* child : children) KxDbObjectPointer<KxDbField>(child).close();
  return parent->objectId();
}

}  // namespace

KxDbObjectId makeCellFieldParent(KxDbField* child, const KxString& code) {
  return child ? makeParent(workingDrawing(), {child}, code) : KxDbObjectId();
}

namespace {

// Blocks are passed over. A cell with none but blocks, or with no contents, gets a new one, whose
// index is answered.
int contentForField(KxDbTable& table, int row, int column) {
  for (int i = 0; i < table.numContents(row, column); ++i)
    if (table.contentType(row, column, i) != KxDb::kCellContentBlock) return i;
  return table.createContent(row, column, -1);
}

}  // namespace

void setCellField(KxDbObjectId fieldId, KxDbTable& table, const TableCellRange& cell) {
  const int row = cell.topRow, column = cell.leftColumn;
  if (!fieldId.isValid() || !table.has(row, column)) return;
  // The data format is reset only once the cell has taken the field, so a refusal leaves the
  // format alone.
  if (table.setFieldId(row, column, contentForField(table, row, column), fieldId, 0) != Kstx::eOk) return;
  // The field shows itself as it says. The cell takes no type over from it, which would change what is typed
  // there later.
  table.setDataFormat(row, column, {});
  kxdbEvaluateFieldWidthSub(fieldId);
  table.recompute(true);
}

namespace {

// A text that was copied whole ends with the end of its last paragraph.
KxString withoutLastBreak(const KxString& contents) {
  // Each trailing \P goes, so "a\P\P" becomes "a". In "a\\P" the backslash is itself escaped and
  // the P is a letter, so that stays.
  std::wstring_view text = contents.view();
  while (text.ends_with(L"\\P") && !text.ends_with(L"\\\\P")) text.remove_suffix(2);
  return text;
}

}  // namespace

void setCellText(KxDbTable& table, int row, int column, const KxDbMText& text) {
  constexpr int kParse = 4;
  // Only the first content is replaced, at index 0, so further ones keep their places behind it.
  // An empty cell has nothing to delete.
  const bool isEmpty = table.numContents(row, column) == 0;
  if (!isEmpty) table.deleteContent(row, column, 0);
  table.createContent(row, column, isEmpty ? -1 : 0);

  // The id stays null when the text has no field. Such a text, or one whose field has no children,
  // is written as a plain value.
  KxDbObjectId textField;
  text.getField(L"TEXT", textField);
  const KxDbObjectPointer<KxDbField> source(textField);
  if (!source || source->childCount() == 0) {
    table.setValue(row, column, 0, withoutLastBreak(text.contents()), kParse);
    return;
  }
  KxArray<KxDbField*> copies;
  for (const KxDbObjectId& id : source->childIds())
    if (const KxDbObjectPointer<KxDbField> child(id); child) copies.append(kxdbConvertField(child.get()));
  const KxDbObjectId field = makeParent(table.database(), copies, kxdbGetTextFieldRawCode(source.get()));
  table.setFieldId(row, column, 0, field, 0);
  kxdbEvaluateFieldWidthSub(field);
}

void updateFields(KxDbTable& table) {
  kxdbEvaluateTableFields(table);
  table.recompute(true);
}
