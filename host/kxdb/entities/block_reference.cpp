/*
 * Places a block in the drawing, moves it, lists it and draws it. blockTransform builds a matrix
 * from position, normal, rotation and scale factors; subWorldDraw draws the block's entities
 * through it, and transformBy takes the changed matrix apart into those same members. A mirrored
 * block comes out of transformBy with its normal reversed and a negative Z factor, which Standing
 * turns back into a negative X or Y factor for the listing.
 */
#include "kxdb/block_reference.h"

#include <cmath>

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/entities/facing.h"
#include "host/kxdb/entities/listing.h"
#include "host/kxdb/file/member_walk.h"
#include "host/kxdb/live_ids.h"
#include "host/kxdb/references/chosen_files.h"
#include "host/kxdb/references/external_drawings.h"
#include "host/kxdb/references/external_files.h"
#include "host/text/metrics.h"
#include "kxcore/coordinates.h"
#include "kxcore/print.h"
#include "kxdb/attribute.h"
#include "kxdb/open.h"
#include "kxgi/draw.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

KXDB_DEFINE(KxDbBlockReference, KxDbEntity, L"INSERT", KXDB_BLOCK_REFERENCE_MEMBERS)

KxGeMatrix3d KxDbBlockReference::blockTransform() const {
  const KxDbObjectPointer<KxDbBlockTableRecord> block(blockTableRecord());
  const KxGeVector3d base = block ? block->origin().asVector() : KxGeVector3d();
  const KxGeVector3d scale = scaleFactors();
  // Read from right to left: the base goes to the origin, then come scaling, rotation, the plane
  // of the normal and the position. With base 1,0,0, factors of 2, a quarter turn, normal 0,0,1
  // and position 10,0,0, the block's point 3,0,0 goes by 2,0,0 and 4,0,0 to 0,4,0 and ends at
  // 10,4,0.
  return KxGeMatrix3d::translation(position().asVector()) * KxGeMatrix3d::planeToWorld(normal()) *
         KxGeMatrix3d::rotation(rotation(), KxGeVector3d::kZAxis) *
         KxGeMatrix3d::alignment({}, {scale.x, 0, 0}, {0, scale.y, 0}, {0, 0, scale.z}) *
         KxGeMatrix3d::translation(-base);
}

Kstx::ErrorStatus KxDbBlockReference::appendAttribute(KxDbAttribute* attribute) {
  if (!attribute) return Kstx::eNullPtr;
  if (!database()) return Kstx::eNotInDatabase;
  Kstx::ErrorStatus status = beginAdding();
  if (status == Kstx::eOk) status = makeResident(database(), attribute, objectId());
  if (status != Kstx::eOk) return status;
  // Reached only when both steps above have succeeded, so a failed call leaves no id behind.
  attributes_.append(attribute->objectId());
  if (attribute->layerId().isNull()) attribute->setLayer(layerId());
  return Kstx::eOk;
}

KxArray<KxDbObjectId> KxDbBlockReference::attributeIds() const { return liveIds(attributes_); }

// A mirrored block lies on its back, and is turned over by a negative factor.
Kstx::ErrorStatus KxDbBlockReference::transformBy(const KxGeMatrix3d& transform) {
  if (!transform.isUniScaledOrtho()) return Kstx::eCannotScaleNonUniformly;
  // Taken before the setters run, since blockTransform reads the members that they change.
  const KxGeMatrix3d whole = transform * blockTransform();
  const KxGeVector3d x = whole * KxGeVector3d::kXAxis, y = whole * KxGeVector3d::kYAxis,
                     z = whole * KxGeVector3d::kZAxis;
  const KxGeVector3d up = x.normal().crossProduct(y.normal()).normal();
  setNormal(up);
  setRotation(angleInPlane(x, up));
  // Lengths have no sign, so a flip shows in Z alone. Factors -1,1,1 without rotation under the
  // identity give x = -1,0,0 and y = 0,1,0, hence up = 0,0,-1; z = 0,0,1 points against it, and
  // the factors become 1,1,-1.
  setScaleFactors({x.length(), y.length(), std::copysign(z.length(), z.dotProduct(up))});
  const LockedLayersOpen ofTexts;  // they stay with it
  for (const KxDbObjectId id : attributeIds())
    if (const KxDbObjectPointer<KxDbAttribute> attribute(id, KxDb::kForWrite); attribute)
      attribute->transformBy(transform);
  return setPosition(transform * position());
}

