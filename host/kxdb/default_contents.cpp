/*
 * Gives a drawing the tables, records, dictionaries and layout that it lacks, then chooses current
 * settings among them. The order in addMissingContents matters, because later steps look up what
 * earlier ones made: dimension styles need a text style, and chooseCurrent needs nearly
 * everything. Names that a table has already are passed over, and header variables that are set
 * keep their values.
 */
#include "host/kxdb/default_contents.h"

#include "host/kxdb/default_dictionaries.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/header.h"
#include "host/kxdb/layouts.h"
#include "host/kxdb/named_objects.h"
#include "kxdb/block.h"
#include "kxdb/dictionary.h"
#include "kxdb/dimension_style.h"
#include "kxdb/layer.h"
#include "kxdb/linetype.h"
#include "kxdb/plot_style.h"
#include "kxdb/registered_application.h"
#include "kxdb/text_style.h"
#include "kxdb/view_records.h"

namespace {

template <typename Class>
KxDbObjectPointer<Class> openPart(KxDbDatabase& drawing, const KxRxClass* partClass) {
  // The typed pointer takes over the open object by release. The cast isn't checked, so partClass
  // has to match Class.
  return KxDbObjectPointer<Class>(static_cast<Class*>(openHeaderPart(drawing, partClass).release()));
}

// A new drawing is first seen as a whole.
void showLimits(const KxDbDatabase& drawing, KxDbViewportTableRecord& viewport) {
  // Limits from (0, 0) to (420, 297) give the target (210, 148.5), a width of 420 and a height of
  // 297.
  const KxGeVector3d size = drawing.limmax() - drawing.limmin();
  viewport.setTarget(drawing.limmin() + size * 0.5);
  viewport.setWidth(size.x);
  viewport.setHeight(size.y);
}

// What the drawing works with, where nothing is chosen.
void chooseCurrent(KxDbDatabase& drawing) {
  const DrawingNames named;
  const KxDbObjectPointer<KxDbHeader> header(drawing.state().header, KxDb::kForWrite);
  const KxDbObjectPointer<KxDbTextStyleTable> textStyles(drawing.symbolTableId(KxDbTextStyleTable::desc()));
  // Every first choice is worked out before any variable is tested, even for those that are set.
  // So the text style table must have a record by now.
  const struct {
    KxDbObjectId (KxDbHeader::*get)() const;
    Kstx::ErrorStatus (KxDbHeader::*set)(const KxDbObjectId&);
    KxDbObjectId first;
  } variables[] = {
      {&KxDbHeader::clayer, &KxDbHeader::setClayer, drawing.layerZero()},
      {&KxDbHeader::textstyle, &KxDbHeader::setTextstyle, textStyles->recordIds().first()},
      {&KxDbHeader::celtype, &KxDbHeader::setCeltype, drawing.byLayerLinetype()},
      {&KxDbHeader::dimstyle, &KxDbHeader::setDimstyle, named.defaultDimensionStyle(drawing)},
      {&KxDbHeader::tablestyle, &KxDbHeader::setTablestyle,
       entryOf(named.tableStyleDictionary(drawing), standardStr)},
      {&KxDbHeader::mleaderstyle, &KxDbHeader::setMLeaderstyle,
       entryOf(named.mleaderStyleDictionary(drawing), standardStr)},
      {&KxDbHeader::cmaterial, &KxDbHeader::setCmaterial, named.byLayerMaterial(drawing)},
      {&KxDbHeader::cepsnid, &KxDbHeader::setCepsnid,
       entryOf(named.plotStyleNameDictionary(drawing), plotStyleNormalNameStr)},
  };
  // Only variables that are null get a value, so a saved drawing keeps its choices.
  for (const auto& [get, set, first] : variables)
    if ((*header.*get)().isNull()) (*header.*set)(first);
  const KxDbObjectPointer<KxDbDictionary> visualStyles(drawing.visualStyleDictionaryId());
  const KxDbObjectPointer<KxDbViewportTableRecord> viewport(kxdbGetCurVportTableRecordId(&drawing),
                                                            KxDb::kForWrite);
  if (viewport->visualStyle().isNull() && visualStyles->numEntries() > 0)
    viewport->setVisualStyle(visualStyles->entries().first().id);
}

}  // namespace

const std::vector<DefaultTable>& defaultTables() {
  // The order counts: text styles stand before dimension styles, since addUsualRecord gives a new
  // dimension style the standard text style. An empty list means that the table has to exist but
  // needs no records.
  static const std::vector<DefaultTable> tables{
      {KxDbLayerTable::desc, {L"0", L"Defpoints"}},
      {KxDbBlockTable::desc, {kKxDbModelSpace, kKxDbPaperSpace}},
      {KxDbTextStyleTable::desc, {standardStr}},
      {KxDbViewportTable::desc, {viewportActiveNameStr}},
      {KxDbViewTable::desc, {}},
      {KxDbLinetypeTable::desc, {kKxDbByLayer, kKxDbByBlock, kKxDbContinuous}},
      {KxDbDimStyleTable::desc, {standardStr}},
      {KxDbRegAppTable::desc, {}},
  };
  return tables;
}

KxDbObjectId addUsualRecord(KxDbSymbolTable& table, const KxString& name) {
  const KxDbObjectPointer<KxDbSymbolTableRecord> record(
      static_cast<KxDbSymbolTableRecord*>(table.recordClass()->create()));
  // The name is set first because the table takes the record by it. The rest is filled in after
  // the table has accepted the record, and each cast gives null for records of other classes. The
  // table must belong to a drawing, which is asked for limits and text style.
  record->setName(name);
  if (table.add(record.get()) != Kstx::eOk) return {};
  if (auto* viewport = KxDbViewportTableRecord::cast(record.get())) showLimits(*table.database(), *viewport);
  if (auto* style = KxDbTextStyleTableRecord::cast(record.get())) style->setFileName(L"txt");
  if (auto* style = KxDbDimStyleTableRecord::cast(record.get()))
    style->setDimtxsty(KxDbSymbolUtilities::textStyleStandardId(table.database()));
  return record->objectId();
}

KxDbObjectPointer<KxDbSymbolTable> openTable(KxDbDatabase& drawing, const KxRxClass* tableClass) {
  return openPart<KxDbSymbolTable>(drawing, tableClass);
}

void addMissingTables(KxDbDatabase& drawing) {
  // Opening is enough, as it makes the table when there is none; the pointers aren't needed
  // further.
  for (const DefaultTable& table : defaultTables()) openTable(drawing, table.tableClass());
  openPart<KxDbDictionary>(drawing, KxDbDictionary::desc());
}

void addMissingContents(KxDbDatabase& drawing) {
  addMissingTables(drawing);
  for (const auto& [tableClass, records] : defaultTables()) {
    const auto table = openTable(drawing, tableClass());
    // A layer table that has "0" but not "Defpoints" gets just the second one.
    for (const wchar_t* name : records)
      if (!table->has(name)) addUsualRecord(*table, name);
  }
  addMissingDictionaries(drawing);
  addMissingLayout(drawing);
  // Comes last, as it picks from the records and dictionary entries made above.
  chooseCurrent(drawing);
}
