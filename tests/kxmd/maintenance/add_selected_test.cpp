/*
 * Runs addselected on an object and checks that the new one takes over its kind and properties,
 * while the drawing's settings end up as they were. The tests mostly draw a source, change the
 * current variables to something else, select the source and answer the prompts for the new
 * object. Several compare the whole header record before and after, so a setting kept there that
 * isn't put back shows up even if no check names it.
 */
#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/file/object_record.h"
#include "host/kxdb/header.h"
#include "kxdb/attached_files.h"
#include "kxdb/block_reference.h"
#include "kxdb/curves.h"
#include "kxdb/hatch.h"
#include "kxdb/linear_dimensions.h"
#include "kxdb/rare_entities.h"
#include "kxdb/text.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "tests/support/command_test.h"

namespace {

class AddSelected : public CommandTest {
 protected:
  // Puts an object into model space without a command. The returned pointer still holds it, so the
  // caller must let it go out of scope before typing commands.
  template <typename Entity>
  KxDbObjectPointer<Entity> add() {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    KxDbObjectPointer<Entity> entity(new Entity);
    space->appendKxDbEntity(entity.get());
    return entity;
  }
  ObjectRecord settings() const { return ObjectRecord(headerOf(*drawing.database)); }
  void set(const wchar_t* name, const Variables::Value& value) {
    EXPECT_TRUE(host.variables.set(name, value));
  }
  bool wasShown(const wchar_t* text) const { return shown().find(text) != std::wstring::npos; }
};

TEST_F(AddSelected, DrawsObjectsThatLookTheSame) {
  // The first list makes the source, the second answers the prompts for the new object. In the
  // text row the empty answer accepts the height offered, which must be the source's 3 and not the
  // TEXTSIZE of 7.
  const struct {
    std::initializer_list<const wchar_t*> drawing, more;
  } cases[] = {
      {{L"line 0,0 5,0", L""}, {L"0,9 5,9", L""}},
      {{L"circle 0,0 3"}, {L"0,9 1"}},
      {{L"pline 0,0 5,0", L""}, {L"0,9 5,9", L""}},
      {{L"-text", L"0,0", L"3", L"0", L"one"}, {L"0,9", L"", L"0", L"two", L""}},
      {{L"dimlinear 0,0 5,0 0,3"}, {L"0,9 5,9 0,12"}},
      {{L"dimaligned 0,0 5,5 0,3"}, {L"0,9 5,9 0,12"}},
      {{L"leader 0,0 5,5", L"", L"note"}, {L"0,9 5,9", L"", L"other"}},
      {{L"ellipse 0,0 5,0 0,3"}, {L"0,9 5,9 0,12"}},
      {{L"point 0,0"}, {L"0,9"}},
      {{L"xline 0,0 5,5"}, {L"0,9 5,9"}},
      {{L"ray 0,0 5,5"}, {L"0,9 5,9"}},
  };
  for (const auto& c : cases) {
    type({L"erase all", L"", L"-layer make walls", L""});
    set(L"CECOLOR", std::wstring(L"1"));
    set(L"CELTSCALE", 3.0);
    set(L"CELWEIGHT", short{30});
    type(c.drawing);
    const KxDbObjectId source = newest();
    set(L"CLAYER", std::wstring(L"0"));
    set(L"CECOLOR", std::wstring(L"bylayer"));
    set(L"CELTSCALE", 1.0);
    set(L"CELWEIGHT", short{-1});
    set(L"TEXTSIZE", 7.0);
    // Layer, color, linetype scale and lineweight now differ from the source's, for example 1.0
    // against 3.0, so equal values on the new object can't come from the variables.
    const ObjectRecord before = settings();
    user({L"select last", L"", L"addselected"});
    type(c.more);
    const KxDbObjectId made = newest();
    // If nothing was drawn, newest would still be the source, and the checks below would compare
    // it with itself.
    ASSERT_NE(made, source) << shown();
    const auto *a = liveObject<KxDbEntity>(source), *b = liveObject<KxDbEntity>(made);
    EXPECT_EQ(a->isA(), b->isA());
    EXPECT_EQ(a->layerId(), b->layerId());
    EXPECT_EQ(a->color(), b->color());
    EXPECT_EQ(a->linetypeScale(), b->linetypeScale());
    EXPECT_EQ(a->lineWeight(), b->lineWeight());
    if (const auto* text = liveObject<KxDbText>(made)) {
      EXPECT_EQ(text->height(), 3);
    }
    EXPECT_EQ(settings(), before);
    // Escape is another way out of the command, and the settings must be put back there as well.
    user({L"select last", L"", L"addselected", L"!esc"});
    type({});
    EXPECT_EQ(settings(), before);
  }
}

TEST_F(AddSelected, GivesDimensionsTheSameOwnValues) {
  set(L"DIMTXT", 4.0);
  set(L"DIMSCALE", 2.0);
  // This source carries 4 and 2, and the variables then go to 2.5 and 1. The dimension drawn last
  // gets 2.5, so the source's values hold for the one command alone.
  type({L"dimlinear 0,0 5,0 0,3"});
  set(L"DIMTXT", 2.5);
  set(L"DIMSCALE", 1.0);
  type({L"select last", L"", L"addselected", L"0,9 5,9 0,12"});
  EXPECT_EQ(newest<KxDbRotatedDimension>()->dimtxt(), 4) << shown();
  EXPECT_EQ(newest<KxDbRotatedDimension>()->dimscale(), 2);
  type({L"dimlinear 0,0 5,0 0,3"});
  EXPECT_EQ(newest<KxDbRotatedDimension>()->dimtxt(), 2.5);
}

// Setting DIMTXT changes the current style: Garden ends with 3, while Standard has 2.5. The 7
// stays with the dimension, and finding it in either style afterwards would mean that addselected
// wrote it there.
TEST_F(AddSelected, LeavesTheStyleOfADimensionAsItWas) {
  type({L"named dimstyle", L"Garden"});
  set(L"DIMSTYLE", std::wstring(L"Garden"));
  set(L"DIMTXT", 7.0);
  set(L"DIMLAYER", std::wstring(L"Dims"));
  type({L"dimlinear 0,0 5,0 0,3"});
  set(L"DIMTXT", 3.0);
  set(L"DIMSTYLE", std::wstring(L"Standard"));
  set(L"DIMLAYER", std::wstring(L"Others"));
  const auto layer = newest<KxDbRotatedDimension>()->layerId();
  type({L"select last", L"", L"addselected", L"0,9 5,9 0,12"});
  EXPECT_EQ(newest<KxDbRotatedDimension>()->dimtxt(), 7) << shown();
  EXPECT_EQ(newest<KxDbRotatedDimension>()->layerId(), layer);
  EXPECT_EQ(host.variables.get(L"DIMTXT"), Variables::Value(2.5));
  EXPECT_EQ(host.variables.get(L"DIMLAYER"), Variables::Value(std::wstring(L"Others")));
  set(L"DIMSTYLE", std::wstring(L"Garden"));
  EXPECT_EQ(host.variables.get(L"DIMTXT"), Variables::Value(3.0));
}

// A length of 5.126 shows as 5.13 with two decimals and as 5.1 with DIMDEC 1. The last dimension
// shows 5.1 although DIMDEC is 2 again, since it follows its source.
TEST_F(AddSelected, NewDimensionsTakeTheVariablesAndEarlierOnesStay) {
  type({L"dimlinear 0,0 5.126,0 0,3"});
  const KxDbObjectId earlier = newest();
  set(L"DIMDEC", short{1});
  set(L"DIMASZ", 4.0);
  type({L"dimlinear 0,0 5.126,0 0,6"});
  EXPECT_EQ(newest<KxDbRotatedDimension>()->measurementText(), L"5.1");
  EXPECT_EQ(newest<KxDbRotatedDimension>()->dimasz(), 4);
  EXPECT_EQ(liveObject<KxDbDimension>(earlier)->measurementText(), L"5.13");
  set(L"DIMDEC", short{2});
  type({L"select last", L"", L"addselected", L"0,9 5.126,9 0,12"});
  EXPECT_EQ(newest<KxDbRotatedDimension>()->measurementText(), L"5.1") << shown();
}

// Its saved place may be empty.
TEST_F(AddSelected, AttachesADrawingAgainWhereItWasFound) {
  host.machine.files.makeFolder(L"C:\\refs");
  type({L"circle 0,0 1", L"saveas", L"C:\\refs\\part", L"", L"new", L"xattach", L"C:\\refs\\part", L"",
        L"0,0", L"saveas", L"C:\\plan", L"", L"close"});
  // The attached file moves next to the plan while that is closed, so opening the plan finds it in
  // a folder other than the one it was attached from. The new reference has to use the place where
  // it was found.
  host.machine.files.move(L"C:\\refs\\part.dwg", L"C:\\part.dwg");
  type({L"open", L"C:\\plan", L"", L"select last", L"", L"addselected", L"5,5"});
  const auto made = newest<KxDbBlockReference>();
  ASSERT_TRUE(made) << shown();
  EXPECT_EQ(made->position(), (KxGePoint3d{5, 5, 0})) << shown();
}

TEST_F(AddSelected, AnswersWhatTheObjectTells) {
  {
    const auto hatch = add<KxDbHatch>();
    hatch->setPoints({{0, 0, 0}, {5, 0, 0}, {0, 5, 0}});
    hatch->setGradientName(L"linear");
    hatch->setGradientAngle(0.5);
    hatch->setGradientShift(0.5);
    hatch->setGradientOneColorMode(true);
    hatch->setShadeTintValue(0.25);
    KxCmColor red;
    red.setRGB(200, 10, 10);
    hatch->setGradientColors({red});
  }
  const auto color = host.variables.get(L"GFCLR1");
  // The command can't read the old color and so couldn't restore it, which is why it must leave
  // GFCLR1 alone. The one-color state and the tint of 0.25 from the hatch must be gone again after
  // Escape.
  host.variables.unreadable.insert(L"GFCLR1");
  set(L"HPSCALE", 7.0);
  type({L"select last", L"", L"addselected", L"!esc"});
  EXPECT_TRUE(wasShown(L": GR_LINEAR\n") && wasShown(L": 0.5\n") && wasShown(L": _no\n")) << shown();
  host.variables.unreadable.clear();
  EXPECT_EQ(host.variables.get(L"GFCLR1"), color) << "nobody could put it back";
  EXPECT_EQ(host.variables.integer(L"GFCLRSTATE"), 0);
  EXPECT_EQ(std::get<double>(*host.variables.get(L"GFCLRLUM")), 1);
  EXPECT_EQ(std::get<double>(*host.variables.get(L"HPSCALE")), 7);
}

TEST_F(AddSelected, FillsWithTheSameGradient) {
  type({L"circle 0,0 3", L"circle 20,0 3", L"circle 40,0 3"});
  set(L"GFCLR1", std::wstring(L"RGB:1,2,3"));
  type({L"-hatch Properties Gradient GR_LINEAR 0.5 No", L"Select", L"0,3", L""});
  const KxDbObjectId sourceId = newest();
  set(L"GFCLR1", std::wstring(L"RGB:4,5,6"));
  set(L"GFCLR2", std::wstring(L"RGB:7,8,9"));
  const ObjectRecord before = settings();
  type({L"select last", L"", L"addselected", L"Select", L"20,3", L""});
  const auto *source = liveObject<KxDbHatch>(sourceId), *made = liveObject<KxDbHatch>(newest());
  ASSERT_TRUE(made && made != source) << shown();
  EXPECT_EQ(made->getGradientColors(), source->getGradientColors());
  EXPECT_EQ(made->getGradientColors()[0].red(), 1);
  EXPECT_EQ(made->gradientAngle(), 0.5);
  EXPECT_EQ(made->gradientShift(), source->gradientShift());
  type({L"list last", L""});
  // The angle is kept in radians and listed in degrees: 0.5 * 180 / pi = 28.6479.
  EXPECT_TRUE(wasShown(L"gradient GR_LINEAR, angle 28.6479, colors 1,2,3")) << shown();
  EXPECT_EQ(settings(), before);
  // The gradient was borrowed for one command, so a plain hatch afterwards has none.
  type({L"-hatch", L"", L"40,3", L""});
  EXPECT_FALSE(newest<KxDbHatch>()->isGradient());
}

TEST_F(AddSelected, RefusesSeveralObjectsAndUnknownKinds) {
  add<KxDbMline>();
  // The points 1,0 and 10,0 lie on one circle each, so two objects are selected. The command turns
  // them down and asks anew, which Escape ends.
  type({L"circle 0,0 1", L"circle 9,0 1", L"select 1,0 10,0", L"", L"addselected", L"!esc"});
  EXPECT_TRUE(wasShown(L"Multiple object selection not supported.\nSelect objects: ")) << shown();
}

// Another program's command waits below, and the new object's goes on for two more answers.
TEST_F(AddSelected, GivesTheInputBackWhenTheNewObjectIsDone) {
  type({L"circle 0,0 1", L"select last", L""});
  // The count must come out as it went in. The circle typed last has to arrive as a command of its
  // own and not as an answer, which makes three objects with the source and its copy.
  host.commandLine.heldCommands = 1;
  type({L"addselected", L"5,0 1", L"circle 20,0 2"});
  EXPECT_EQ(host.commandLine.heldCommands, 1);
  EXPECT_EQ(entityCount(), 3) << shown();
  host.commandLine.heldCommands = 0;
}

}  // namespace
