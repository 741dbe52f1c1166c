#include "host/kxdb/file/drawing_remains.h"

#include <algorithm>
#include <set>

#include "host/kxdb/file/damaged_drawing.h"
#include "host/kxdb/file/object_remains.h"
#include "host/kxdb/file/ownership.h"
#include "host/kxdb/header.h"
#include "kxdb/attribute.h"
#include "kxdb/block.h"
#include "kxdb/dictionary.h"
#include "kxdb/dimension.h"
#include "kxdb/entity.h"
#include "kxdb/symbol_table.h"

namespace {

// What holds others together is worth having also when only a part of it can be read.
bool holdsOthers(const KxRxClass* record) {
  for (const KxRxClass* kind :
       {KxDbHeader::desc(), KxDbSymbolTable::desc(), KxDbSymbolTableRecord::desc(), KxDbDictionary::desc()})
    if (record && record->isDerivedFrom(kind)) return true;
  return false;
}

// The numbers of objects rise in a file, except where parts of it have changed places or are there twice.
struct Found : ObjectRemains {
  using ObjectRemains::ObjectRemains;

  KxDbHandle before = 0, after = StoredDrawing::kHandles;  // the numbers beside it

  bool isInRow() const { return before < handle && handle < after; }
  // Where the text goes back to what stood earlier.
  bool isAtSeam() const { return before >= after; }
  // By which the right one of several with the same number comes first.
  std::pair<State, bool> doubts() const { return {state, !isInRow()}; }
  bool isCopyOf(const StoredDrawing::Object& other) const {
    const bool isMisnumbered = !isInRow() && !isAtSeam();
    return object.className == other.className &&
           (state == State::Part || !isMisnumbered || object.members == other.members);
  }
};

std::vector<Found> findAll(std::string_view text) {
  std::vector<Found> all;
  for (const std::string_view part : remainingParts(text)) {
    all.emplace_back(part);
    if (all.size() < 2) continue;
    Found &last = all[all.size() - 2], &next = all.back();
    next.before = last.handle;
    last.after = next.handle;
  }
  std::stable_sort(all.begin(), all.end(),
                   [](const Found& a, const Found& b) { return a.doubts() < b.doubts(); });
  return all;
}

class Gathering {
 public:
  explicit Gathering(DrawingRemains& remains) : remains_(remains), objects_(remains.drawing.objects) {}

  void run(std::string_view text) {
    std::vector<Found> all = findAll(text);
    for (const Found& found : all) noteNamed(found.object);
    for (Found& found : all) add(std::move(found));
    std::erase_if(unnumbered_, [this](Found& found) { return fillGap(found); });
    addLostBlocks();
    for (auto& [handle, object] : objects_) dropLostReferences(object);
    // Only now, since others may refer to what had these numbers, and is lost.
    for (Found& found : unnumbered_) {
      dropLostReferences(found.object);
      put(nextHandle(), std::move(found.object));
    }
    if (objects_.empty()) return;
    if (remains_.drawing.header == 0)
      put(nextHandle(), {KxDbHeader::desc()->name(), ObjectRecord(KxDbHeader())});
    remains_.drawing.nextHandle = nextHandle();
    remains_.missing = missing_.size();
  }

 private:
  KxDbHandle nextHandle() const { return objects_.empty() ? 1 : objects_.rbegin()->first + 1; }

  void noteNamed(const StoredDrawing::Object& object) {
    for (const StoredValue& value : object.members.values)
      if (const auto* reference = std::get_if<StoredId>(&value); reference && !reference->id.isNull())
        named_.insert(reference->id.number());
  }

  // There is one header.
  void put(KxDbHandle handle, StoredDrawing::Object object) {
    if (object.className == KxDbHeader::desc()->name()) {
      if (remains_.drawing.header != 0) return;
      remains_.drawing.header = handle;
    }
    objects_[handle] = std::move(object);
  }

  void add(Found found) {
    const auto present = objects_.find(found.handle);
    const bool isTaken = present != objects_.end();
    if (isTaken && found.isCopyOf(present->second)) return;
    const KxRxClass* record = objectClassNamed(found.object.className);
    const bool isPart = found.state == ObjectRemains::State::Part;
    // Of a part that is there twice, or with a number that was cut itself.
    if (isPart && found.isAtSeam() && (isTaken || !named_.contains(found.handle))) return;
    if (found.state != ObjectRemains::State::Sound) remains_.lost.push_back(shownName(record, found.handle));
    if (isPart) lost_.insert(found.handle);
    const bool isNumbered = !isTaken && found.handle > 0 && found.handle < StoredDrawing::kHandles - 1;
    if (isPart && !(isNumbered && holdsOthers(record))) return;
    if (isNumbered)
      put(found.handle, std::move(found.object));
    else
      unnumbered_.push_back(std::move(found));
  }

  // Where only one number fits between those beside it.
  bool fillGap(Found& found) {
    const KxDbHandle between = found.before + 1;
    if (found.after != between + 1 || objects_.contains(between)) return false;
    put(between, std::move(found.object));
    return true;
  }

  // What stood in a block whose record is lost stays together: it was never seen by itself.
  void addLostBlocks() {
    std::set<KxDbHandle> owned, ofDimensions;
    for (const auto& [handle, object] : objects_)
      eachOwned(object.members.values, [&](const StoredId& reference, const OwningPlace& place) {
        owned.insert(reference.id.number());
        if (place.part == KxDbDimension::desc()) ofDimensions.insert(reference.id.number());
      });
    for (const auto& [handle, object] : objects_) {
      const ObjectKind kind = ObjectKind::of(object);
      const bool standsInBlock =
          kind.is(KxDbEntity::desc()) && !kind.is(KxDbAttribute::desc()) && !kind.isVertex();
      const KxDbHandle owner = standsInBlock && !owned.contains(handle) ? ownerOf(object) : 0;
      if (owner == 0 || owner >= StoredDrawing::kHandles - 1 || objects_.contains(owner)) continue;
      KxDbBlockTableRecord block;
      if (ofDimensions.contains(owner)) block.setName(kKxDbDimensionBlock);
      put(owner, {KxDbBlockTableRecord::desc()->name(), ObjectRecord(block)});
    }
  }

  // The first of all references.
  static KxDbHandle ownerOf(const StoredDrawing::Object& object) {
    for (const StoredValue& value : object.members.values)
      if (const auto* reference = std::get_if<StoredId>(&value)) return reference->id.number();
    return 0;
  }

  void dropLostReferences(StoredDrawing::Object& object) {
    object.members.translate([&](const StoredId& reference) {
      const KxDbHandle handle = reference.id.number();
      if (objects_.contains(handle)) return reference.id;
      if (reference.isOwned() && handle != 0 && !lost_.contains(handle)) missing_.insert(handle);
      return KxDbObjectId();
    });
  }

  DrawingRemains& remains_;
  std::map<KxDbHandle, StoredDrawing::Object>& objects_;
  std::vector<Found> unnumbered_;
  std::set<KxDbHandle> named_;  // by any object
  std::set<KxDbHandle> lost_, missing_;
};

}  // namespace

DrawingRemains::DrawingRemains(std::string_view text) {
  drawing.macros = remainingMacros(text);
  Gathering(*this).run(text);
}
