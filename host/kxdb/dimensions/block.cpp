/*
 * Keeps the block that holds a dimension's drawn parts. recomputeDimBlock lets addParts collect
 * them, adds the text as the last one, finds or makes the block and fills it; subWorldDraw then
 * draws the block's visible entities. A dimension outside any drawing has its block in the scratch
 * drawing, where it is dropped when the dimension is destroyed or needs a block in a drawing.
 */
#include "host/kxdb/dimensions/block.h"

#include <algorithm>

#include "host/host.h"
#include "host/kxdb/dimensions/parts.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/fields/text_field.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/mtext.h"
#include "kxgi/draw.h"

namespace {

KxDbDatabase& homeOf(const KxDbDimension& dimension) {
  return dimension.database() ? *dimension.database() : Host::current().drawings.scratch();
}

bool hasBlockAtHome(const KxDbDimension& dimension) {
  const KxDbObjectId block = dimension.dimBlockId();
  return !block.isErased() && block.database() == &homeOf(dimension);
}

// Of a dimension that stood in no drawing.
void dropScratchBlock(KxDbObjectId id) {
  const auto* block = liveObject<KxDbBlockTableRecord>(id);
  if (!block || !isScratch(id)) return;
  KxArray<KxDbObjectId> all = block->entityIds();
  all.append(id);
  for (const KxDbObjectId& part : all) {
    // What is still open stays, because someone may hold a pointer to it.
    if (findSlot(part)->isOpen()) continue;
    part.database()->state().objects.erase(part.handle());
    discardObject(part);
  }
}

KxDbObjectPointer<KxDbBlockTableRecord> openOrAddBlock(KxDbDimension& dimension) {
  if (hasBlockAtHome(dimension))
    return KxDbObjectPointer<KxDbBlockTableRecord>(dimension.dimBlockId(), KxDb::kForWrite);
  // What the dimension had so far is null, erased or in another drawing; of these only a scratch
  // block is dropped.
  dropScratchBlock(dimension.dimBlockId());
  KxDbObjectPointer<KxDbBlockTableRecord> block(new KxDbBlockTableRecord);
  block->setName(kKxDbDimensionBlock);
  makeResident(&homeOf(dimension), block.get(), dimension.objectId());
  return block;
}

bool fits(const KxArray<KxDbObjectId>& present, const std::vector<std::unique_ptr<KxDbEntity>>& wanted) {
  // Needs the same number and the same classes in the same order: a line, an arc and a text don't
  // fit a line and a text.
  return std::equal(
      present.begin(), present.end(), wanted.begin(), wanted.end(),
      [](const KxDbObjectId& id, const auto& entity) { return id.objectClass() == entity->isA(); });
}

// A new result of a field is no step of the history, which has to find the rest as it left that.
void fillText(const KxArray<KxDbObjectId>& present, const KxDbEntity& wanted) {
  for (const KxDbObjectId& id : present)
    if (id.objectClass() == wanted.isA())
      if (const KxDbObjectPointer<KxDbEntity> text(id, KxDb::kForWrite); text) text->copyFrom(&wanted);
}

// Objects that serve already are changed; one that someone else has open is left to him.
void fill(KxDbBlockTableRecord& block, std::vector<std::unique_ptr<KxDbEntity>> wanted) {
  const KxArray<KxDbObjectId> present = block.entityIds();
  const bool isResult = block.database()->state().results.areFollowed();
  // The last entity is the text, since recomputeDimBlock adds that after the other parts.
  if (isResult && !present.isEmpty()) return fillText(present, *wanted.back());
  const bool keepsObjects = fits(present, wanted);
  for (int i = 0; i < present.length(); ++i) {
    const KxDbObjectPointer<KxDbEntity> entity(present[i], KxDb::kForWrite);
    if (!entity) continue;
    // Copying keeps the ids of the objects, while a single misfit has them erased and made anew.
    if (keepsObjects)
      entity->copyFrom(wanted[static_cast<std::size_t>(i)].get());
    else
      entity->erase();
  }
  if (keepsObjects) return;
  for (auto& entity : wanted) {
    const KxDbObjectPointer<KxDbEntity> added(entity.release());
    block.appendKxDbEntity(added.get());
  }
}

}  // namespace

void KxDbDimension::addText(DimensionParts& parts) const {
  auto text = std::make_unique<KxDbMText>();
  text->setTextStyle(dimtxsty());
  text->setTextHeight(parts.sizes.text);
  text->setNormal(normal());
  text->setDirection(parts.textDirection);
  text->setAttachment(textAttachment());
  text->setWidth(textWidth());
  text->setLocation(textPosition());
  text->setContents(shownText());
  parts.entities.push_back(std::move(text));
}

KxDbDimension::~KxDbDimension() {
  // One that stands in a drawing leaves its block there.
  if (objectId().isNull()) dropScratchBlock(dimBlockId_);
}

bool KxDbDimension::recomputeDimBlock(bool force) {
  if (!isWriteEnabled()) return false;
  // Without force a block that is there already counts as up to date.
  if (!force && hasBlockAtHome(*this)) return true;
  const LockedLayersOpen locked;
  DimensionParts parts(*this);
  addParts(parts);
  // The length is finite only when all three coordinates are; otherwise the text stays where it
  // was.
  const bool isPlaceable = std::isfinite(parts.textPosition.asVector().length());
  if (isUsingDefaultTextPosition_ && isPlaceable && !(textPosition_ == parts.textPosition))
    change(textPosition_, parts.textPosition);
  // Comes after the default position is taken over, which addText reads, and after the other
  // parts, as fill counts on finding the text at the end.
  addText(parts);
  for (const auto& entity : parts.entities) {
    entity->setLayer(layerId());
    entity->setColor(color());
    entity->setVisibility(visibility());
  }
  const auto block = openOrAddBlock(*this);
  if (!block) return false;
  if (dimBlockId_ != block->objectId()) change(dimBlockId_, block->objectId());
  fill(*block, std::move(parts.entities));
  return true;
}

bool KxDbDimension::subWorldDraw(KxGiWorldDraw* draw) {
  const auto* block = liveObject<KxDbBlockTableRecord>(dimBlockId_);
  if (!block) return true;
  for (const KxDbObjectId& id : block->entityIds()) {
    const KxDbObjectPointer<KxDbEntity> entity(id);
    if (!entity || entity->visibility() != KxDb::kVisible) continue;
    // The traits are set for each entity, or it would be drawn with those of the one before it.
    entity->setAttributes(&draw->subEntityTraits());
    entity->worldDraw(draw);
  }
  return true;
}

void redrawBeforeClosing(KxDbObject& object) {
  // An erased dimension is left alone, or it could be given a new block.
  if (object.isKindOf(KxDbDimension::desc()) && !object.isErased())
    static_cast<KxDbDimension&>(object).recomputeDimBlock();
}
