/*
 * Decides which items of a drawing must stay even if unused. The constructor gathers the ids of
 * the standard layers, linetypes, styles, materials and spaces once, and protects then looks an
 * item up among them. Blocks and groups can't be listed ahead in this way, so they are opened and
 * judged by their contents at each call. The ids belong to the drawing given to the constructor,
 * so items of another one must not be tested.
 */
#include "maintenance/purge/purge_defaults.h"

#include "access/host_access.h"
#include "kxcore/general_services.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/dictionary.h"
#include "kxdb/group.h"
#include "kxdb/named_objects.h"
#include "kxdb/plot_style.h"
#include "kxdb/visual_style.h"

namespace {

// The id stays null when the dictionary can't be opened. A null id in the set does no more than
// match an item whose own id is null.
KxDbObjectId entryOf(KxDbObjectId dictionary, const wchar_t* name) {
  KxDbObjectId id;
  if (const KxDbObjectPointer<KxDbDictionary> open(dictionary); open) open->getAt(name, id);
  return id;
}

// A block that can't be opened counts as neither, so it isn't protected on this ground.
bool isLayoutOrReference(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbBlockTableRecord> block(id);
  return block && (!block->getLayoutId().isNull() || block->isFromExternalReference());
}

bool hasMembers(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbGroup> group(id);
  return group && group->numEntities() > 0;
}

}  // namespace

PurgeDefaults::PurgeDefaults(const KxDbDatabase& database)
    : ids_{database.layerZero(),
           KxDbDatabase_getLayerDefpointsId(&database),
           database.byLayerLinetype(),
           database.byBlockLinetype(),
           database.continuousLinetype(),
           KxDbSymbolUtilities::textStyleStandardId(&database),
           KxDbSymbolUtilities::MLineStyleStandardId(&database),
           database.globalMaterial(),
           database.modelSpaceId(),
           database.paperSpaceId()} {
  // Without the host's services the ids above and the visual styles below still protect; just
  // these named defaults are missing.
  if (const KxEdGeneralServices* services = hostGeneralServices()) {
    const KxDbNamedObjects& named = services->namedObjects();
    ids_.insert({named.defaultDimensionStyle(database), named.byLayerMaterial(database),
                 named.byBlockMaterial(database), entryOf(named.tableStyleDictionary(database), standardStr),
                 entryOf(named.mleaderStyleDictionary(database), standardStr),
                 entryOf(named.plotStyleNameDictionary(database), plotStyleNormalNameStr)});
  }
  // The same range of reserved numbers is used where the names of visual styles are collected, so
  // change both together. Numbers without a string are passed over.
  constexpr int kFirstReserved = 3, kLastReserved = 24;
  for (int i = kFirstReserved; i <= kLastReserved; ++i)
    if (const KxString name = kxdbGetReservedString(i, false); !name.isEmpty())
      ids_.insert(kxgiVisualStyleId(&database, name));
}

bool PurgeDefaults::protects(const PurgeItem& item) const {
  if (ids_.contains(item.id)) return true;
  if (item.category == kPurgeBlocks) return isLayoutOrReference(item.id);
  // A group with two entities is protected, an empty one isn't, and other categories depend on the
  // id alone.
  return item.category == kPurgeGroups && hasMembers(item.id);
}