namespace {

// How the user sees a block stand: one that is mirrored has a negative factor along one axis, and is turned
// by less than a quarter.
struct Standing {
  explicit Standing(const KxDbBlockReference& reference)
      : scale(reference.scaleFactors()),
        x(KxGeMatrix3d::planeToWorld(reference.normal()) *
          KxGeVector3d{std::cos(reference.rotation()), std::sin(reference.rotation()), 0}) {
    const bool isOnItsBack = kxdbWcs2Ucs(reference.normal()).z < 0;
    if (!isOnItsBack) return;
    scale.z = -scale.z;
    // The minus sign goes to X when the block's X axis points backwards in the user's system, and
    // that axis is then reversed too. Where that system is the world's, normal 0,0,-1 with
    // rotation 0 and factors 1,1,-1 is shown as X=-1 Y=1 Z=1 along 1,0,0.
    const bool isMirroredInX = kxdbWcs2Ucs(x).x < 0;
    (isMirroredInX ? scale.x : scale.y) *= -1;
    if (isMirroredInX) x = -x;
  }

  // list binds these by position, so their order counts.
  KxGeVector3d scale, x;
};

// Where it should be, and the one that is shown until it comes.
void listFile(const KxDbBlockTableRecord& block) {
  const std::wstring place = placeOfFile(block);
  const ShownDrawing shown = drawingShownBy(block);
  kxutPrintf(L"  file: %s%s", place, Machine::current().files.isFile(place) ? L"" : L", which isn't there");
  if (shown.state == ShownDrawing::StandsIn) kxutPrintf(L", shown from %s", shown.path);
  kxutPrintf(L"\n");
}

}  // namespace

void KxDbBlockReference::list() const {
  KxDbEntity::list();
  const auto* block = liveObject<KxDbBlockTableRecord>(blockTableRecord());
  kxutPrintf(L"  block name: \"%s\"\n", block ? block->getName() : KxString());
  if (block && block->isFromExternalReference()) listFile(*block);
  listPoint(L"insertion point", position());
  const auto [scale, x] = Standing(*this);
  kxutPrintf(L"  scale X=%s Y=%s Z=%s\n  rotation %s\n", shownLength(scale.x), shownLength(scale.y),
             shownLength(scale.z), shownDirection(x));
  for (const KxDbObjectId& id : attributeIds())
    if (const auto* attribute = liveObject<KxDbAttribute>(id))
      kxutPrintf(L"  %s: %s%s\n", attribute->tag(), lettersOf(attribute->textString().view()),
                 attribute->isInvisible() ? L" (invisible)" : L"");
}

namespace {

void drawAll(KxGiWorldDraw& draw, const KxGiSubEntityTraits& own, const std::vector<KxDbObjectId>& entities) {
  for (const KxDbObjectId id : entities) {
    const KxDbObjectPointer<KxDbEntity> entity(id);
    if (!entity) continue;
    // Started afresh for every entity, so that nothing set for one reaches the next, and what an
    // entity leaves unset, such as a colour by block, stays that of the reference.
    draw.subEntityTraits() = own;
    entity->setAttributes(&draw.subEntityTraits());
    entity->worldDraw(&draw);
  }
}

}  // namespace

bool KxDbBlockReference::subWorldDraw(KxGiWorldDraw* draw) {
  const ShownBlock block(*this);
  const KxGiSubEntityTraits own = draw->subEntityTraits();
  {
    // Lasts until the inner braces close; the texts after it are drawn without the block's
    // transform.
    const KxGiModelTransform placed(draw->geometry(), blockTransform());
    drawAll(*draw, own, block.entities());
  }
  drawAll(*draw, own, block.texts());
  return true;
}
