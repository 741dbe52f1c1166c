/*
 * Follows a reference's path to an entity, copies it or one segment of it, and carries the copy
 * out through block references and viewports into the outermost space. makeWorldCopyOfPathEntity
 * completes the path by handles, copies the innermost part and then applies the combined transform
 * of the levels above. Erased parts lead to an empty result, while parts that can't be opened or
 * loaded now throw Unavailable, which is caught only in that function.
 */
#include "maintenance/associativity/world_copy.h"

#include "access/object_access.h"
#include "kxdb/block_reference.h"
#include "kxdb/database.h"
#include "kxdb/polyline.h"
#include "kxdb/viewport.h"
#include "kxgs/vectorize_view.h"
#include "maintenance/associativity/segment_geometry.h"
#include "maintenance/references/reference_checks.h"

namespace {

// Thrown on the way to geometry that may come back.
struct Unavailable {};

// An object that is there but in use elsewhere comes back too.
KxDbObjectPointer<KxDbObject> openOnPath(KxDbObjectId id) {
  // A null result therefore means that the id is erased.
  KxDbObjectPointer<KxDbObject> object = openObjectSafe(id, KxDb::kForRead);
  if (!object && !id.isErased()) throw Unavailable();
  return object;
}

// Where the handle of the next level counts: inside an external reference, or in the object's own drawing.
const KxDbDatabase* databaseBelow(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbObject> object = openOnPath(id);
  if (!object) return nullptr;
  if (!object->isKindOf(KxDbBlockReference::desc())) return object->database();
  const auto& reference = static_cast<const KxDbBlockReference&>(*object);
  const auto block = openObjectSafe<KxDbBlockTableRecord>(reference.blockTableRecord(), KxDb::kForRead);
  if (!block || !block->isFromExternalReference()) return object->database();
  const KxDbDatabase* external = block->xrefDatabase(false);
  // The block record is there but its drawing isn't loaded, which can change.
  if (!external) throw Unavailable();
  return external;
}

// The whole path, also through external references; empty when a part of it is gone.
KxArray<KxDbObjectId> wholePath(const KxArray<KxDbObjectId>& ids, const KxArray<KxDbHandle>& handles) {
  // Without handles the ids are the whole path already. Otherwise only the first id is kept, or
  // the first two after a viewport, and each handle is looked up below the level before it: a
  // viewport and a reference with two handles give four ids, the last one found below the object
  // of the first handle.
  if (ids.isEmpty() || handles.isEmpty()) return ids;
  KxArray<KxDbObjectId> whole;
  whole.append(ids[0]);
  if (isIdOf<KxDbViewport>(ids[0])) {
    if (ids.length() < 2) return KxArray<KxDbObjectId>();
    whole.append(ids[1]);
  }
  for (const KxDbHandle handle : handles) {
    const KxDbDatabase* database = databaseBelow(whole.last());
    KxDbObjectId id;
    if (!database || database->getKxDbObjectId(id, handle) != Kstx::eOk) return KxArray<KxDbObjectId>();
    whole.append(id);
  }
  return whole;
}

// The entity or its part in the coordinates of its own block.
WorldCopy copyPart(const KxArray<KxDbObjectId>& ids, const KxDbFullSubentPath& path) {
  const KxDbObjectPointer<KxDbObject> object = openOnPath(ids.last());
  if (!object || !object->isKindOf(KxDbEntity::desc())) return {};
  // In a path a vertex comes right after its polyline.
  const KxDbObjectId polyline = ids.length() > 1 ? ids[ids.length() - 2] : KxDbObjectId();
  if (object->isKindOf(KxDb2dVertex::desc())) {
    const auto& vertex = static_cast<const KxDb2dVertex&>(*object);
    // The bulge goes along because the segment alone doesn't tell in which direction the polyline
    // runs through it.
    return {.entity = makeSegmentEntityFor2dVertex(polyline, vertex), .bulge = vertex.bulge()};
  }
  if (object->isKindOf(KxDb3dPolylineVertex::desc()))
    return {.entity =
                makeSegmentLineFor3dVertex(polyline, static_cast<const KxDb3dPolylineVertex&>(*object))};
  const auto& entity = static_cast<const KxDbEntity&>(*object);
  if (!path.hasSubent())
    return {.entity = std::unique_ptr<KxDbEntity>(static_cast<KxDbEntity*>(entity.clone()))};
  // Built from the completed ids, since path itself may hold only the outer levels.
  WorldCopy part{.entity = std::unique_ptr<KxDbEntity>(
                     entity.subentPtr(KxDbFullSubentPath(ids, path.subentType(), path.subentIndex())))};
  if (entity.isKindOf(KxDbPolyline::desc()))
    static_cast<const KxDbPolyline&>(entity).getBulgeAt(static_cast<unsigned>(segmentIndex(path)),
                                                        part.bulge);
  return part;
}

// From the innermost level out; none when one of the levels is gone.
std::optional<KxGeMatrix3d> transformAlong(const KxArray<KxDbObjectId>& ids) {
  KxGeMatrix3d transform;
  // Starts above the entity itself, so a path of one id gives the identity. Outer levels are
  // multiplied in from the left: for a viewport V, a reference R and an entity the result is V *
  // R, and R acts first. Other levels, such as the polyline of a vertex, add nothing.
  for (int i = ids.length() - 2; i >= 0; --i) {
    const KxDbObjectPointer<KxDbObject> level = openOnPath(ids[i]);
    if (!level) return std::nullopt;
    if (level->isKindOf(KxDbBlockReference::desc()))
      transform = static_cast<const KxDbBlockReference&>(*level).blockTransform() * transform;
    if (!level->isKindOf(KxDbViewport::desc())) continue;
    const auto toPaper = modelToPaperTransform(static_cast<const KxDbViewport&>(*level));
    // A viewport that shows nothing now may do so later, so this doesn't count as gone.
    if (!toPaper) throw Unavailable();
    transform = *toPaper * transform;
  }
  return transform;
}

}  // namespace

