/*
 * Turns the fields of a drawing into fixed contents, block by block, model and paper space
 * included. Tables are handled cell by cell, where numbers stay numbers and formulas are left
 * alone; other entities lose their text field, and block references pass the work on to their
 * attributes. For a table cell the new contents are built first and the field is overwritten with
 * them.
 */
#include "maintenance/layouts/plain_fields.h"

#include <cmath>
#include <cwchar>
#include <optional>

#include "access/object_access.h"
#include "access/plain_contents.h"
#include "kxdb/block.h"
#include "kxdb/block_reference.h"
#include "kxdb/database.h"
#include "kxdb/field.h"
#include "kxdb/mtext.h"
#include "kxdb/table.h"
#include "tables/copying/pasted_formulas.h"

namespace {

// With the format of the text that stands beside the fields, where that says all that the cell shows.
KxString contentsOf(const KxDbTable& table, int row, int column, int content) {
  const KxString shown = table.textString(row, column, content);
  // The cell has one outer field, whose children are the fields within its text. If it can't be
  // opened there are no children.
  const KxDbObjectPointer<KxDbField> whole(table.fieldId(row, column, content));
  KxArray<KxDbField*> fields;
  for (const KxDbObjectId& id : whole ? whole->childIds() : KxArray<KxDbObjectId>())
    if (const KxDbObjectPointer<KxDbField> field(id); field) fields.append(kxdbConvertField(field.get()));
  KxDbMText text;
  text.setContents(kxdbGetTextFieldRawCode(whole.get()), fields);
  KxString plain;
  text.text(plain);
  // The rebuilt text is used with its format if, stripped of that format, it reads just as the
  // cell does. Otherwise the shown text is taken without any format.
  return plain == shown ? text.contents() : plainTextContents(shown.view(), PlainLineEnds::Paragraphs);
}

// Tables take a text for a number unless it reads just as one that has no format.
std::optional<double> plainNumber(const KxValue& value) {
  constexpr const wchar_t* kNoFormat = L"%lu2%pr8%zs8";
  const KxString* text = value.get<KxString>();
  if (!text) return std::nullopt;
  const double number = std::wcstod(text->kszPtr(), nullptr);
  // Reading stops at the first character that doesn't fit, so "12 mm" gives 12. Written back, that
  // lacks the unit, doesn't match, and the cell keeps its text. Infinity and NaN are turned down
  // as well.
  const bool isPlain = std::isfinite(number) && KxValue(number).format(kNoFormat) == *text;
  return isPlain ? std::optional(number) : std::nullopt;
}

// What formulas count stays a number.
void makeCellPlain(KxDbTable& table, int row, int column, int content) {
  const KxValue value = table.value(row, column, content);
  // These give pointers, so a value of 0 counts as a number too. Setting the value again puts it
  // in the place of the field.
  if (value.get<int>() || value.get<double>()) {
    table.setValue(row, column, content, value);
    return;
  }
  table.setValue(row, column, content, contentsOf(table, row, column, content));
  int dataType = 0, unitType = 0;
  table.getDataType(row, column, dataType, unitType);
  // A cell with a data type of its own keeps its text; just a general one that held text may turn
  // into a number.
  const bool isCounted = value.get<KxString>() && dataType == KxValue::kGeneral;
  if (const auto number = isCounted ? plainNumber(table.value(row, column, content)) : std::nullopt)
    table.setValue(row, column, content, *number);
}

void makeCellsPlain(KxDbTable& table) {
  for (int row = 0; row < table.numRows(); ++row)
    for (int column = 0; column < table.numColumns(); ++column)
      for (int i = 0; i < table.numContents(row, column); ++i)
        if (!table.fieldId(row, column, i).isNull() && !holdsFormula(table, row, column, i))
          makeCellPlain(table, row, column, i);
}

void makeTextPlain(KxDbEntity& entity) {
  if (!entity.hasFields()) return;
  auto* text = KxDbMText::cast(&entity);
  // Read before the field is removed and put back afterwards with an empty list of fields, so the
  // text stays while nothing in it can update.
  const KxString contents = text ? text->contents() : KxString();
  entity.removeField(L"TEXT");
  if (text) text->setContents(contents, KxArray<KxDbField*>());
}

void makePlain(KxDbObjectId id) {
  const auto entity = openObjectSafe<KxDbEntity>(id, KxDb::kForWrite);
  if (!entity) return;
  // Tables end here: their cells have been dealt with, and the steps for text don't apply to them.
  if (auto* table = KxDbTable::cast(entity.get())) return makeCellsPlain(*table);
  makeTextPlain(*entity);
  if (const auto* reference = KxDbBlockReference::cast(entity.get()))
    for (const KxDbObjectId& attribute : reference->attributeIds()) makePlain(attribute);
}

}  // namespace

void makeFieldsPlain(KxDbDatabase& drawing) {
  KxDbBlockTable* blocks = nullptr;
  if (drawing.getSymbolTable(blocks) != Kstx::eOk) return;
  const KxArray<KxDbObjectId> records = blocks->recordIds();
  // Closed before the entities are opened for writing; the ids gathered above are enough to go on
  // with.
  blocks->close();
  for (const KxDbObjectId& record : records)
    if (const KxDbObjectPointer<KxDbBlockTableRecord> block(record); block)
      for (const KxDbObjectId& id : block->entityIds()) makePlain(id);
}
