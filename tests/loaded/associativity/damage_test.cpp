/*
 * Puts dimensions and leaders into awkward states and checks that commands still end, that nothing
 * else is harmed and that references survive where they should. Most tests draw by typed commands,
 * then change the database or the files behind the commands' back, and type another command so
 * that the following runs again. The first fixture covers external references, odd point
 * references, networks, far coordinates and viewports on paper. The second one covers break data,
 * which hangs in the extension dictionary of a dimension and listens to the objects that cross it.
 */
#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/editor.h"
#include "host/kxcore/selection.h"
#include "host/kxdb/dimensions/attaching.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/file/drawing_file.h"
#include "kxdb/associative_network.h"
#include "kxdb/block.h"
#include "kxdb/dictionary.h"
#include "kxdb/viewport.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "tests/loaded/associativity/dimension_test.h"

// What can't be followed now, or is of no known kind, harms neither the dimension nor the others.

namespace {

class DamageTest : public DimensionTest {
 protected:
  void attachFile(const wchar_t* name) { type({L"xattach", name, L"", L"0,0"}); }

  // Where the only viewport of the layout shows a point of the model.
  KxGePoint3d onPaper(double x, double y = 20) const {
    // The view target falls on the centre of the viewport, and distances from it grow by the
    // scale. With centre 60,50, target 40,35 and scale 2, the model point 20,20 lands on 60 - 40,
    // 50 - 30, which is 20,20.
    const auto& viewport = last<KxDbViewport>();
    return viewport.centerPoint() + (KxGePoint3d{x, y, 0} - viewport.viewTarget()) * viewport.customScale();
  }
  void measureOnPaper() {
    type({L"line 20,20 60,20", L"", L"circle 40,50 13.7", L"layout", L"mview 10,10 110,90"});
    // 53.7,50 is the rightmost point of the circle, 40 + 13.7.
    host.machine.user.does(L"dimradius " + written(onPaper(53.7, 50)) + L" 100,80");
    // The picked points lie a hair beside the exact ones, so finding the line's ends has to bear
    // rounding.
    const KxGeVector3d rounding{1e-12, 0, 0};
    host.machine.user.does(L"dimaligned " + written(onPaper(20) + rounding) + L" " +
                           written(onPaper(60) + rounding) + L" 50,50");
    host.commandLine.run();
    ASSERT_EQ(following(last<KxDbAlignedDimension>()), 3);
    // A radius hangs on the circle with its second point alone, hence 2 and not 3.
    ASSERT_EQ(following(last<KxDbRadialDimension>()), 2);
  }
};

TEST_F(DamageTest, TheFileOfAnExternalReferenceGoesAndComesBack) {
  type({L"line 20,20 60,20", L""});
  // The bytes are kept here so that the file can be removed and later put back unchanged.
  std::string outside;
  ASSERT_EQ(writeDrawing(open(), L"C:\\outside.dwg"), Kstx::eOk);
  host.machine.files.read(L"C:\\outside.dwg", outside);
  type({L"erase all", L""});
  attachFile(L"C:\\outside.dwg");
  // The dimension hangs on a line inside the reference. Moving the reference by 5,5 takes the end
  // from 60,20 to 65,25.
  type({L"dimaligned 20,20 60,20 40,30", L"move 30,20", L"", L"0,0 5,5"});
  expectPoint(last<KxDbAlignedDimension>().xLine2Point(), {65, 25, 0});
  ASSERT_EQ(writeDrawing(open(), L"C:\\inside.dwg"), Kstx::eOk);

  // First the file is missing, then it is back. Both rounds read the same drawing and must end
  // alike, so a reference that can't be resolved for now must not be dropped.
  for (const bool isThere : {false, true}) {
    if (isThere)
      host.machine.files.replace(L"C:\\outside.dwg", outside);
    else
      host.machine.files.remove(L"C:\\outside.dwg");
    auto read = std::make_unique<KxDbDatabase>(false);
    ASSERT_EQ(read->readDwgFile(L"C:\\inside.dwg"), Kstx::eOk);
    host.documents.add(L"inside.dwg", std::move(read));
    type({L"zoom e", L"move all", L"", L"0,0 0,10", L"dimregen"});
    const auto& dimension = last<KxDbAlignedDimension>();
    EXPECT_EQ(following(dimension), 3);
    expectPoint(dimension.xLine2Point(), {65, 35, 0});
    ASSERT_EQ(writeDrawing(open(), L"C:\\inside.dwg"), Kstx::eOk);
    // Undoes the move by 10, so that the next round starts again with the end at 65,25 and not at
    // 65,35.
    type({L"move all", L"", L"0,0 0,-10"});
    ASSERT_EQ(writeDrawing(open(), L"C:\\inside.dwg"), Kstx::eOk);
  }
}

// One is of an unknown kind, two others lead to each other.
TEST_F(DamageTest, OddReferencesArePassedOver) {
  type({L"line 20,20 60,20", L"", L"dimaligned 20,20 60,20 40,30", L"dimaligned 20,20 60,20 40,40"});
  // This is the association of the second dimension. The first one stays as it was, to show that
  // its neighbour does it no harm.
  const KxDbObjectId association = associationOf(last<KxDbAlignedDimension>())->objectId();
  {
    const KxDbObjectPointer<KxDbDimAssoc> changed(association, KxDb::kForWrite);
    const KxDbPointRef odd;
    changed->setPointRef(3, &odd);
    for (int i = 0; i < 2; ++i) {
      KxDbOsnapPointRef ring(static_cast<const KxDbOsnapPointRef&>(*changed->pointRef(i)));
      // Point 0 leads to point 1 and point 1 back to point 0. Following these links without a
      // limit would never end.
      ring.setLastPointRef(1 - i);
      ring.setOsnapType(KxDb::kOsModePerp);
      changed->setPointRef(i, &ring);
    }
  }
  type({L"move 30,20", L"", L"0,0 0,5", L"move 30,25", L"", L"0,0 0,5"});
  const KxDbObjectPointer<KxDbBlockTableRecord> space(open().currentSpaceId());
  // Index 0 is the line, 1 and 2 are the dimensions. Two moves by 5 take the end from 60,20 to
  // 60,30 for both.
  for (const int index : {1, 2})
    expectPoint(liveObject<KxDbAlignedDimension>(space->entityIds()[index])->xLine2Point(), {60, 30, 0});
}

TEST_F(DamageTest, NetworksThatHoldThemselvesAndOneAnotherEnd) {
  {
    const KxDbObjectPointer<KxDbDictionary> named(open().namedObjectsDictionaryId(), KxDb::kForWrite);
    std::vector<KxDbObjectPointer<KxDbAssocNetwork>> networks;
    KxArray<KxDbHardPointerId> all;
    for (int i = 0; i < 30; ++i) {
      networks.emplace_back(new KxDbAssocNetwork);
      // The first network has the bare name, the next ones are numbered from 1.
      const std::wstring name = L"ACAD_ASSOCNETWORK" + (i == 0 ? std::wstring() : std::to_wstring(i));
      ASSERT_EQ(named->setAt(name, networks.back().get()), Kstx::eOk);
      all.append(KxDbHardPointerId(networks.back()->objectId()));
    }
    // Done only after all 30 have their ids, so that each network holds every one, itself
    // included. A walk that forgets where it has been would branch 30 times at each level.
    for (const auto& network : networks) network->setActions(all);
  }
  type({L"circle 0,0 5", L"u"});
  EXPECT_EQ(entityCount(), 0);
}

// Far from the origin, rounding isn't taken for a change by the user.
TEST_F(DamageTest, EditingADimensionFarAwayKeepsItsReferences) {
  // Doubles near 41 million lie about 7e-9 apart, so sums with steps such as 3.3 are rounded. A
  // comparison that is too strict would see the line's end and the dimension's point as different.
  type({L"line 31234567.1,41234567.3 1234600.7,1234590.9", L"", L"zoom e",
        L"dimaligned 31234567.1,41234567.3 1234600.7,1234590.9 31234580,41234600"});
  for (const wchar_t* way : {L"3.3,7.7", L"0.7,0.9", L"13.37,0.1", L"0.01,5.3"}) {
    host.selection.previous = {last<KxDbLine>().objectId()};
    // The line is moved first, then the text of the dimension is edited. The edit is what could be
    // mistaken for pulling the points off the line.
    type({L"move previous", L"", L"0,0", way, L"dimtedit last", L"31234580,41234610"});
    EXPECT_EQ(following(last<KxDbAlignedDimension>()), 3) << way;
  }
}

// An untouched drawing has nothing to save after a zoom, and U takes back the last edit.
TEST_F(DamageTest, AZoomOnPaperWritesNothing) {
  measureOnPaper();
  EXPECT_EQ(std::wstring(last<KxDbAlignedDimension>().measurementText().view()), L"40.00");
  // From here on the drawing counts as saved, and the number of undo steps is noted. A zoom that
  // is given up must change neither.
  kxdbSetDbmod(&open(), 0);
  const std::size_t steps = open().state().journal.done();
  type({L"zoom", L"!esc"});
  EXPECT_EQ(kxdbGetDbmod(&open()), 0);
  EXPECT_EQ(open().state().journal.done(), steps);

  // Zooming inside the viewport changes its scale. The points on paper have to move with the
  // picture, while the texts keep the lengths of the model.
  type({L"mspace", L"zoom 0.5x", L"pspace", L"zoom e"});
  expectPoint(last<KxDbAlignedDimension>().xLine2Point(), onPaper(60));
  EXPECT_EQ(std::wstring(last<KxDbAlignedDimension>().measurementText().view()), L"40.00");
  EXPECT_EQ(std::wstring(last<KxDbRadialDimension>().measurementText().view()), L"R13.70");
}

TEST_F(DamageTest, AViewportThatShowsNothingForAWhile) {
  measureOnPaper();
  const auto& dimension = last<KxDbAlignedDimension>();
  const KxDbObjectId viewport = last<KxDbViewport>().objectId();
  // Plain copies, because the reference to the dimension shows its later state.
  const double height = last<KxDbViewport>().viewHeight(), factor = dimension.dimlfac();
  const KxGePoint3d before = dimension.xLine2Point();
  // The height is set without a command, so a zoom that is given up follows, to let the dimensions
  // react.
  const auto showHeight = [&](double shown) {
    KxDbObjectPointer<KxDbViewport>(viewport, KxDb::kForWrite)->setViewHeight(shown);
    type({L"zoom", L"!esc"});
    EXPECT_EQ(following(dimension), 3);
  };
  // A height of 0 gives no usable scale. Point and factor must stay as they were until the
  // viewport shows something again.
  showHeight(0);
  expectPoint(dimension.xLine2Point(), before);
  EXPECT_EQ(dimension.dimlfac(), factor);
  showHeight(height / 2);
  expectPoint(dimension.xLine2Point(), onPaper(60));
  // Half the height shows the model twice as large on paper, so the factor that leads back to
  // model lengths is halved.
  EXPECT_NEAR(dimension.dimlfac(), factor / 2, 1e-9);
}

// The user's own factor stays beside that of the viewport, whatever its scale becomes.
TEST_F(DamageTest, ADimensionOnPaperKeepsItsOwnFactor) {
  type({L"line 20,20 60,20", L"", L"layout", L"mview 10,10 110,90"});
  const auto& viewport = last<KxDbViewport>();
  const KxDbObjectPointer<KxDbBlockTableRecord> model(open().modelSpaceId());
  type({L"dimaligned 20,20 60,20 50,50"});
  const KxDbObjectId id = last<KxDbAlignedDimension>().objectId();
  // The path names the viewport first and then the line in the model, so the point is followed
  // through the viewport.
  attachPoint(
      id, 0,
      snapTo(KxDbFullSubentPath({viewport.objectId(), model->entityIds()[0]}), KxDb::kOsModeStart, {}));
  {
    const KxDbObjectPointer<KxDbDimension> dimension(id, KxDb::kForWrite);
    const auto set = [&](const wchar_t* name, double factor) {
      dimension->setXData(name, {{.code = KxDbXDataItem::kReal, .real = factor}});
    };
    set(L"ACAD_DIMASSOC_OVERRIDDEN_DIMLFAC", 9);
    set(L"ACAD_DIMASSOC_CALC_DIMLFAC", -2);
    set(L"ACAD_DIMASSOC_DIMLFAC", -6);
  }
  // The second round starts from what the first one stored, so a share that is lost or applied
  // twice shows up here.
  for (int i = 0; i < 2; ++i) {
    type({L"mspace", L"zoom 0.5x", L"pspace", L"zoom e"});
    EXPECT_NEAR(last<KxDbAlignedDimension>().dimlfac(), -3 / viewport.customScale(), 1e-9);
  }
}

class BreaksTest : public DimensionTest {
 protected:
  static constexpr const wchar_t* kRecompute = L"recompute breaks of multileader";

