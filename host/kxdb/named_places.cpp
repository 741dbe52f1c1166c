#include "host/kxdb/named_places.h"

#include "host/kxdb/drawings.h"
#include "host/kxdb/free_name.h"
#include "host/kxdb/kept_parts.h"
#include "host/kxdb/named_objects.h"
#include "host/kxdb/references/external_files.h"
#include "host/kxdb/references/link_connection.h"
#include "kxdb/block.h"
#include "kxdb/clone.h"
#include "kxdb/data_link.h"
#include "kxdb/dictionary.h"
#include "kxdb/link_file.h"

namespace {

bool areSame(const KxDbDataLink& one, const KxDbDataLink& other) {
  const KxString own = wholeConnection(one), others = wholeConnection(other);
  const std::size_t end = lengthOfFile(own.view()), otherEnd = lengthOfFile(others.view());
  return isSameFile(own.view().substr(0, end), others.view().substr(0, otherEnd)) &&
         text::equalNoCase(own.view().substr(end), others.view().substr(otherEnd));
}

bool areSame(const KxDbObject& source, KxDbObjectId holder) {
  if (const auto* link = dynamic_cast<const KxDbDataLink*>(&source)) {
    const auto* other = liveObject<KxDbDataLink>(holder);
    return other && areSame(*link, *other);
  }
  const auto* block = dynamic_cast<const KxDbBlockTableRecord*>(&source);
  const auto* other = liveObject<KxDbBlockTableRecord>(holder);
  return !block || !other || isSameFile(fileShownBy(*block), fileShownBy(*other));
}

bool areAlike(const KxDbObject& source, KxDbObjectId holder) {
  const auto* block = dynamic_cast<const KxDbBlockTableRecord*>(&source);
  const auto* other = liveObject<KxDbBlockTableRecord>(holder);
  return !block || !other || showTheSame(*block, *other);
}

// Only these get new names, which others of the same run may have in their own drawing.
bool canBeRenamed(const KxDbObject& source) {
  return source.isKindOf(KxDbDataLink::desc()) || source.isKindOf(KxDbBlockTableRecord::desc());
}

KxDbObjectId sameLink(const KxDbObject& owner, const KxDbObject& source, const KxDbIdMapping& run) {
  const auto* link = dynamic_cast<const KxDbDataLink*>(&source);
  const auto* links = dynamic_cast<const KxDbDictionary*>(&owner);
  if (!link || !links) return {};
  for (const KxDbDictionaryEntry& entry : links->entries()) {
    const auto* other = liveObject<KxDbDataLink>(entry.id);
    if (other && areSame(*link, *other) && !run.isCopy(entry.id)) return entry.id;
  }
  return {};
}

}  // namespace

NamedPlace placeAmong(const KxDbObject& owner, const KxDbObject& source, const KxString& name,
                      const KxDbIdMapping& run, bool areBlocksAlike) {
  const auto standsFor = [&](KxDbObjectId holder) {
    return areSame(source, holder) && !(canBeRenamed(source) && run.isCopy(holder)) &&
           (!areBlocksAlike || areAlike(source, holder));
  };
  NamedPlace place{name, namedIn(owner, name)};
  if (place.holder.isNull()) {
    // Two that read the same in the source's own drawing stay two.
    const KxDbObjectId alike = readIn(owner.objectId(), name);
    if (!run.isCopy(alike)) place.holder = alike;
  }
  if (!place.holder.isNull() && standsFor(place.holder)) return place;
  if (const KxDbObjectId same = sameLink(owner, source, run); !same.isNull()) return {name, same};
  if (place.holder.isNull()) return place;
  const auto isTaken = [&](const KxString& wanted) {
    place.holder = namedIn(owner, wanted);
    return !place.holder.isNull() && !standsFor(place.holder);
  };
  place.name = freeName(name, isTaken);
  return place;
}

void rename(KxDbObject& object, const KxString& name) {
  if (auto* record = dynamic_cast<KxDbSymbolTableRecord*>(&object)) record->setName(name);
  auto* link = dynamic_cast<KxDbDataLink*>(&object);
  if (!link) return;
  // The tip has the name in a line of its own.
  const std::wstring before = L"\n" + std::wstring(link->name().view()) + L"\n";
  std::wstring tip(link->getToolTip().view());
  if (const std::size_t at = tip.find(before); at != tip.npos)
    tip.replace(at, before.size(), L"\n" + std::wstring(name.view()) + L"\n");
  link->setToolTip(tip);
  link->setName(name);
}
