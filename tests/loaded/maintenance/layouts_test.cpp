/*
 * Moves objects between model and paper and exports sheets as drawings, and checks that sizes and
 * dimension texts come out as the sheet shows them. The fixture sets up a line, its dimension and
 * a viewport at half size; the tests add to that by commands and then read the entities of a
 * space. EXPORTLAYOUT answered with yes makes the exported file the current document, so current()
 * means another database afterwards. Tests that go on with the first drawing activate it again.
 */
#include <set>

#include "host/kxcore/documents.h"
#include "host/view/drawing_view.h"
#include "kxdb/annotation.h"
#include "kxdb/block_reference.h"
#include "kxdb/curves.h"
#include "kxdb/database.h"
#include "kxdb/dimension.h"
#include "kxdb/layout.h"
#include "kxdb/leader.h"
#include "kxdb/polyline.h"
#include "kxdb/viewport.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/support/command_test.h"
#include "tests/support/random_numbers.h"

namespace {

// The host's own kind of reference, which other programs don't know.
class AcIdBlockReference : public KxDbBlockReference {
  KXRX_DECLARE(AcIdBlockReference)
};
KXRX_DEFINE(AcIdBlockReference, KxDbBlockReference, L"INSERT")

// A line of 60 with its dimension, seen through a viewport at half its size.
class Sheet : public CommandTest {
 protected:
  // The viewport from 10,10 to 110,60 has its middle at 60,35, and its left edge can be picked at
  // 10,30. At half size the line of 60 is 30 long on paper.
  Sheet() {
    type({L"line 0,0 60,0", L"", L"dimaligned 0,0 60,0 30,10", L"layout", L"mview 10,10 110,60", L"mspace",
          L"zoom", L"0.5xp", L"pspace"});
    host.machine.transcript.clear();
  }

