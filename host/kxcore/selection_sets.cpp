#include "kxcore/selection_sets.h"

#include <algorithm>
#include <string_view>

#include "host/host.h"
#include "host/kxgi/replay.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxdb/block.h"
#include "kxdb/entity_name.h"

namespace {

constexpr const wchar_t* kSet = L"selection set";

const std::vector<KxDbObjectId>* find(const KxGdsName& set) {
  const auto& sets = Host::current().selection.sets;
  const auto found = sets.find(set.words[0]);
  return found == sets.end() ? nullptr : &found->second;
}

std::vector<KxDbObjectId> wholeSpace(const KxDbDatabase& database) {
  const KxDbObjectPointer<KxDbBlockTableRecord> space(database.currentSpaceId());
  const KxArray<KxDbObjectId> ids = space->entityIds();
  return {ids.begin(), ids.end()};
}

// A filter names a kind of entities, in an item of type 0.
bool passes(KxDbObjectId id, const KxResBuf* filter) {
  for (; filter; filter = filter->next)
    if (filter->type != 0 || !text::equalNoCase(filter->text, id.objectClass()->dxfName())) return false;
  return true;
}

// What lies as a whole between two points of the screen.
std::vector<KxDbObjectId> window(const KxDbDatabase& database, const KxGePoint3d& corner,
                                 const KxGePoint3d& opposite) {
  const KxGsView& view = Host::current().documents.current()->view.surface.currentView();
  const KxGeMatrix3d toDevice = view.worldToDeviceMatrix();
  const KxGePoint3d a = toDevice * kxdbUcs2Wcs(corner), b = toDevice * kxdbUcs2Wcs(opposite);
  const auto isInside = [&](const KxGePoint3d& point) {
    const KxGePoint3d at = toDevice * point;
    return (at.x - a.x) * (at.x - b.x) <= 0 && (at.y - a.y) * (at.y - b.y) <= 0;
  };
  std::vector<KxDbObjectId> inside;
  for (const KxDbObjectId id : shownEntities(database)) {
    Picture picture(view);
    picture.draw(*KxDbObjectPointer<KxDbEntity>(id));
    const bool isWhole = std::all_of(
        picture.elements().begin(), picture.elements().end(), [&](const Picture::Element& element) {
          return std::all_of(element.points.begin(), element.points.end(), isInside);
        });
    if (isWhole && !picture.elements().empty()) inside.push_back(id);
  }
  return inside;
}

int handOut(const std::vector<KxDbObjectId>& chosen, KxGdsName& set) {
  if (chosen.empty()) return RTERROR;
  auto& sets = Host::current().selection.sets;
  const long long name = sets.empty() ? 1 : sets.rbegin()->first + 1;
  sets[name] = chosen;
  set = {{name, 0}};
  Machine::current().ledger.take(kSet);
  return RTNORM;
}

int handOut(const std::vector<KxDbObjectId>& chosen, KxResBuf** buffer) {
  if (!buffer) return RTERROR;
  *buffer = nullptr;
  KxGdsName set;
  if (handOut(chosen, set) != RTNORM) return RTERROR;
  *buffer = kxutNewRb(RTPICKS);
  (*buffer)->name = set;
  return RTNORM;
}

}  // namespace

int kxedSSGet(const wchar_t* mode, const KxGePoint3d* corner, const KxGePoint3d* opposite,
              const KxResBuf* filter, KxGdsName& set) {
  const std::wstring_view wanted = mode ? mode : L"";
  const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  if (!drawing) return RTERROR;
  std::vector<KxDbObjectId> chosen;
  if (wanted.empty() || wanted.starts_with(L':'))
    chosen = Host::current().selection.ask();
  else if (wanted == L"X:C" || wanted == L"ALL:C:P")
    chosen = wholeSpace(*drawing);
  else if (wanted == L"_W" && corner && opposite)
    chosen = window(*drawing, *corner, *opposite);
  std::erase_if(chosen, [&](KxDbObjectId id) { return !passes(id, filter); });
  return handOut(chosen, set);
}

int kxedSSLength(const KxGdsName& set, int& length) {
  const auto* objects = find(set);
  if (objects) length = static_cast<int>(objects->size());
  return objects ? RTNORM : RTERROR;
}

int kxedSSName(const KxGdsName& set, int index, KxGdsName& object) {
  const auto* objects = find(set);
  if (!objects || index < 0 || static_cast<std::size_t>(index) >= objects->size()) return RTERROR;
  return kxdbGetGdsName(object, (*objects)[static_cast<std::size_t>(index)]) == Kstx::eOk ? RTNORM : RTERROR;
}

int kxedSSMemb(const KxGdsName& object, const KxGdsName& set) {
  const auto* objects = find(set);
  KxDbObjectId id;
  const bool isMember = objects && kxdbGetObjectId(id, object) == Kstx::eOk &&
                        std::find(objects->begin(), objects->end(), id) != objects->end();
  return isMember ? RTNORM : RTERROR;
}

int kxedSSFree(const KxGdsName& set) {
  if (!Host::current().selection.sets.erase(set.words[0])) return RTERROR;
  Machine::current().ledger.give(kSet);
  return RTNORM;
}

int kxedSSGetFirst(KxResBuf** gripped, KxResBuf** pickFirst) {
  const Selection& selection = Host::current().selection;
  const int grips = handOut(selection.gripped, gripped), picks = handOut(selection.pickFirst, pickFirst);
  return grips == RTNORM || picks == RTNORM ? RTNORM : RTERROR;
}

int kxedSSSetFirst(const KxGdsName* pickFirst, const KxGdsName* gripped) {
  const auto objects = [](const KxGdsName* set) {
    const auto* chosen = set ? find(*set) : nullptr;
    return chosen ? *chosen : std::vector<KxDbObjectId>();
  };
  Selection& selection = Host::current().selection;
  selection.pickFirst = objects(pickFirst);
  selection.gripped = objects(gripped);
  return RTNORM;
}