  void addBreak(KxDbObjectId dimensionId, KxDbObjectId across) {
    const KxDbObjectPointer<KxDbEntity> dimension(dimensionId, KxDb::kForWrite);
    dimension->createExtensionDictionary();
    const KxDbObjectPointer<KxDbDictionary> dictionary(dimension->extensionDictionary(), KxDb::kForWrite);
    // Stays null if there is no break data yet, and a new record is made. A second break of the
    // same dimension joins the record already there.
    KxDbObjectId present;
    dictionary->getAt(kKxDbBreakDataName, present);
    KxDbObjectPointer<KxDbBreakData> data(present, KxDb::kForWrite);
    if (!data) {
      data = KxDbObjectPointer<KxDbBreakData>(new KxDbBreakData);
      dictionary->setAt(kKxDbBreakDataName, data.get());
      data->setDimObjId(dimensionId);
    }
    data->addBreakPointRef(KxDbBreakPointRef(KxDbFullSubentPath({across})));
    // The crossing object names the break data as its reactor. Without this, moving or erasing it
    // wouldn't reach the breaks.
    KxDbObjectPointer<KxDbEntity>(across, KxDb::kForWrite)->addPersistentReactor(data->objectId());
  }
};

TEST_F(BreaksTest, GoWithTheObjectsThatCross) {
  type({L"line 30,0 30,60", L"", L"line 40,0 40,60", L"", L"mleader 20,20", L"", L"80,20", L"note"});
  const KxDbObjectPointer<KxDbBlockTableRecord> space(open().currentSpaceId());
  const KxArray<KxDbObjectId> ids = space->entityIds();
  const auto& leader = last<KxDbMLeader>();
  addBreak(leader.objectId(), ids[0]);
  addBreak(leader.objectId(), ids[1]);
  const std::wstring calls = callsOf({L"move 30,50", L"", L"0,0 2,0"});
  EXPECT_NE(calls.find(kRecompute), std::wstring::npos) << text::toUtf8(calls + shown());
  // The line now stands at x = 32, and a move that is given up must not recompute anything.
  EXPECT_EQ(callsOf({L"move 32,50", L"", L"!esc"}).find(kRecompute), std::wstring::npos);
  const KxDbObjectId dictionary = leader.extensionDictionary();
  type({L"erase 32,50", L""});
  KxDbObjectId data;
  liveObject<KxDbDictionary>(dictionary)->getAt(kKxDbBreakDataName, data);
  ASSERT_TRUE(liveObject<KxDbBreakData>(data));
  // One of two crossing lines is gone, so the data stays with the other. When that goes too, the
  // empty data and its dictionary are erased with it.
  EXPECT_EQ(liveObject<KxDbBreakData>(data)->getBreakPointRef().length(), 1);
  type({L"erase 40,50", L""});
  EXPECT_TRUE(data.isErased());
  EXPECT_TRUE(dictionary.isErased());
}

TEST_F(BreaksTest, StayWhenTheDimensionFollowsNothingAnyMore) {
  type({L"line 30,0 30,60", L"", L"line 20,20 60,20", L"", L"dimaligned 20,20 60,20 40,30"});
  const KxDbObjectPointer<KxDbBlockTableRecord> space(open().currentSpaceId());
  const auto& dimension = last<KxDbAlignedDimension>();
  addBreak(dimension.objectId(), space->entityIds()[0]);
  // Erases the measured line, not the crossing one. The association leaves the dictionary, but the
  // dictionary itself has to stay for the breaks.
  type({L"erase 50,20", L""});
  const KxArray<KxDbDictionaryEntry> left =
      liveObject<KxDbDictionary>(dimension.extensionDictionary())->entries();
  ASSERT_EQ(left.length(), 1);
  EXPECT_EQ(left[0].name, kKxDbBreakDataName);
}

// The first change comes before a command that the user gives up, the second one after it.
TEST_F(BreaksTest, ARoutineOfCommandsLosesNothing) {
  type({L"line 30,0 30,60", L"", L"dimaligned 30,0 30,60 10,30", L"mleader 20,20", L"", L"80,20", L"note"});
  const KxDbObjectId line = last<KxDbLine>().objectId();
  addBreak(last<KxDbMLeader>().objectId(), line);
  const auto announce = [&](void (KxEditorReactor::*event)()) {
    host.editor.reactors.walk([&](KxEditorReactor* reactor) { (reactor->*event)(); });
  };
  // Changes the line directly, with no command around it, as a routine would.
  const auto move = [&] {
    const KxGeMatrix3d aside = KxGeMatrix3d::translation({2, 0, 0});
    KxDbObjectPointer<KxDbLine>(line, KxDb::kForWrite)->transformBy(aside);
  };
  announce(&KxEditorReactor::onLispStart);
  move();
  EXPECT_NE(callsOf({L"zoom", L"!esc"}).find(kRecompute), std::wstring::npos);
  expectPoint(last<KxDbAlignedDimension>().xLine1Point(), {32, 0, 0});
  move();
  // No command follows the second move, so the end of the routine itself must bring the dimension
  // from 32 to 34.
  announce(&KxEditorReactor::onLispEnd);
  expectPoint(last<KxDbAlignedDimension>().xLine1Point(), {34, 0, 0});
}

}  // namespace
