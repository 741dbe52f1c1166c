#include "view/dview/dview_block.h"

#include <algorithm>

#include "access/named_blocks.h"
#include "access/working_drawing.h"
#include "kxdb/block_reference.h"
#include "kxdb/database.h"
#include "kxdb/face.h"
#include "view/extents.h"

namespace {

constexpr const wchar_t* kName = L"DVIEWBLOCK";

// The four sides come first, then the bottom and the top in another colour. The corners of each
// face go round its edge, since a face joins them in that order.
constexpr struct {
  KxGePoint3d vertices[4];
  std::uint16_t color;
} kFaces[] = {
    {{{0, 0, 0}, {0, 0, 1}, {1, 0, 1}, {1, 0, 0}}, 4}, {{{1, 0, 0}, {1, 0, 1}, {1, 1, 1}, {1, 1, 0}}, 4},
    {{{1, 1, 0}, {1, 1, 1}, {0, 1, 1}, {0, 1, 0}}, 4}, {{{0, 1, 0}, {0, 1, 1}, {0, 0, 1}, {0, 0, 0}}, 4},
    {{{0, 0, 0}, {0, 1, 0}, {1, 1, 0}, {1, 0, 0}}, 1}, {{{0, 0, 1}, {0, 1, 1}, {1, 1, 1}, {1, 0, 1}}, 1}};

void buildDviewBlockCube(KxDbBlockTableRecord& block) {
  for (const auto& [vertices, color] : kFaces) {
    const KxDbObjectPointer<KxDbFace> face(new KxDbFace);
    for (int i = 0; i < 4; ++i) {
      face->setVertexAt(i, vertices[i]);
      face->makeEdgeVisibleAt(i);
    }
    face->setColor(KxCmColor(KxCmEntityColor::kByACI, color));
    block.appendKxDbEntity(face.get());
  }
}

KxDbObjectId dviewBlock(const KxDbDatabase& drawing) {
  if (const KxDbObjectId present = findBlock(drawing, kName); !present.isNull()) return present;
  const auto block = addBlock(drawing, kName);
  if (!block) return {};
  buildDviewBlockCube(*block);
  // Taken while the block is still open here; the caller needs only the id.
  return block->objectId();
}

}  // namespace

KxDbObjectId insertDviewBlockReference() {
  constexpr double kFlat = 1e-10;
  const KxDbDatabase* drawing = workingDrawing();
  const KxDbObjectId block = drawing ? dviewBlock(*drawing) : KxDbObjectId();
  // A null block id is passed on as it is, so the one check below covers a lacking drawing, a
  // lacking block and a space that can't be opened.
  const KxDbObjectPointer<KxDbBlockTableRecord> space(block.isNull() ? block : drawing->currentSpaceId(),
                                                      KxDb::kForWrite);
  if (!space) return {};
  Extents box = extentsOf(space->entityIds());
  if (box.isEmpty()) box = {{0, 0, 0}, {1, 1, 1}};
  const KxGeVector3d size = box.most - box.least;
  // One factor for all axes keeps it a cube: contents of 4 by 2 by 1 give 4.
  double scale = std::max({size.x, size.y, size.z});
  // A single point has no size, and a factor of 0 would make a reference without any extent.
  if (!(scale > kFlat)) scale = 1;
  const KxDbObjectPointer<KxDbBlockReference> reference(new KxDbBlockReference);
  reference->setPosition({box.least.x, box.least.y, -0.5 * size.z});
  reference->setBlockTableRecord(block);
  reference->setScaleFactors({scale, scale, scale});
  return space->appendKxDbEntity(reference.get()) == Kstx::eOk ? reference->objectId() : KxDbObjectId();
}
