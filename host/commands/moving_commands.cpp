/*
 * Moves, copies, turns, scales and mirrors chosen objects, or makes a block of them. The simple
 * commands ask for points in the user's coordinates, build one matrix in world coordinates and
 * hand it to place. That checks the numbers first, then copies the objects or drops half-locked
 * viewports, gives turned viewports an outline and transforms last. BLOCK goes its own way: it
 * copies the objects into a new record, turns the copies, erases the originals and draws a
 * reference. Objects on locked layers are refused on opening, except while a LockedLayersOpen
 * lives.
 */
#include "host/commands/moving_commands.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "host/commands/choose_for_more.h"
#include "host/commands/new_reference.h"
#include "host/commands/own_commands.h"
#include "host/commands/point_input.h"
#include "host/commands/typed_names.h"
#include "host/host.h"
#include "host/kxcore/complain.h"
#include "host/kxcore/prompts.h"
#include "host/kxcore/reference_edit_task.h"
#include "host/kxcore/stoppable_work.h"
#include "host/kxcore/without_viewports.h"
#include "host/kxcore/working_drawing.h"
#include "host/kxdb/copied_relations.h"
#include "host/kxdb/deep_clone.h"
#include "host/kxdb/drawing_order.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/entities/facing.h"
#include "host/kxdb/fields/successors.h"
#include "host/kxdb/file/object_record.h"
#include "host/kxdb/viewports_at.h"
#include "host/kxgi/replay.h"
#include "kxcore/print.h"
#include "kxdb/attribute.h"
#include "kxdb/block_reference.h"
#include "kxdb/clone.h"
#include "kxdb/hatch.h"
#include "kxdb/polyline.h"
#include "kxdb/symbol_names.h"
#include "kxdb/viewport.h"

namespace {

// One that goes without the curves that it fills follows them no longer.
void freeFromOutlines(KxDbEntity* entity, const KxArray<KxDbObjectId>& moved) {
  // One missing outline is enough to make the hatch leave them: with outlines A and B of which
  // only A moves, B stays behind and the filling could no longer match both.
  auto* hatch = KxDbHatch::cast(entity);
  if (!hatch) return;
  for (const KxDbObjectId& outline : hatch->followedOutlines())
    if (!moved.contains(outline)) hatch->leaveOutlines();
}

// Whether all that a change makes of the object's numbers are numbers.
bool staysFinite(const KxDbEntity& entity, const KxGeMatrix3d& change) {
  // It starts at 1 so that the change's own factors are tested even on an object whose numbers are
  // all tiny.
  double largest = 1;
  const auto see = [&](double number) { largest = std::max(largest, std::abs(number)); };
  for (const StoredValue& value : ObjectRecord(entity).values) {
    if (const auto* number = std::get_if<double>(&value)) see(*number);
    if (const auto* point = std::get_if<KxGePoint3d>(&value)) see(point->x), see(point->y), see(point->z);
  }
  // A double ends near 1.8e308. An object that reaches 1e6 and is scaled by 1e300 about the origin
  // gives coordinates of 1e306, a sum of 3e306 and, with the room, 3e308, which is infinite, so it
  // is refused.
  constexpr double kRoom = 100;  // for what is worked out with the results
  const KxGePoint3d corner = change * KxGePoint3d{largest, largest, largest},
                    opposite = change * KxGePoint3d{-largest, largest, -largest};
  return std::isfinite((std::abs(corner.x) + std::abs(corner.y) + std::abs(corner.z)) * kRoom) &&
         std::isfinite((std::abs(opposite.x) + std::abs(opposite.y) + std::abs(opposite.z)) * kRoom);
}

}  // namespace

bool stayFinite(const KxArray<KxDbObjectId>& ids, const KxGeMatrix3d& change) {
  // Ids that give no live entity count as fine. The first object that fails ends the search, so
  // the user gets one message for the whole choice.
  const bool all = std::all_of(ids.begin(), ids.end(), [&](const KxDbObjectId& id) {
    letUserStop();
    const auto* entity = liveObject<KxDbEntity>(id);
    return !entity || staysFinite(*entity, change);
  });
  if (!all) kxutComplain(L"The numbers of the result would be too large.\n");
  return all;
}

