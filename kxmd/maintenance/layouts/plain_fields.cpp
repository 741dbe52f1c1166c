#include "maintenance/layouts/plain_fields.h"

#include "access/object_access.h"
#include "access/plain_contents.h"
#include "kxdb/block.h"
#include "kxdb/block_reference.h"
#include "kxdb/database.h"
#include "kxdb/mtext.h"
#include "kxdb/table.h"
#include "tables/copying/pasted_formulas.h"

namespace {

void makeCellsPlain(KxDbTable& table) {
  for (int row = 0; row < table.numRows(); ++row)
    for (int column = 0; column < table.numColumns(); ++column)
      for (int i = 0; i < table.numContents(row, column); ++i) {
        if (table.fieldId(row, column, i).isNull() || holdsFormula(table, row, column, i)) continue;
        KxValue value = table.value(row, column, i);
        if (!value.get<int>() && !value.get<double>())
          value = plainTextContents(table.textString(row, column, i).view(), PlainLineEnds::Paragraphs);
        table.setValue(row, column, i, value);
      }
}

void makeTextPlain(KxDbEntity& entity) {
  if (!entity.hasFields()) return;
  auto* text = KxDbMText::cast(&entity);
  const KxString contents = text ? text->contents() : KxString();
  entity.removeField(L"TEXT");
  if (text) text->setContents(contents, KxArray<KxDbField*>());
}

void makePlain(KxDbObjectId id) {
  const auto entity = openObjectSafe<KxDbEntity>(id, KxDb::kForWrite);
  if (!entity) return;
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
  blocks->close();
  for (const KxDbObjectId& record : records)
    if (const KxDbObjectPointer<KxDbBlockTableRecord> block(record); block)
      for (const KxDbObjectId& id : block->entityIds()) makePlain(id);
}
