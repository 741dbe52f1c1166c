#include "host/kxdb/default_contents.h"

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/header.h"
#include "host/kxdb/layouts.h"
#include "kxdb/block.h"
#include "kxdb/dictionary.h"
#include "kxdb/layer.h"
#include "kxdb/text_style.h"
#include "kxdb/view_records.h"
#include "kxdb/visual_style.h"

namespace {

const struct {
  const wchar_t* name;
  int type;
} kVisualStyles[] = {
    {L"2dWireframe", 4}, {L"Wireframe", 5}, {L"Hidden", 6}, {L"Flat", 0}, {L"Flat with edges", 1}};

template <typename Class>
KxDbObjectPointer<Class> openPart(KxDbDatabase& drawing, const KxRxClass* partClass) {
  const KxDbObjectId present = headerOf(drawing).part(partClass);
  if (!present.isNull()) return KxDbObjectPointer<Class>(present, KxDb::kForWrite);
  const KxDbObjectPointer<KxDbHeader> header(drawing.state().header, KxDb::kForWrite);
  KxDbObjectPointer<Class> part(static_cast<Class*>(partClass->create()));
  makeResident(&drawing, part.get(), header->objectId());
  header->addPart(part->objectId());
  return part;
}

// A new drawing is first seen as a whole.
void showLimits(const KxDbDatabase& drawing, KxDbViewportTableRecord& viewport) {
  const KxGeVector3d size = drawing.limmax() - drawing.limmin();
  viewport.setTarget(drawing.limmin() + size * 0.5);
  viewport.setWidth(size.x);
  viewport.setHeight(size.y);
}

void addRecord(KxDbSymbolTable& table, const wchar_t* name) {
  const KxDbObjectPointer<KxDbSymbolTableRecord> record(
      static_cast<KxDbSymbolTableRecord*>(table.recordClass()->create()));
  record->setName(name);
  table.add(record.get());
  if (auto* viewport = KxDbViewportTableRecord::cast(record.get())) showLimits(*table.database(), *viewport);
  if (auto* style = KxDbTextStyleTableRecord::cast(record.get())) style->setFileName(L"txt");
}

void addVisualStyles(KxDbDatabase& drawing) {
  const auto named = openPart<KxDbDictionary>(drawing, KxDbDictionary::desc());
  KxDbObjectPointer<KxDbDictionary> styles(drawing.visualStyleDictionaryId(), KxDb::kForWrite);
  if (!styles) {
    styles = KxDbObjectPointer<KxDbDictionary>(new KxDbDictionary);
    named->setAt(kKxDbVisualStyles, styles.get());
  }
  for (const auto& [name, type] : kVisualStyles) {
    if (styles->has(name)) continue;
    const KxDbObjectPointer<KxDbVisualStyle> style(new KxDbVisualStyle);
    style->setType(type);
    styles->setAt(name, style.get());
  }
}

// What the drawing works with, where nothing is chosen.
void chooseCurrent(KxDbDatabase& drawing) {
  const KxDbObjectPointer<KxDbHeader> header(drawing.state().header, KxDb::kForWrite);
  if (header->clayer().isNull()) header->setClayer(drawing.layerZero());
  const KxDbObjectPointer<KxDbTextStyleTable> textStyles(drawing.symbolTableId(KxDbTextStyleTable::desc()));
  if (header->textstyle().isNull()) header->setTextstyle(textStyles->recordIds().first());
  const KxDbObjectPointer<KxDbDictionary> visualStyles(drawing.visualStyleDictionaryId());
  const KxDbObjectPointer<KxDbViewportTableRecord> viewport(kxdbGetCurVportTableRecordId(&drawing),
                                                            KxDb::kForWrite);
  if (viewport->visualStyle().isNull() && visualStyles->numEntries() > 0)
    viewport->setVisualStyle(visualStyles->entries().first().id);
}

}  // namespace

const std::vector<DefaultTable>& defaultTables() {
  static const std::vector<DefaultTable> tables{
      {KxDbLayerTable::desc, {L"0"}},
      {KxDbBlockTable::desc, {kKxDbModelSpace, kKxDbPaperSpace}},
      {KxDbTextStyleTable::desc, {L"Standard"}},
      {KxDbViewportTable::desc, {viewportActiveNameStr}},
      {KxDbViewTable::desc, {}},
  };
  return tables;
}

void addMissingTables(KxDbDatabase& drawing) {
  for (const DefaultTable& table : defaultTables()) openPart<KxDbSymbolTable>(drawing, table.tableClass());
  openPart<KxDbDictionary>(drawing, KxDbDictionary::desc());
}

void addMissingContents(KxDbDatabase& drawing) {
  addMissingTables(drawing);
  for (const auto& [tableClass, records] : defaultTables()) {
    const auto table = openPart<KxDbSymbolTable>(drawing, tableClass());
    for (const wchar_t* name : records)
      if (!table->has(name)) addRecord(*table, name);
  }
  addVisualStyles(drawing);
  addMissingLayout(drawing);
  chooseCurrent(drawing);
}