namespace {

void transform(const KxArray<KxDbObjectId>& ids, const KxGeMatrix3d& change) {
  withEach(ids, [&](const KxDbObjectId& id) {
    const KxDbObjectPointer<KxDbEntity> entity(id, KxDb::kForWrite);
    freeFromOutlines(entity.get(), ids);
    complainOfChange(entity ? entity->transformBy(change) : entity.status());
  });
  if (!(change == KxGeMatrix3d::kIdentity)) workingDrawing()->state().journal.holdStep();
}

// The copies keep the order of ids. The mapping is filled for the caller, who may need it to trace
// the originals, as block does. A failed clone gives an empty array, and then no relations are
// kept.
KxArray<KxDbObjectId> copy(const KxArray<KxDbObjectId>& ids, KxDbObjectId owner, KxDbIdMapping& mapping) {
  KxArray<KxDbObjectId> copies;
  if (deepCloneObjects(ids, owner, mapping, letUserStop) != Kstx::eOk) return copies;
  for (const KxDbObjectId& id : ids) copies.append(mapping.compute(id).value);
  keepRelations(mapping, owner);
  return copies;
}

// The frame of a viewport stays upright. One that is turned by less than a quarter keeps its shape along an
// outline.
void outlineTurned(KxArray<KxDbObjectId>& ids, const KxGeMatrix3d& change) {
  constexpr double kUpright = 1e-9;
  // The images of the axes show the turn. At 30 degrees right is (0.87, 0.5) and the work goes on;
  // at 90 degrees it is (0, 1), so the frame still has upright sides and needs no outline.
  // Mirroring makes z of the cross product negative and is left out too.
  const KxGeVector3d right = change * KxGeVector3d::kXAxis, up = change * KxGeVector3d::kYAxis;
  const double least = kUpright * right.length();
  if (std::abs(right.x) <= least || std::abs(right.y) <= least || right.crossProduct(up).z < 0) return;
  // The loop runs over a copy of the list, since it appends to ids.
  for (const KxDbObjectId& id : KxArray<KxDbObjectId>(ids)) {
    const KxDbObjectPointer<KxDbViewport> viewport(id, KxDb::kForWrite);
    if (!viewport || viewport->isNonRectClipOn()) continue;
    const KxDbObjectPointer<KxDbBlockTableRecord> paper(viewport->ownerId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbPolyline> outline(new KxDbPolyline);
    const KxGePoint3d centre = viewport->centerPoint();
    const double x = viewport->width() / 2, y = viewport->height() / 2;
    outline->setPropertiesFrom(viewport.get());
    // The frame as it is before the change: a centre of (5, 5), width 4 and height 2 give corners
    // from (3, 4) to (7, 6). The outline joins ids below and is transformed together with its
    // viewport, so this has to happen before transform.
    outline->setVertices({{{centre.x - x, centre.y - y}},
                          {{centre.x + x, centre.y - y}},
                          {{centre.x + x, centre.y + y}},
                          {{centre.x - x, centre.y + y}}});
    outline->setClosed(true);
    if (!paper || paper->appendKxDbEntity(outline.get()) != Kstx::eOk) continue;
    viewport->setNonRectClipEntityId(outline->objectId());
    viewport->setNonRectClipOn(true);
    ids.append(outline->objectId());
  }
}

void place(KxArray<KxDbObjectId> ids, const KxGeMatrix3d& change, bool areCopied = false) {
  // Tested before anything is copied, so that a refused change leaves no copies behind.
  if (ids.isEmpty() || !stayFinite(ids, change)) return;
  std::optional<LockedLayersOpen> copies;  // only the originals are locked
  if (areCopied) {
    KxDbIdMapping mapping;
    ids = copy(inDrawingOrder(ids), workingDrawing()->currentSpaceId(), mapping);
    // It starts after the copying and lasts to the end of place, so that outlineTurned and
    // transform can write to copies that lie on locked layers.
    copies.emplace();
  } else {
    ids = withoutTornViewports(ids);
  }
  outlineTurned(ids, change);
  transform(ids, change);
}

void move() {
  const auto chosen = chooseForMore();
  KxGeVector3d way;
  if (chosen && askWay(way)) place(*chosen, KxGeMatrix3d::translation(way));
}

void copyObjects() {
  const auto chosen = chooseForMore();
  KxGeVector3d way;
  if (chosen && askWay(way)) place(*chosen, KxGeMatrix3d::translation(way), true);
}

void rotate() {
  const auto chosen = chooseForMore();
  KxGePoint3d base;
  double angle = 0;
  if (!chosen || !askUserPoint(L"Specify base point: ", base)) return;
  if (kxedGetAngle(&base, L"Specify rotation angle: ", angle) != RTNORM) return;
  place(*chosen, KxGeMatrix3d::rotation(angle, planeNormal(), kxdbUcs2Wcs(base)));
}

void scale() {
  const auto chosen = chooseForMore();
  KxGePoint3d base;
  double factor = 1;
  if (!chosen || !askUserPoint(L"Specify base point: ", base)) return;
  // Enter, zero and negative numbers are refused, so the factor can't collapse the objects or turn
  // them over.
  kxedInitGet(RSG_NONULL | RSG_NOZERO | RSG_NONEG, nullptr);
  if (kxedGetDist(&base, L"Specify scale factor: ", factor) != RTNORM) return;
  place(*chosen, KxGeMatrix3d::scaling(factor, kxdbUcs2Wcs(base)));
}

// Reflects in the plane that holds the line and up, with n as its normal. For a line along x with
// up along z, n is (0, 1, 0), so the y axis becomes (0, -1, 0) while x and z stay. The
// translations bring the line to the origin and back.
KxGeMatrix3d mirroring(const KxGePoint3d& on, const KxGeVector3d& along, const KxGeVector3d& up) {
  const KxGeVector3d n = up.crossProduct(along).normal();
  const KxGeMatrix3d flip =
      KxGeMatrix3d::alignment({}, KxGeVector3d::kXAxis - n * (2 * n.x), KxGeVector3d::kYAxis - n * (2 * n.y),
                              KxGeVector3d::kZAxis - n * (2 * n.z));
  return KxGeMatrix3d::translation(on.asVector()) * flip * KxGeMatrix3d::translation(-on.asVector());
}

void mirror() {
  const auto chosen = chooseForMore();
  KxGePoint3d first, second;
  if (!chosen || !askUserPoint(L"Specify first point of mirror line: ", first) ||
      !askUserPoint(L"Specify second point of mirror line: ", second, &first))
    return;
  if (first.isEqualTo(second)) {
    kxutComplain(L"The points must differ.\n");
    return;
  }
  KxString erase;
  kxedInitGet(0, L"Yes No");
  const int status = kxedGetKword(L"Erase source objects? [Yes/No] <No>: ", erase);
  if (status != RTNORM && status != RTNONE) return;
  const KxGeMatrix3d change = mirroring(kxdbUcs2Wcs(first), kxdbUcs2Wcs(second - first), planeNormal());
  // Any answer but Yes, Enter included, makes copies and leaves the originals.
  place(*chosen, change, erase != L"Yes");
}

// As they lie above each other, but for attributes: INSERT asks for these as they were picked.
KxArray<KxDbObjectId> orderInBlock(const KxArray<KxDbObjectId>& picked) {
  const auto isAttribute = [](KxDbObjectId id) { return liveObject<KxDbAttributeDefinition>(id) != nullptr; };
  KxArray<KxDbObjectId> ordered = inDrawingOrder(picked);
  auto next = picked.begin();
  // Say the drawing order is A, line, B and the picks were B, line, A. The slot of A takes the
  // first picked attribute, B, the line stays, and the slot of B takes A. next only moves forward,
  // so no pick is used twice.
  for (KxDbObjectId& id : ordered)
    if (isAttribute(id)) id = *(next = std::find_if(next, picked.end(), isAttribute))++;
  return ordered;
}

// Those along which viewports are cut stay with these.
KxArray<KxDbObjectId> withoutOutlines(KxArray<KxDbObjectId> ids) {
  for (const auto& [viewport, outline] :
       cutViewports(*liveObject<KxDbBlockTableRecord>(workingDrawing()->currentSpaceId())))
    ids.remove(outline);
  return ids;
}

// The objects go into the block, which then stands in their place.
void block() {
  KxString name;
  KxGePoint3d base;
  if (kxedGetString(1, L"Enter block name: ", name) != RTNORM || name.isEmpty()) return;
  name = withoutOuterBlanks(name);
  if (kxdbSNValid(name, false) != RTNORM) {
    kxutComplain(L"A block can't have this name.\n");
    return;
  }
  if (KxDbObjectPointer<KxDbBlockTable>(workingDrawing()->symbolTableId(KxDbBlockTable::desc()))->has(name)) {
    kxutComplain(L"The drawing has a block of this name already.\n");
    return;
  }
  if (!askUserPoint(L"Specify insertion base point: ", base)) return;
  const KxArray<KxDbObjectId> chosen = changeable(withoutViewports(withoutOutlines(chooseObjects())));
  if (chosen.isEmpty()) return;
  KxDbObjectId id;
  {
    // The braces close the table and the record before copy puts objects into that record.
    const KxDbObjectPointer<KxDbBlockTable> blocks(workingDrawing()->symbolTableId(KxDbBlockTable::desc()),
                                                   KxDb::kForWrite);
    const KxDbObjectPointer<KxDbBlockTableRecord> record(new KxDbBlockTableRecord);
    record->setName(name);
    record->setOrigin(kxdbUcs2Wcs(base));
    if (blocks->add(record.get()) == Kstx::eOk) id = record->objectId();
  }
  // It lies in the block as the user sees it, and comes out so where he inserts it.
  KxDbIdMapping mapping;
  const KxArray<KxDbObjectId> copies = copy(orderInBlock(chosen), id, mapping);
  if (copies.isEmpty()) return;
  const KxGeVector3d x = kxdbUcs2Wcs(KxGeVector3d::kXAxis), y = kxdbUcs2Wcs(KxGeVector3d::kYAxis);
  const KxGePoint3d at = kxdbUcs2Wcs(base);
  const LockedLayersOpen inside;
  // Turns the user's axes at the base back to the world's. With x along world (0, 1, 0) and y
  // along (-1, 0, 0), what lies one unit above the base goes one unit to its right, and the
  // reference's rotation turns it back. The base itself stays where it is, as the record's origin.
  transform(copies, KxGeMatrix3d::translation(at.asVector()) *
                        KxGeMatrix3d::alignment({}, x, y, x.crossProduct(y)).inverse() *
                        KxGeMatrix3d::translation(-at.asVector()));
  // The originals go only after their copies exist; the early returns above leave them in the
  // drawing.
  withEach(chosen, [](const KxDbObjectId& old) {
    if (const KxDbObjectPointer<KxDbEntity> entity(old, KxDb::kForWrite); entity) entity->erase();
  });
  takePlacesOfOriginals(mapping);
  const auto reference = drawReference(id, {base, {}});
  if (reference && !reference->attributeIds().isEmpty())
    kxutPrintf(L"The attributes have their default values. ATTIPEDIT changes them.\n");
}

}  // namespace

void complainOfChange(Kstx::ErrorStatus status) {
  if (status == Kstx::eOnLockedLayer) kxutComplain(L"The object is on a locked layer.\n");
  if (status == Kstx::eCannotScaleNonUniformly) kxutComplain(L"The object can't be scaled unevenly.\n");
}

KxArray<KxDbObjectId> changeable(const KxArray<KxDbObjectId>& chosen) {
  KxArray<KxDbObjectId> free;
  for (const KxDbObjectId& id : chosen) {
    const KxDbObjectPointer<KxDbEntity> entity(id, KxDb::kForWrite);
    complainOfChange(entity.status());
    if (entity) free.append(id);
  }
  return free;
}

KxArray<KxDbObjectId> withoutTornViewports(KxArray<KxDbObjectId> chosen) {
  for (const auto& [viewport, outline] :
       cutViewports(*liveObject<KxDbBlockTableRecord>(workingDrawing()->currentSpaceId()))) {
    const auto* cut = liveObject<KxDbEntity>(outline);
    if (!cut) continue;
    // With both locked or both free, both stay chosen. With one locked, the free one is dropped,
    // so that it can't move away from the other; the locked one remains and is refused when it is
    // opened.
    const bool isFixed = isOnLockedLayer(*liveObject<KxDbEntity>(viewport));
    if (isFixed != isOnLockedLayer(*cut)) chosen.remove(isFixed ? outline : viewport);
  }
  return chosen;
}

bool askWay(KxGeVector3d& way) {
  KxGePoint3d base, second;
  if (!askUserPoint(L"Specify base point: ", base)) return false;
  // Kept now, because the next prompt replaces the last input. Two commas mean three coordinates:
  // 3,4,5 followed by Enter gives the way (3, 4, 5), while 3,4 gives (3, 4, 0), whatever height
  // the point got.
  const std::wstring typed = Host::current().prompts.lastInput;
  const bool hasHeight = std::count(typed.begin(), typed.end(), L',') == 2;
  const int status = kxedGetPoint(&base, L"Specify second point <use first point as displacement>: ", second);
  const KxGeVector3d ofBase{base.x, base.y, hasHeight ? base.z : 0};
  way = kxdbUcs2Wcs(status == RTNONE ? ofBase : second - base);
  return status == RTNORM || status == RTNONE;
}

void addMovingCommands(Commands& commands) {
  addOwnCommands(commands, {{L"MOVE", move},
                            {L"COPY", copyObjects},
                            {L"ROTATE", rotate},
                            {L"SCALE", scale},
                            {L"MIRROR", mirror},
                            {L"STRETCH", stretchObjects},
                            {L"BLOCK", block}});
}
