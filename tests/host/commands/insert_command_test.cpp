#include "host/kxcore/documents.h"
#include "kxcore/coordinates.h"
#include "kxcore/ucs.h"
#include "kxdb/block_reference.h"
#include "tests/support/host_test.h"

namespace {

TEST_F(DocumentTest, InsertsABlockOnTheUsersPlane) {
  {
    const KxDbObjectPointer<KxDbBlockTable> blocks(drawing.database->symbolTableId(KxDbBlockTable::desc()),
                                                   KxDb::kForWrite);
    const KxDbObjectPointer<KxDbBlockTableRecord> part(new KxDbBlockTableRecord);
    part->setName(L"part");
    blocks->add(part.get());
  }
  kxedSetCurrentUCS(KxGeMatrix3d::alignment({100, 20, 0}, {0, 0.6, 0.8}, {0, -0.8, 0.6}, {1, 0, 0}));
  type({L"INSERT", L"part", L"5,7"});
  const KxGeMatrix3d placed = newest<KxDbBlockReference>()->blockTransform();
  for (const KxGePoint3d& point :
       {KxGePoint3d{}, KxGePoint3d{1, 0, 0}, KxGePoint3d{0, 2, 0}, KxGePoint3d{0, 0, 3}})
    EXPECT_TRUE((placed * point).isEqualTo(kxdbUcs2Wcs(point + KxGeVector3d{5, 7, 0}), {1e-9, 1e-9}));
}

}  // namespace
