/*
 * Sorts a drawing's objects into those that can be purged and those to keep. collect() clears both
 * lists and walks the categories that wants() admits; named objects start in kept, and the rest go
 * straight to purgeable. The database then cuts the ids of the named ones down to those that
 * nothing needs, and moveUnused() moves these over unless they are protected defaults.
 * collectOthers() runs the same again after a purge, without what was skipped.
 */
#include "maintenance/purge/purge_engine.h"

#include <algorithm>
#include <set>

#include "access/host_access.h"
#include "kxbase/status.h"
#include "kxbase/wildcards.h"
#include "kxcore/general_services.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/dimension_style.h"
#include "kxdb/layer.h"
#include "kxdb/linetype.h"
#include "kxdb/named_objects.h"
#include "kxdb/registered_application.h"
#include "maintenance/purge/purge_defaults.h"
#include "strings/composed.h"

bool hasPatternCharacters(const KxString& names) {
  // An ordinary name can hold one of these too: A-1 has a hyphen and so goes to the wildcard
  // match.
  return names.view().find_first_of(L"#@.*?~[]-,`") != std::wstring_view::npos;
}

PurgeEngine::PurgeEngine(KxDbDatabase* purged, const KxString& keyword, const KxString& names)
    : database(purged), hasWildcards(hasPatternCharacters(names)), category(keyword), nameFilter(names) {}

bool PurgeEngine::wants(std::uint32_t index, std::uint32_t flags) const {
  // A category asked for by its keyword is collected whatever the flags, registered applications
  // included.
  if (isPurgeKeyword(category, index)) return true;
  const bool isApplication = index == kPurgeApplications;
  if (isPurgeAll(category) && flags == 0) return !isApplication;
  // Otherwise the flags decide. With 5, which is 1 + 4, the named categories and zero-length
  // geometry are collected, but not empty texts or registered applications.
  const std::uint32_t flag = index == kPurgeZeroLength   ? kPurgeZeroLengthGeometry
                             : index == kPurgeEmptyTexts ? kPurgeEmptyTextObjects
                             : isApplication             ? kPurgeRegisteredApplications
                                                         : kPurgeNamed;
  return flags & flag;
}

bool PurgeEngine::isWanted(const KxString& name) const {
  return hasWildcards ? kxutWcMatch(name, nameFilter) == RTNORM
                      : text::readSame(name.view(), nameFilter.view());
}

// Named objects count as in use until moveUnused() shows otherwise; the other categories need no
// such test.
void PurgeEngine::addItem(std::uint32_t index, const KxString& name, KxDbObjectId id) {
  (isNamedCategory(index) ? kept : purgeable).push_back({.category = index, .name = name, .id = id});
}

void PurgeEngine::collectCategory(std::uint32_t index, const KxDbNamedObjects& named) {
  const KxDbObjectId spaces[] = {database->modelSpaceId(), database->paperSpaceId()};
  switch (index) {
    case kPurgeZeroLength:
      // Both spaces are searched, whatever the first one yields. collect() doesn't reset the flag,
      // so once raised it outlasts later collecting.
      for (const KxDbObjectId space : spaces) hasZeroLength |= collectZeroLength(space) > 0;
      return;
    case kPurgeEmptyTexts:
      for (const KxDbObjectId space : spaces) hasEmptyText |= collectEmptyText(space) > 0;
      return;
    case kPurgeBlocks:
      return collectSymbolTable(index, database->symbolTableId(KxDbBlockTable::desc()), false);
    case kPurgeDimensionStyles:
      return collectSymbolTable(index, database->symbolTableId(KxDbDimStyleTable::desc()), false);
    case kPurgeLayers:
      return collectSymbolTable(index, database->symbolTableId(KxDbLayerTable::desc()), true);
    case kPurgeLinetypes:
      return collectSymbolTable(index, database->symbolTableId(KxDbLinetypeTable::desc()), false);
    case kPurgeApplications:
      return collectSymbolTable(index, database->symbolTableId(KxDbRegAppTable::desc()), false);
    case kPurgeShapes:
    case kPurgeTextStyles:
      return collectTextStyles(index == kPurgeShapes);
    case kPurgeMultilineStyles:
      return collectDictionary(index, named.mlineStyleDictionary(*database));
    case kPurgePlotStyles:
      return collectDictionary(index, named.plotStyleNameDictionary(*database));
    case kPurgeTableStyles:
      return collectDictionary(index, named.tableStyleDictionary(*database));
    case kPurgeMaterials:
      return collectDictionary(index, named.materialDictionary(*database));
    case kPurgeVisualStyles:
      return collectVisualStyles(named.visualStyleDictionary(*database));
    case kPurgeMultileaderStyles:
      return collectDictionary(index, named.mleaderStyleDictionary(*database));
    case kPurgeGroups:
      return collectDictionary(index, named.groupDictionary(*database));
  }
}

bool PurgeEngine::collect(std::uint32_t flags) {
  purgeable.clear();
  kept.clear();
  const KxEdGeneralServices* services = hostGeneralServices();
  // The lists are empty already, so a failure here leaves nothing from the last collecting.
  if (!database || !services) return false;
  for (std::uint32_t index = 0; index < kPurgeCategoryCount; ++index)
    if (wants(index, flags)) collectCategory(index, services->namedObjects());

  KxArray<KxDbObjectId> unused;
  for (const PurgeItem& item : kept) unused.append(item.id);
  if (unused.isEmpty()) return true;
  // This call leaves in the array only the ids that can go. If it fails, the named objects all
  // stay in kept.
  if (database->purge(unused) != Kstx::eOk) return false;
  moveUnused(unused);
  return true;
}

void PurgeEngine::moveUnused(const KxArray<KxDbObjectId>& unused) {
  const std::set<KxDbObjectId> ids(unused.begin(), unused.end());
  const PurgeDefaults defaults(*database);
  std::vector<PurgeItem> used;
  // Runs from the end, so [a, b, c] with b in use adds c and then a to purgeable. The used ones
  // come out backwards too and are turned round below.
  for (std::size_t i = kept.size(); i-- > 0;) {
    // Decided before the item is moved from, as both tests still read it.
    const bool goes = ids.contains(kept[i].id) && !defaults.protects(kept[i]);
    (goes ? purgeable : used).push_back(std::move(kept[i]));
  }
  std::reverse(used.begin(), used.end());
  kept = std::move(used);
}

bool PurgeEngine::collectOthers(const KxArray<KxDbObjectId>& skippedIds) {
  if (!collect(0)) return false;
  const std::set<KxDbObjectId> skipped(skippedIds.begin(), skippedIds.end());
  // Without this the next pass would take up again what the user has skipped or what couldn't be
  // erased.
  std::erase_if(purgeable, [&](const PurgeItem& item) { return skipped.contains(item.id); });
  return true;
}
