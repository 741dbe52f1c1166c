/*
 * Inserts one drawing into another, as a block or with its entities moved by a matrix, and checks
 * where the copies end up. Picking at a point shows whether a reference draws its block in the
 * right place, and an editor reactor tells which copies were made and where. The last test applies
 * matrices to references and texts directly and compares the result with the plain product of the
 * matrices.
 */
#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/editor.h"
#include "host/view/picking.h"
#include "kxdb/block_reference.h"
#include "kxdb/clone.h"
#include "kxdb/text.h"
#include "tests/host/kxdb/drawing_test.h"

namespace {

class InsertTest : public DrawingTest {
 protected:
  KxDbObjectId addReference(KxDbDatabase& to, KxDbObjectId block, const KxGePoint3d& position) {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(to.modelSpaceId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbBlockReference> reference(new KxDbBlockReference);
    reference->setBlockTableRecord(block);
    reference->setPosition(position);
    space->appendKxDbEntity(reference.get());
    return reference->objectId();
  }
  static KxArray<KxDbObjectId> entities(KxDbObjectId block) {
    return KxDbObjectPointer<KxDbBlockTableRecord>(block)->entityIds();
  }
};

TEST_F(InsertTest, MakesABlockThatIsShownFromItsBase) {
  addLine({4, 0, 0}, addLayer(L"Walls"));
  // The base is not taken off the coordinates in the block, where the line still ends at 4. It
  // counts when a reference is drawn: the end appears at 10 + 4 - 1 = 13, so 13 is hit and 15 is
  // not.
  drawing.setInsbase({1, 0, 0});
  KxDbDatabase& target = *host.documents.create().database;
  KxDbObjectId block, again;
  ASSERT_EQ(target.insert(block, L"part", &drawing), Kstx::eOk);
  // Names are compared without regard to case, so PART is taken already.
  EXPECT_EQ(target.insert(again, L"PART", &drawing), Kstx::eDuplicateKey);
  const KxDbObjectId line = entities(block)[0];
  EXPECT_EQ(KxDbObjectPointer<KxDbLine>(line)->endPoint(), (KxGePoint3d{4, 0, 0}));
  const KxDbObjectId layer = KxDbObjectPointer<KxDbLine>(line)->layerId();
  EXPECT_EQ(KxDbObjectPointer<KxDbLayerTableRecord>(layer)->getName(), L"Walls");

  const KxDbObjectId reference = addReference(target, block, {10, 10, 0});
  EXPECT_EQ(entityPathAt(target, {13, 10, 0}), (std::vector{line, reference}));
  EXPECT_TRUE(entityPathAt(target, {15, 10, 0}).empty());

  // The same drawing with its block and its reference, moved into a third one.
  KxDbDatabase& third = *host.documents.create().database;
  // A quarter turn about the origin takes the point 13, 10 to -10, 13.
  ASSERT_EQ(third.insert(KxGeMatrix3d::rotation(M_PI / 2, KxGeVector3d::kZAxis), &target), Kstx::eOk);
  EXPECT_EQ(entityPathAt(third, {-10, 13, 0}).size(), 2u);
  // Doubles x alone. The insert is refused before anything is added, so the one entity from the
  // insert above remains alone.
  const KxGeMatrix3d stretched = KxGeMatrix3d::alignment({}, {2, 0, 0}, {0, 1, 0}, {0, 0, 1});
  EXPECT_EQ(third.insert(stretched, &target), Kstx::eCannotScaleNonUniformly);
  EXPECT_EQ(entities(third.modelSpaceId()).length(), 1);
}

// Hears of copies once they stand in their place.
class CopyListener : public KxEditorReactor {
 public:
  // The editor holds a plain pointer to the listener, so the destructor must take it out again.
  CopyListener() { Host::current().editor.addReactor(this); }
  ~CopyListener() override { Host::current().editor.removeReactor(this); }
  void onDeepCloneEnd(KxDbIdMapping& mapping) override {
    const KxDbIdPair pair = mapping.compute(source);
    const KxDbObjectPointer<KxDbLine> copy(pair.value, KxDb::kForWrite);
    // A copy that fails one of the checks leaves the origin in the list, so the wrong place shows
    // up in the comparison instead of a missing entry.
    ends.push_back(copy && pair.isCloned && mapping.destDb() == copy->database() ? copy->endPoint()
                                                                                 : KxGePoint3d());
  }

  KxDbObjectId source;
  std::vector<KxGePoint3d> ends;
};

TEST_F(InsertTest, TellsWhatWasCopied) {
  CopyListener listener;
  listener.source = addLine({4, 0, 0});
  KxDbDatabase target;
  KxDbObjectId block;
  target.insert(block, L"part", &drawing);
  target.insert(KxGeMatrix3d::scaling(2), &drawing);
  // The block keeps the end at 4, while the insert with a matrix has already scaled it to 8 when
  // the reactor is called.
  EXPECT_EQ(listener.ends, (std::vector<KxGePoint3d>{{4, 0, 0}, {8, 0, 0}}));
  target.insert(block, L"part", &drawing);
  EXPECT_EQ(listener.ends.size(), 2u) << "nothing was copied";
}

TEST_F(InsertTest, TransformsReferencesAndTextsIntoTheSamePlace) {
  addLine({4, 1, 0});
  KxDbObjectId block;
  KxDbDatabase target;
  target.insert(block, L"part", &drawing);
  const KxGeMatrix3d turn = KxGeMatrix3d::rotation(2, {1, 2, 3}, {5, 5, 5}) * KxGeMatrix3d::scaling(3);
  const KxGeMatrix3d mirror = KxGeMatrix3d::alignment({1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, 0, 1});
  const KxDbObjectPointer<KxDbBlockReference> reference(addReference(target, block, {1, 2, 0}),
                                                        KxDb::kForWrite);
  // Collects the steps as a plain product, each new one on the left, to compare with what the
  // reference makes of its position, rotation and scale.
  KxGeMatrix3d expected = reference->blockTransform();
  for (const KxGeMatrix3d& step : {turn, mirror, turn}) {
    ASSERT_EQ(reference->transformBy(step), Kstx::eOk);
    expected = step * expected;
    // The origin and the three unit points fix an affine matrix completely, so agreeing on these
    // four means agreeing everywhere.
    for (const KxGePoint3d& point : {KxGePoint3d{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}})
      EXPECT_LT((reference->blockTransform() * point).distanceTo(expected * point), 1e-9);
  }
  KxDbText text;
  text.setHeight(2);
  text.setRotation(M_PI / 2);
  text.transformBy(KxGeMatrix3d::rotation(M_PI / 2, KxGeVector3d::kZAxis) * KxGeMatrix3d::scaling(2));
  // A quarter turn on top of a quarter turn gives half a turn, which may come out as plus or minus
  // pi, so the sign is dropped.
  EXPECT_NEAR(std::abs(text.rotation()), M_PI, 1e-12);
  EXPECT_DOUBLE_EQ(text.height(), 4);
}

}  // namespace
