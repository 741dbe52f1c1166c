#include "host/kxdb/named_objects.h"

#include "host/kxdb/drawings.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/dictionary.h"
#include "kxdb/dimension_style.h"
#include "kxdb/layer.h"
#include "kxdb/linetype.h"
#include "kxdb/text_style.h"
#include "strings/composed.h"

KxDbNamedObjects::~KxDbNamedObjects() = default;

KxDbObjectId recordNamed(const KxDbDatabase& database, const KxRxClass* table, const KxString& name) {
  return recordOf(database.symbolTableId(table), name);
}

KxDbObjectId recordOf(KxDbObjectId table, const KxString& name) {
  KxDbObjectId id;
  if (const auto* open = liveObject<KxDbSymbolTable>(table)) open->getIdAt(name, id);
  return id;
}

KxDbObjectId entryOf(KxDbObjectId dictionary, const wchar_t* name) {
  KxDbObjectId id;
  if (const auto* open = liveObject<KxDbDictionary>(dictionary)) open->getAt(name, id);
  return id;
}

KxDbObjectId namedDictionary(const KxDbDatabase& database, const wchar_t* name) {
  return entryOf(database.namedObjectsDictionaryId(), name);
}

KxString nameInDrawing(KxDbObjectId id) {
  const auto* object = liveObject<KxDbObject>(id);
  if (!object) return {};
  if (const auto* record = liveObject<KxDbSymbolTableRecord>(id)) return record->getName();
  KxString name;
  if (const auto* dictionary = liveObject<KxDbDictionary>(object->ownerId())) dictionary->nameAt(id, name);
  return name;
}

KxDbObjectId namedIn(const KxDbObject& owner, const KxString& name) {
  const KxDbObjectId id = readIn(owner.objectId(), name);
  const bool isSpeltSo =
      text::isPlain(name.view()) || text::equalNoCase(nameInDrawing(id).view(), name.view());
  return isSpeltSo ? id : KxDbObjectId();
}

KxDbObjectId readIn(KxDbObjectId owner, const KxString& name) {
  const KxDbObjectId record = recordOf(owner, name);
  return record.isNull() ? entryOf(owner, name) : record;
}

KxDbObjectId namedBeside(KxDbObjectId id, const KxString& name) {
  const auto* object = liveObject<KxDbObject>(id);
  return object ? readIn(object->ownerId(), name) : KxDbObjectId();
}

KxDbObjectId DrawingNames::mlineStyleDictionary(const KxDbDatabase& database) const {
  return namedDictionary(database, kMlineStyles);
}
KxDbObjectId DrawingNames::plotStyleNameDictionary(const KxDbDatabase& database) const {
  return namedDictionary(database, kPlotStyleNames);
}
KxDbObjectId DrawingNames::tableStyleDictionary(const KxDbDatabase& database) const {
  return namedDictionary(database, kTableStyles);
}
KxDbObjectId DrawingNames::materialDictionary(const KxDbDatabase& database) const {
  return namedDictionary(database, kMaterials);
}
KxDbObjectId DrawingNames::visualStyleDictionary(const KxDbDatabase& database) const {
  return namedDictionary(database, kVisualStyles);
}
KxDbObjectId DrawingNames::mleaderStyleDictionary(const KxDbDatabase& database) const {
  return namedDictionary(database, kMLeaderStyles);
}
KxDbObjectId DrawingNames::groupDictionary(const KxDbDatabase& database) const {
  return namedDictionary(database, kGroups);
}
KxDbObjectId DrawingNames::defaultDimensionStyle(const KxDbDatabase& database) const {
  return recordNamed(database, KxDbDimStyleTable::desc(), standardStr);
}
KxDbObjectId DrawingNames::byLayerMaterial(const KxDbDatabase& database) const {
  return entryOf(materialDictionary(database), kKxDbByLayer);
}
KxDbObjectId DrawingNames::byBlockMaterial(const KxDbDatabase& database) const {
  return entryOf(materialDictionary(database), kKxDbByBlock);
}

KxDbObjectId KxDbSymbolUtilities::textStyleStandardId(const KxDbDatabase* database) {
  return database ? recordNamed(*database, KxDbTextStyleTable::desc(), standardStr) : KxDbObjectId();
}
KxDbObjectId KxDbSymbolUtilities::MLineStyleStandardId(const KxDbDatabase* database) {
  return database ? entryOf(namedDictionary(*database, kMlineStyles), standardStr) : KxDbObjectId();
}
KxDbObjectId KxDbDatabase_getLayerDefpointsId(const KxDbDatabase* database) {
  return database ? recordNamed(*database, KxDbLayerTable::desc(), L"Defpoints") : KxDbObjectId();
}

KxDbObjectId KxDbDatabase::modelSpaceId() const {
  return recordNamed(*this, KxDbBlockTable::desc(), kKxDbModelSpace);
}
KxDbObjectId KxDbDatabase::paperSpaceId() const {
  return recordNamed(*this, KxDbBlockTable::desc(), kKxDbPaperSpace);
}
KxDbObjectId KxDbDatabase::layerZero() const { return recordNamed(*this, KxDbLayerTable::desc(), L"0"); }
KxDbObjectId KxDbDatabase::byLayerLinetype() const {
  return recordNamed(*this, KxDbLinetypeTable::desc(), kKxDbByLayer);
}
KxDbObjectId KxDbDatabase::byBlockLinetype() const {
  return recordNamed(*this, KxDbLinetypeTable::desc(), kKxDbByBlock);
}
KxDbObjectId KxDbDatabase::continuousLinetype() const {
  return recordNamed(*this, KxDbLinetypeTable::desc(), kKxDbContinuous);
}
KxDbObjectId KxDbDatabase::globalMaterial() const {
  return entryOf(namedDictionary(*this, kMaterials), L"Global");
}
KxDbObjectId KxDbDatabase::visualStyleDictionaryId() const { return namedDictionary(*this, kVisualStyles); }
