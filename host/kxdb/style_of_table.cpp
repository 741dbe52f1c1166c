#include "host/kxdb/style_of_table.h"

#include "host/kxdb/free_name.h"
#include "host/kxdb/named_objects.h"
#include "kxdb/dictionary.h"
#include "kxdb/open.h"
#include "kxdb/table.h"
#include "kxdb/table_style.h"

namespace {

// The first cell of a kind speaks for it.
void takeLook(KxDbTableCellStyle& style, const KxDbTable& table) {
  for (int row = 0; row < table.numRows(); ++row)
    for (int column = 0; column < table.numColumns(); ++column) {
      if (table.cellStyle(row, column) != style.name) continue;
      style.textHeight = table.textHeight(row, column) / table.styleScale();
      style.alignment = table.alignment(row, column);
      style.hasBackground = !table.isBackgroundColorNone(row, column);
      style.background = table.backgroundColor(row, column);
      return;
    }
}

}  // namespace

KxDbObjectId makeStyleOfTable(KxDbObjectId tableId) {
  const KxDbObjectPointer<KxDbTable> table(tableId);
  const KxDbObjectPointer<KxDbTableStyle> old(table ? table->tableStyle() : KxDbObjectId());
  if (!old) return {};
  const KxDbObjectPointer<KxDbTableStyle> made(new KxDbTableStyle);
  made->setDescription(old->description());
  KxArray<KxDbTableCellStyle> cells = old->cellStyles();
  for (KxDbTableCellStyle& style : cells) takeLook(style, *table);
  made->setCellStyles(cells);
  const KxDbObjectId dictionary = old->ownerId();
  const auto isTaken = [&](const KxString& name) { return !entryOf(dictionary, name).isNull(); };
  const KxString name = freeName(nameInDrawing(table->tableStyle()), isTaken, 1);
  const KxDbObjectPointer<KxDbDictionary> styles(dictionary, KxDb::kForWrite);
  return styles && styles->setAt(name, made.get()) == Kstx::eOk ? made->objectId() : KxDbObjectId();
}
