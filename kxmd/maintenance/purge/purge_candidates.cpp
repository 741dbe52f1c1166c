/*
 * Gathers what might be purged from the drawing's symbol tables and dictionaries into the engine's
 * lists. Each collector opens one container, drops names that the filter doesn't want and entries
 * that must stay, and hands the rest to addItem with category, shown name and id. Whether an entry
 * is in use is not looked at here. A container that can't be opened adds nothing.
 */
#include "access/host_access.h"
#include "kxcore/general_services.h"
#include "kxdb/database.h"
#include "kxdb/dependent_records.h"
#include "kxdb/dictionary.h"
#include "kxdb/named_objects.h"
#include "kxdb/text_style.h"
#include "kxdb/visual_style.h"
#include "maintenance/purge/purge_engine.h"

namespace {

// Visits the records of a table that open as the given type; the others are passed over silently.
// The record is open just while visit runs, so visit keeps its id and not the reference.
template <typename Record, typename Visit>
void forEachRecord(KxDbObjectId tableId, Visit visit) {
  const KxDbObjectPointer<KxDbSymbolTable> table(tableId);
  if (!table) return;
  for (const KxDbObjectId& id : table->recordIds())
    if (const KxDbObjectPointer<Record> record(id); record) visit(*record);
}

// Swaps a reserved name for the other form of the same reserved string, and gives back other names
// unchanged. The empty test keeps a nameless entry from matching a reserved number that has no
// string.
KxString shownStyleName(const KxString& name) {
  constexpr int kFirstReserved = 3, kLastReserved = 24;
  KxString shown = name;
  for (int i = kFirstReserved; i <= kLastReserved; ++i)
    if (!name.isEmpty() && name == kxdbGetReservedString(i, false)) shown = kxdbGetReservedString(i, true);
  return shown;
}

}  // namespace

// What comes along with an external reference belongs to the other drawing.
void PurgeEngine::collectSymbolTable(std::uint32_t index, KxDbObjectId table, bool skipsUnresolved) {
  const KxDbObjectId defaultStyle = hostGeneralServices()->namedObjects().defaultDimensionStyle(*database);
  forEachRecord<KxDbSymbolTableRecord>(table, [&](const KxDbSymbolTableRecord& record) {
    const KxDbObjectId id = record.objectId();
    // The dimension style test runs for whatever table is passed; in the other tables it simply
    // never matches.
    if (!isWanted(record.getName()) || id == defaultStyle) return;
    if (id == database->modelSpaceId() || id == database->paperSpaceId()) return;
    // With skipsUnresolved false, a dependent record whose reference isn't resolved still gets
    // through; with true, dependent records are all left out.
    if (kxdbIsDependent(record) && (skipsUnresolved || kxdbIsResolved(record))) return;
    addItem(index, record.getName(), id);
  });
}

void PurgeEngine::collectTextStyles(bool shapes) {
  const KxDbObjectId standard = KxDbSymbolUtilities::textStyleStandardId(database);
  forEachRecord<KxDbTextStyleTableRecord>(
      database->symbolTableId(KxDbTextStyleTable::desc()), [&](const KxDbTextStyleTableRecord& style) {
        // Shapes and text styles share one table and are told apart by this flag, so two calls,
        // one for each value, cover it.
        if (style.isShapeFile() != shapes || kxdbIsDependent(style)) return;
        if (style.objectId() == standard) return;
        const KxString name = shapes ? style.fileName() : style.getName();
        if (isWanted(name)) addItem(shapes ? kPurgeShapes : kPurgeTextStyles, name, style.objectId());
      });
}

void PurgeEngine::collectDictionary(std::uint32_t index, KxDbObjectId dictionaryId) {
  const KxDbObjectPointer<KxDbDictionary> dictionary(dictionaryId);
  if (!dictionary) return;
  const KxDbObjectId standardLines = KxDbSymbolUtilities::MLineStyleStandardId(database);
  for (const KxDbDictionaryEntry& entry : dictionary->entries()) {
    // The multiline style is known by its id, but the multileader one by its name, so "STANDARD"
    // is spared too.
    const bool isStandard = entry.id == standardLines ||
                            (index == kPurgeMultileaderStyles && entry.name.compareNoCase(standardStr) == 0);
    if (!isStandard && isWanted(entry.name)) addItem(index, entry.name, entry.id);
  }
}

void PurgeEngine::collectVisualStyles(KxDbObjectId dictionaryId) {
  const KxDbObjectPointer<KxDbDictionary> dictionary(dictionaryId);
  if (!dictionary) return;
  for (const KxDbDictionaryEntry& entry : dictionary->entries()) {
    const KxDbObjectPointer<KxDbVisualStyle> style(entry.id);
    if (!style || style->isInternal()) continue;
    const KxString shown = shownStyleName(entry.name);
    // Either form of the name may satisfy the filter, as the user may type the one shown or the
    // one stored.
    if (!isWanted(shown) && !isWanted(entry.name)) continue;
    addItem(kPurgeVisualStyles, shown, entry.id);
    // Relies on addItem having just put the new item at the end of kept, so nothing may come
    // between these two lines.
    kept.back().entryName = entry.name;
  }
}