std::optional<KxGeMatrix3d> modelToPaperTransform(const KxDbViewport& viewport) {
  constexpr int kPaperItself = 1;
  KxGeMatrix3d transform;
  if (viewport.number() == kPaperItself) return transform;
  return KxGsBaseVectorizeView(viewport).getModelToPaper(transform) ? std::optional(transform) : std::nullopt;
}

// What a file lacks while a reference is edited may come back with the end of that.
static bool mayComeBack(const KxArray<KxDbHandle>& xrefHandles) {
  // A path without handles has nothing to wait for from a reference edit, so what it lacks counts
  // as gone.
  CVrReferenceEditManager* edits = xrefHandles.isEmpty() ? nullptr : currentReferenceEdits();
  const CVrReferenceEditTask* task = edits ? edits->task(false) : nullptr;
  return task && task->isActive();
}

WorldCopy makeWorldCopyOfPathEntity(const KxDbFullSubentPath& path,
                                    const KxArray<KxDbHandle>& xrefHandles) try {
  const KxArray<KxDbObjectId> ids = wholePath(path.objectIds(), xrefHandles);
  WorldCopy copy = ids.isEmpty() ? WorldCopy() : copyPart(ids, path);
  const auto transform = copy.entity ? transformAlong(ids) : std::nullopt;
  // Either the entity or one of the levels above it is gone.
  if (!transform) return {.isUnavailable = mayComeBack(xrefHandles)};
  // Some entities can't take every transform in place and give a new entity instead: a circle in a
  // block scaled 2 by 1 has to become an ellipse.
  if (copy.entity->transformBy(*transform) == Kstx::eOk) return copy;
  KxDbEntity* transformed = nullptr;
  if (copy.entity->getTransformedCopy(*transform, transformed) != Kstx::eOk) throw Unavailable();
  copy.entity.reset(transformed);
  return copy;
} catch (const Unavailable&) {
  return {.isUnavailable = true};
}