  KxDbDatabase& current() { return *host.documents.current()->database; }
  static KxArray<KxDbObjectId> entities(KxDbObjectId space) {
    return KxDbObjectPointer<KxDbBlockTableRecord>(space)->entityIds();
  }
  // Tries to open each entity as the wanted type, and a pointer of the wrong type is false.
  // Finding none gives a null id, from which dimensionIn() makes an empty text and lineIn() a 0.
  template <typename Entity>
  static KxDbObjectId only(KxDbObjectId space) {
    KxDbObjectId found;
    for (const KxDbObjectId& id : entities(space))
      if (KxDbObjectPointer<Entity>(id)) found = found.isNull() ? id : KxDbObjectId();
    return found;
  }
  // What the only dimension of a space shows, and how large its letters are there.
  static std::wstring dimensionIn(KxDbObjectId space) {
    const KxDbObjectPointer<KxDbDimension> dimension(only<KxDbDimension>(space));
    return dimension ? text::format(L"%s at %g", dimension->shownText(), dimension->dimscale()) : L"";
  }
  static double lineIn(KxDbObjectId space) {
    const KxDbObjectPointer<KxDbLine> line(only<KxDbLine>(space));
    return line ? line->startPoint().distanceTo(line->endPoint()) : 0;
  }
  std::wstring shownBy(std::initializer_list<const wchar_t*> steps) {
    host.machine.transcript.clear();
    type(steps);
    return shown();
  }
};

TEST_F(Sheet, TakesObjectsFromTheModelAndBack) {
  const KxDbObjectId model = current().modelSpaceId(), paper = current().paperSpaceId();
  type({L"mspace", L"chspace", L"all", L""});
  EXPECT_EQ(entities(model).length(), 0);
  EXPECT_NEAR(lineIn(paper), 30, 1e-9);
  // The text still tells the length in the model, although the line is now 30 long; only the size
  // of the letters goes down to 0.5.
  EXPECT_EQ(dimensionIn(paper), L"60.00 at 0.5");
  EXPECT_EQ(current().currentSpaceId(), paper);

  // The viewport stays, and alone it is no choice.
  EXPECT_NE(shownBy({L"chspace", L"10,30", L"", L"all", L""}).find(L"1"), std::wstring::npos);
  EXPECT_NEAR(lineIn(model), 60, 1e-9);
  EXPECT_EQ(dimensionIn(model), L"60.00 at 1");
  // One U must take the whole move back, in both spaces.
  type({L"u"});
  EXPECT_EQ(dimensionIn(paper), L"60.00 at 0.5");
  EXPECT_EQ(entities(model).length(), 0);
  type({L"redo"});
  EXPECT_EQ(dimensionIn(model), L"60.00 at 1");
}

// Together with a dimension of the same line, which stays in the model.
TEST_F(Sheet, TakesLeadersFromWhatTheyPointAt) {
  // The picks are points of the model: 30,10 lies on the dimension line, 75,15 on the leader from
  // 60,0 to 80,20, and -10,10 on the one from 0,0 to -20,20.
  type({L"model", L"leader 60,0 80,20", L"", L"", L"mleader 0,0", L"", L"-20,20 note", L"layout", L"mspace",
        L"chspace", L"30,10", L"75,15", L"-10,10", L""});
  const KxDbObjectId paper = current().paperSpaceId();
  EXPECT_EQ(dimensionIn(paper), L"60.00 at 0.5");
  const KxDbObjectPointer<KxDbLeader> leader(only<KxDbLeader>(paper));
  const KxDbObjectPointer<KxDbMLeader> balloon(only<KxDbMLeader>(paper));
  ASSERT_TRUE(leader && balloon) << shown();
  KxGePoint3d tip;
  balloon->getFirstVertex(balloon->getLeaderLineIndexes(0)[0], tip);
  // The leader spanned 20,20 in the model, which is 10,10 at half size.
  EXPECT_TRUE(leader->vertices()[1].isEqualTo(leader->firstVertex() + KxGeVector3d{10, 10, 0}));
  EXPECT_TRUE(balloon->textLocation().isEqualTo(tip + KxGeVector3d{-10, 10, 0}));
}

TEST_F(Sheet, KeepsLengthsThatCountOnPaperOnly) {
  const KxDbObjectId model = current().modelSpaceId();
  // A negative DIMLFAC counts on paper only, so the dimension reads 60.00 in the model in spite of
  // the 2. The temporary pointer is gone at the end of the statement, before CHSPACE needs the
  // dimension.
  KxDbObjectPointer<KxDbDimension>(only<KxDbDimension>(model), KxDb::kForWrite)->setDimlfac(-2);
  type({L"mspace", L"chspace", L"all", L""});
  EXPECT_EQ(dimensionIn(current().paperSpaceId()), L"60.00 at 0.5");
}

TEST_F(Sheet, LeavesWhereItIsWhatTheUserDoesNotConfirm) {
  const KxDbObjectId model = current().modelSpaceId();
  // Walls is frozen in the viewport, so the line would vanish from sight once it is in the model.
  // The No keeps it on the paper.
  type({L"layer make", L"Walls", L"", L"mspace", L"layer VPFreeze", L"Walls", L"", L"pspace",
        L"line 20,20 30,20", L"", L"chspace", L"20,20", L"", L"No"});
  EXPECT_EQ(entities(model).length(), 2);
  EXPECT_NE(shownBy({L"pspace", L"-layer", L"lock", L"Walls", L"", L"chspace", L"20,20", L""})
                .find(L"1 on a locked layer"),
            std::wstring::npos);
  // With the layer unlocked, an Enter in place of the No lets the line go, and the model has 3
  // entities.
  type({L"-layer", L"unlock", L"Walls", L"", L"chspace", L"20,20", L"", L""});
  EXPECT_EQ(entities(model).length(), 3);
  type({L"u", L"model"});
  EXPECT_NE(shownBy({L"chspace"}).find(L"CHSPACE"), std::wstring::npos);
  EXPECT_EQ(entities(model).length(), 2);
}

TEST_F(Sheet, IsExportedAsItLooks) {
  type({L"line 10,70 110,70", L"", L"save", L"plan", L""});
  // Taken after the save, as the export must leave this mark unchanged.
  const int before = kxdbGetDbmod(&current());
  type({L"exportlayout", L"out", L"", L"!click yes"});
  ASSERT_EQ(host.documents.current()->name, L"C:\\out.dwg");
  const KxDbObjectId model = current().modelSpaceId();
  EXPECT_EQ(dimensionIn(model), L"60.00 at 0.5");
  std::vector<double> lengths;
  for (const KxDbObjectId& id : entities(model))
    if (const KxDbObjectPointer<KxDbLine> line(id); line)
      lengths.push_back(line->startPoint().distanceTo(line->endPoint()));
  // 100 is the line on the paper, taken over as it is; 30 is the line of the model at half size.
  ASSERT_EQ(lengths.size(), 2u);
  EXPECT_NEAR(lengths[0], 100, 1e-9);
  EXPECT_NEAR(lengths[1], 30, 1e-9);
  // The frame of the viewport comes along as a polyline, and its third vertex is the corner
  // opposite to 10,10.
  const KxDbObjectPointer<KxDbPolyline> outline(only<KxDbPolyline>(model));
  ASSERT_TRUE(outline);
  EXPECT_EQ(outline->vertices()[2].point, (KxGePoint2d{110, 60}));

  host.documents.activate(&drawing);
  EXPECT_EQ(kxdbGetDbmod(&current()), before);
  EXPECT_EQ(dimensionIn(current().modelSpaceId()), L"60.00 at 1");
}

// What a viewport is cut along decides what comes through it, and blocks keep their own sizes.
TEST_F(Sheet, IsExportedThroughOutlinesAndWithBlocks) {
  // The new outline is a circle around 70,35 with radius 20, so it is picked at 50,35. The circle
  // at -80,0 belongs to the model and must not come through.
  type({L"mspace", L"block", L"Detail", L"0,0", L"all", L"", L"circle -80,0 5", L"pspace", L"circle 70,35 20",
        L"mview clip", L"", L"10,30", L"", L"50,35"});

  type({L"exportlayout", L"out", L"", L"!click yes"});
  const KxDbObjectId model = current().modelSpaceId();
  EXPECT_FALSE(only<KxDbCircle>(model).isNull());  // that on the paper
  const KxDbObjectPointer<KxDbBlockReference> reference(only<KxDbBlockReference>(model));
  ASSERT_TRUE(reference);
  EXPECT_NEAR(reference->scaleFactors().x, 0.5, 1e-9);
  // The reference carries the 0.5, so the dimension inside the block must not be scaled a second
  // time.
  EXPECT_EQ(dimensionIn(reference->blockTableRecord()), L"60.00 at 1");
}

TEST_F(Sheet, TellsOfBlocksThatOnlyOneOfTheirViewportsBrings) {
  type({L"model", L"erase all", L"", L"circle 30,0 5", L"block", L"Detail", L"30,0", L"all", L"", L"layout",
        L"mview 10,70 110,120", L"mview 10,130 110,180"});
  // Cleared so that the failure below can't stem from the steps before the export.
  host.machine.user.hasFailed = false;
  const std::wstring told = shownBy({L"exportlayout", L"out", L"", L"!click no"});
  EXPECT_NE(told.find(L"有 1 个参照"), std::wstring::npos) << text::toUtf8(told);
  EXPECT_TRUE(host.machine.user.hasFailed);
}

// Of a block that the paper shows whole.
TEST_F(Sheet, IsExportedWithoutPartsThatOnlyAViewportFreezes) {
  type({L"mspace", L"layer make", L"Pipes", L"", L"line 0,-10 60,-10", L"", L"layer set", L"0", L""});
  type({L"dimaligned 0,-10 60,-10 30,-20", L"block", L"Detail", L"0,0", L"all", L""});
  type({L"block", L"House", L"0,0", L"all", L"", L"pspace", L"insert", L"House", L"20,80"});
  type({L"mspace", L"layer VPFreeze", L"Pipes", L"", L"pspace", L"exportlayout", L"out", L"", L"!click yes"});
  std::wstring contents;
  for (const KxDbObjectId& id : entities(current().modelSpaceId())) {
    const KxDbObjectPointer<KxDbBlockReference> house(id);
    if (!house) continue;
    const KxDbObjectPointer<KxDbBlockReference> detail(only<KxDbBlockReference>(house->blockTableRecord()));
    ASSERT_TRUE(detail);
    for (const KxDbObjectId& part : entities(detail->blockTableRecord()))
      contents += KxDbObjectPointer<KxDbEntity>(part)->isA()->dxfName() + std::wstring(L" ");
    contents += L"; ";
  }
  // The House inserted on the paper is whole. The one that came through the viewport lacks the
  // line on Pipes, but keeps that line's dimension, which is on layer 0.
  EXPECT_EQ(contents, L"LINE DIMENSION LINE DIMENSION ; LINE DIMENSION DIMENSION ; ") << shown();
}

// Neither the drawing's own block of that name nor another viewport's need takes its place.
TEST_F(Sheet, IsExportedWithOneBlockForAllViewportsThatFreezeTheSameParts) {
  // The drawing has a block called House (2) already, so an altered copy of House can't simply
  // take that name.
  type({L"mspace", L"erase all", L"", L"zoom c 180,0 500", L"circle 330,18 3", L"block", L"House (2)", L"0,0",
        L"all", L""});
  type({L"layer make", L"Pipes", L"", L"line 300,0 360,0", L"", L"layer set", L"0", L"", L"line 300,9 360,9",
        L"", L"block", L"House", L"300,0", L"c 290,-10 370,12", L"", L"insert", L"House", L"0,0"});
  type({L"zoom c 0,0 60", L"layer VPFreeze", L"Pipes", L"", L"pspace", L"mview 110,10 210,60", L"mspace",
        L"zoom c 330,0 60", L"layer VPFreeze", L"Pipes", L"", L"pspace", L"exportlayout", L"out", L"",
        L"!click yes"});
  std::set<KxDbObjectId> blocks;
  int references = 0, lines = 0, circles = 0;
  for (const KxDbObjectId& id : entities(current().modelSpaceId()))
    if (const KxDbObjectPointer<KxDbBlockReference> reference(id); reference) {
      ++references;
      blocks.insert(reference->blockTableRecord());
    }
  for (const KxDbObjectId& block : blocks)
    for (const KxDbObjectId& part : entities(block)) {
      lines += bool(KxDbObjectPointer<KxDbLine>(part));
      circles += bool(KxDbObjectPointer<KxDbCircle>(part));
    }
  // House comes once through each of the two viewports, and House (2) through the second: 3
  // references. Both of House share one block with a single line, as the line on Pipes is frozen.
  EXPECT_EQ(references, 3) << shown();
  EXPECT_EQ(blocks.size(), 2u);
  EXPECT_EQ(lines, 1);
  EXPECT_EQ(circles, 1);
}

// The outer ones then lie on the edge of the viewport.
TEST_F(Sheet, IsExportedWithAllWallsHoweverItsViewportWasFittedToThem) {
  type({L"model", L"erase all", L"", L"line 0,0 9000,0 9000,6000 0,6000 close", L"zoom e", L"-view save Plan",
        L"layout"});
  int run = 0;
  // The corner 130,90 gives 120 by 80, the same 3 to 2 as the walls of 9000 by 6000, so they can
  // touch all four edges. The other corners give other proportions.
  for (const wchar_t* corner : {L"110,90", L"113.3,61.7", L"80.3,60.9", L"130,90"})
    for (const wchar_t* fit : {L"zoom e", L"zoom a", L"zoom w 0,0 9000,6000", L"-view restore Plan"}) {
      const std::wstring file = text::format(L"out%d", ++run);
      type({L"erase all", L"", L"mview 10,10", corner, L"mspace", fit, L"pspace", L"exportlayout",
            file.c_str(), L"", L"!click yes"});
      // Makes sure that the exported file is open; otherwise the walls of the first drawing would
      // be counted.
      ASSERT_NE(&current(), drawing.database.get()) << shown();
      int walls = 0;
      for (const KxDbObjectId& id : entities(current().modelSpaceId()))
        walls += bool(KxDbObjectPointer<KxDbLine>(id));
      EXPECT_EQ(walls, 4) << text::toUtf8(corner) << " " << text::toUtf8(fit);
      type({L"close"});
      host.documents.activate(&drawing);
    }
}

TEST_F(Sheet, IsExportedWithoutWhatIsHidden) {
  // 50,70 is on the line of the paper, and 30,0 on that of the model. The circle stays in sight
  // and shows that the export isn't simply empty.
  type({L"line 10,70 110,70", L"", L"circle 20,80 5", L"hideobjects 50,70", L"", L"mspace",
        L"hideobjects 30,0", L"", L"pspace"});
  type({L"exportlayout", L"out", L"", L"!click yes"});
  ASSERT_EQ(host.documents.current()->name, L"C:\\out.dwg");
  const KxDbObjectId model = current().modelSpaceId();
  EXPECT_EQ(lineIn(model), 0);
  EXPECT_FALSE(only<KxDbCircle>(model).isNull());
}

TEST_F(Sheet, IsExportedWithPlainReferences) {
  type({L"circle 20,70 2", L"block", L"Mark", L"20,70", L"22,70", L""});
  const KxDbObjectPointer<KxDbBlockReference> own(new AcIdBlockReference);
  own->setBlockTableRecord(
      KxDbObjectPointer<KxDbBlockReference>(only<KxDbBlockReference>(current().paperSpaceId()))
          ->blockTableRecord());
  own->setPosition({50, 70, 0});
  KxDbObjectPointer<KxDbBlockTableRecord>(current().paperSpaceId(), KxDb::kForWrite)
      ->appendKxDbEntity(own.get());
  type({L"exportlayout", L"out", L"", L"!click yes"});
  double places = 0;
  for (const KxDbObjectId& id : entities(current().modelSpaceId()))
    if (const KxDbObjectPointer<KxDbBlockReference> reference(id); reference) {
      EXPECT_EQ(reference->isA(), KxDbBlockReference::desc());
      places += reference->position().x;
    }
  // 20 + 50: both references have arrived, each at its place.
  EXPECT_EQ(places, 70);
}

// The earlier file stays whole, and the user hears of it.
TEST_F(Sheet, ThatCantBeWrittenLeavesTheEarlierFile) {
  host.machine.files.replace(L"C:\\out.dwg", "old");
  host.machine.files.failNth(Files::Operation::Write, 1);
  EXPECT_NE(shownBy({L"exportlayout", L"out", L"", L"!click yes"}).find(L"C:\\out.dwg"), std::wstring::npos);
  std::string kept;
  host.machine.files.read(L"C:\\out.dwg", kept);
  EXPECT_EQ(kept, "old");
}

TEST_F(Sheet, GivesAnnotativeDimensionsTheirSizeOnPaper) {
  {
    const KxDbObjectPointer<KxDbDimension> dimension(only<KxDbDimension>(current().modelSpaceId()),
                                                     KxDb::kForWrite);
    KxDbAnnotativeObjectPE::cast(dimension.get())->setAnnotative(dimension.get(), true);
    dimension->setAnnotationScales({L"1:2"});
  }
  type({L"exportlayout", L"out", L"", L"!click yes"});
  // At scale 1:2 the letters are twice as large in the model, so at half size they come to 1 and
  // not to the 0.5 of a plain dimension.
  EXPECT_EQ(dimensionIn(current().modelSpaceId()), L"60.00 at 1");
}

// Points of the model stand where the camera's axes put them.
TEST_F(Sheet, IsExportedFromAnyDirection) {
  RandomNumbers random;
  const auto number = [&](double from, double to) {
    return std::uniform_real_distribution<double>(from, to)(random);
  };
  type({L"mspace", L"erase", L"all", L"", L"pspace"});
  for (int run = 0; run < 5; ++run) {
    const KxGePoint3d target{number(-50, 50), number(-50, 50), number(-50, 50)};
    // At least 0.2 along z before it is made a unit vector, so it can't be zero and the camera
    // looks down from above.
    const KxGeVector3d direction = KxGeVector3d{number(-1, 1), number(-1, 1), number(0.2, 1)}.normal();
    // The viewport is 50 high on paper: a view height of 100 gives a scale of 0.5.
    const double twist = number(-3, 3), height = number(20, 200), scale = 50 / height;
    const KxGeVector3d plainRight = KxGeVector3d::kZAxis.crossProduct(direction).normal();
    const KxGeVector3d plainUp = direction.crossProduct(plainRight);
    // Turns both axes by the twist. At a quarter turn right becomes -plainUp and up becomes
    // plainRight.
    const KxGeVector3d right = plainRight * std::cos(twist) - plainUp * std::sin(twist),
                       up = plainRight * std::sin(twist) + plainUp * std::cos(twist);
    // The scale is at most 50 / 20 = 2.5, so the centre moves by no more than 12.5 on paper. With
    // its radius of 5 the circle stays within the 25 above and below the middle.
    const KxGeVector3d shift{number(-5, 5), number(-5, 5), 0};
    const KxGePoint3d center = target + right * shift.x + up * shift.y;
    {
      const KxDbObjectPointer<KxDbViewport> viewport(newest(), KxDb::kForWrite);
      viewport->setViewTarget(target);
      viewport->setViewDirection(direction);
      viewport->setTwistAngle(twist);
      viewport->setViewHeight(height);
      viewport->setViewCenter({0, 0});
    }
    auto circle = std::make_unique<KxDbCircle>();
    circle->setCenter(center);
    circle->setRadius(5 / scale);
    circle->setNormal(direction);
    {
      const KxDbObjectPointer<KxDbBlockTableRecord> model(current().modelSpaceId(), KxDb::kForWrite);
      ASSERT_EQ(model->appendKxDbEntity(circle.get()), Kstx::eOk);
    }
    const KxDbObjectId drawn = circle->objectId();
    // The database owns the circle once it is appended, so the unique_ptr gives it up and the
    // circle is only closed. If appending fails, the test returns earlier and the unique_ptr still
    // deletes it.
    circle.release()->close();
    // The viewport and the circle were changed in the database and not by commands, so the view is
    // rebuilt here.
    drawing.view.surface.views.rebuild();
    const std::wstring file = text::format(L"out%d", run);
    const KxString turned = text::format(L"%g", number(0, 360));
    type({L"mspace", L"ucs z", turned, L"pspace", L"exportlayout", file.c_str(), L"", L"!click yes"});
    {
      const KxDbObjectPointer<KxDbCircle> exported(only<KxDbCircle>(current().modelSpaceId()));
      ASSERT_TRUE(exported) << run;
      EXPECT_NEAR(exported->radius(), 5, 1e-6);
      // 60,35 is the middle of the viewport, where the target stands, as the view centre is 0,0.
      EXPECT_NEAR(exported->center().x, 60 + shift.x * scale, 1e-6);
      EXPECT_NEAR(exported->center().y, 35 + shift.y * scale, 1e-6);
    }
    type({L"close"});
    host.documents.activate(&drawing);
    // The next round must find only its own circle.
    KxDbObjectPointer<KxDbEntity>(drawn, KxDb::kForWrite)->erase();
  }
}

// What they measured lies in no model any more.
TEST_F(Sheet, GivesAwayDimensionsThatGoAlongWithWhatIsStretched) {
  // At scale 1 with 30,0 in the middle, the line from 0 to 60 lies at 30 to 90 on paper, at y 35.
  // These are the points that the dimension on the paper is given.
  type({L"mspace", L"erase all", L"", L"line 0,0 60,0", L"", L"zoom c 30,0 1xp", L"pspace",
        L"dimaligned 30,35 90,35 60,20", L"exportlayout", L"out", L"", L"!click yes"});
  ASSERT_EQ(host.documents.current()->name, L"C:\\out.dwg") << shown();
  const KxDbObjectId model = current().modelSpaceId();
  ASSERT_TRUE(dimensionIn(model).starts_with(L"60.00")) << shown();
  // The window from 95,45 to 85,15 holds the right end at 90,35 but not the left one at 30,35. It
  // moves by 7, so both the line and its dimension must come to 67.
  EXPECT_EQ(shownBy({L"stretch 95,45 85,15 0,0 7,0"}).find(L"标注已解除关联。"), std::wstring::npos);
  EXPECT_NEAR(lineIn(model), 67, 1e-9);
  EXPECT_TRUE(dimensionIn(model).starts_with(L"67.00")) << text::toUtf8(dimensionIn(model));
}

}  // namespace
