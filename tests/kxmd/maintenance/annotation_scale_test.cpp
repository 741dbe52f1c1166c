/*
 * Checks that scaling annotation by a viewport factor divides its display scale by that factor,
 * and which ties a dimension keeps when only some of the entities are scaled. The tests draw with
 * commands, pick entities by their order in model space and hand the moved ones to scale(), which
 * passes the whole set along with each entity. Results are read from the live objects and the text
 * shown.
 */
#include "maintenance/associativity/annotation_scale.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/dimensions/following.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/file/object_record.h"
#include "kxdb/block.h"
#include "kxdb/leader.h"
#include "kxdb/mtext.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "tests/support/host_test.h"

namespace {

class AnnotationScale : public DocumentTest {
 protected:
  KxDbObjectId entity(int index) const {
    return KxDbObjectPointer<KxDbBlockTableRecord>(drawing.database->modelSpaceId())->entityIds()[index];
  }
  // As a command does that takes them through a viewport.
  void scale(const KxArray<KxDbObjectId>& moved, double factor) {
    for (const KxDbObjectId& id : moved)
      scaleAnnotationByViewportFactor(*KxDbObjectPointer<KxDbEntity>(id, KxDb::kForWrite), factor,
                                      {moved.begin(), moved.end()}, true);
  }
};

// A dimension from one line to another one.
TEST_F(AnnotationScale, KeepsWhatMovesTogether) {
  constexpr int kFirst = 1, kSecond = 2, kDimension = 4;
  const struct {
    int moved, follows, told;
  } cases[] = {{kFirst | kSecond | kDimension, 3, 0},
               {kFirst | kDimension, 1, 1},
               {kDimension, 0, 2},
               {kFirst, 2, 1},
               {kFirst | kSecond, 0, 2}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.moved);
    type({L"erase all", L"", L"line 20,20 60,20", L"", L"line 60,40 20,40", L"",
          L"dimaligned 20,20 20,40 10,30"});
    KxArray<KxDbObjectId> moved;
    for (int i = 0; i < 3; ++i)
      if (c.moved >> i & 1) moved.append(entity(i));
    // Drops what the drawing commands printed, so that only messages of the scaling are compared.
    host.machine.transcript.clear();
    scale(moved, 4);
    const auto& dimension = *liveObject<KxDbDimension>(entity(2));
    const KxDbDimAssoc* association = associationOf(dimension);
    EXPECT_EQ(association != nullptr, c.follows != 0);
    for (int i = 0; i < 2; ++i)
      EXPECT_EQ(association && association->pointRef(i), (c.follows >> i & 1) != 0) << i;
    EXPECT_EQ(dimension.dimscale(), c.moved & kDimension ? 0.25 : 1);
    EXPECT_EQ(dimension.dimlfac(), c.moved & kDimension ? 4 : 1);
    std::wstring told;
    for (int i = 0; i < c.told; ++i) told += L"\n标注已解除关联。\n";
    EXPECT_EQ(shown(), told);
  }
}

TEST_F(AnnotationScale, LeavesTextsAndTakesNoFactorOfZero) {
  type({L"leader 20,20 30,30", L"", L"note"});
  const auto& leader = *liveObject<KxDbLeader>(entity(1));
  const KxDbObjectId text = leader.annotationObjId();
  const auto before = ObjectRecord(*liveObject<KxDbMText>(text)).values;
  // A factor of 0 must leave the scale at 1. The factor 2 then gives 1 / 2 = 0.5.
  scale({leader.objectId(), text}, 0);
  EXPECT_EQ(leader.dimscale(), 1);
  scale({leader.objectId(), text}, 2);
  EXPECT_EQ(leader.dimscale(), 0.5);
  EXPECT_EQ(ObjectRecord(*liveObject<KxDbMText>(text)).values, before);
}

}  // namespace
