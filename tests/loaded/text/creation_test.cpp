/*
 * Creates single-line and multiline texts by command and checks the place, size and spacing they
 * get. -mtext and -text take their lines at prompts, while mtext and text normally open an editor
 * in the drawing. Each answer goes to whatever prompt comes next, so a refused answer is followed
 * in the list by one that is taken. Some tests rely on the last line as state: an empty answer for
 * the start point goes on from it, at a distance of 5/3 of its height.
 */
#include <cmath>

#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "kxdb/block.h"
#include "kxdb/layer.h"
#include "kxdb/mtext.h"
#include "kxdb/text.h"
#include "kxdb/text_style.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "tests/support/command_test.h"

namespace {

class TextCreation : public CommandTest {
 protected:
  KxDbObjectId addLayer(const wchar_t* name) {
    const KxDbObjectPointer<KxDbLayerTable> layers(drawing.database->symbolTableId(KxDbLayerTable::desc()),
                                                   KxDb::kForWrite);
    const KxDbObjectPointer<KxDbLayerTableRecord> layer(new KxDbLayerTableRecord);
    layer->setName(name);
    layers->add(layer.get());
    return layer->objectId();
  }

  void expectPoint(const KxGePoint3d& point, const KxGePoint3d& expected) {
    EXPECT_TRUE(point.isEqualTo(expected, {1e-6, 1e-6})) << point.x << "," << point.y << "," << point.z;
  }
};

TEST_F(TextCreation, PutsAMultilineTextIntoTheFrameThatWasDrawn) {
  const struct {
    const wchar_t* justification;
    KxGePoint3d location;
  } cases[] = {{L"TL", {10, 40, 0}}, {L"TC", {25, 40, 0}}, {L"TR", {40, 40, 0}},
               {L"ML", {10, 30, 0}}, {L"MC", {25, 30, 0}}, {L"BR", {40, 20, 0}}};
  // The frame spans 10 to 40 in x and 20 to 40 in y, so its width is 30 and its middle (25, 30).
  // Drawn from either corner, it must give the same place.
  for (const auto& c : cases)
    for (const auto& corners : {std::pair(L"10,40", L"40,20"), std::pair(L"40,20", L"10,40")}) {
      type(
          {L"-mtext", corners.first, L"j", c.justification, L"h", L"2", corners.second, L"one", L"two", L""});
      const auto text = newest<KxDbMText>();
      ASSERT_TRUE(text);
      expectPoint(text->location(), c.location);
      EXPECT_DOUBLE_EQ(text->width(), 30);
      EXPECT_DOUBLE_EQ(text->textHeight(), 2);
      EXPECT_EQ(text->contents(), L"one\\Ptwo");
    }
}

TEST_F(TextCreation, GivesAFlatFrameItsWidthAndTurnsTheTextWithItsFrame) {
  type({L"-mtext", L"10,10", L"@50,0", L"flat", L""});
  EXPECT_DOUBLE_EQ(newest<KxDbMText>()->width(), 50);
  // Turned by 90 degrees, the text runs along y, so its width is the 30 from y = 10 to 40 and not
  // the 10 along x.
  type({L"-mtext", L"10,10", L"r", L"90", L"0,40", L"turned", L""});
  const auto turned = newest<KxDbMText>();
  EXPECT_NEAR(turned->rotation(), M_PI / 2, 1e-9);
  EXPECT_NEAR(turned->width(), 30, 1e-6);
}

TEST_F(TextCreation, TakesLineSpacingsAsFactorsAndDistances) {
  type({L"-mtext", L"0,0", L"h", L"3", L"l", L"e", L"99x", L"abc", L"2x", L"10,-10", L"x", L""});
  auto text = newest<KxDbMText>();
  EXPECT_DOUBLE_EQ(text->lineSpacingFactor(), 2);
  EXPECT_EQ(text->lineSpacingStyle(), 2);
  // A distance becomes a factor: one line at height 3 is 3 * 5 / 3 = 5, so 10 is a factor of 2.
  type({L"-mtext", L"0,0", L"h", L"3", L"l", L"", L"10", L"10,-10", L"x", L""});
  EXPECT_DOUBLE_EQ(newest<KxDbMText>()->lineSpacingFactor(), 2) << "5 drawing units are one line";
}

TEST_F(TextCreation, KeepsTheLineSpacingThatIsShown) {
  type({L"-mtext", L"0,0", L"l", L"e", L"2x", L"l", L"", L"", L"10,-10", L"x", L""});
  EXPECT_EQ(newest<KxDbMText>()->lineSpacingStyle(), 2);
  EXPECT_DOUBLE_EQ(newest<KxDbMText>()->lineSpacingFactor(), 2);
}

TEST_F(TextCreation, TakesLinesOfAnyLength) {
  const std::wstring line(5000, L'x');
  type({L"-mtext", L"0,0", L"10,-10", L"one", line.c_str(), L""});
  EXPECT_EQ(newest<KxDbMText>()->contents(), L"one\\P" + line);
  type({L"-text", L"0,0", L"2", L"0", line.c_str()});
  EXPECT_EQ(newest<KxDbText>()->textString(), line);
}

TEST_F(TextCreation, SaysWhenTheDrawingDoesNotTakeAText) {
  {
    // Holding the space open for writing keeps both commands from adding to it. The inner scope
    // lets go of it before entityCount() looks.
    const KxDbObjectPointer<KxDbBlockTableRecord> busy(drawing.database->currentSpaceId(), KxDb::kForWrite);
    type({L"-text", L"0,0", L"2", L"0", L"line", L"-mtext", L"0,0", L"9,9", L"lines", L""});
  }
  EXPECT_EQ(entityCount(), 0);
  const std::size_t first = shown().find(L"The text can't be added");
  // The second search starts behind the first hit, as each of the two commands has to say it.
  // Without a first hit, npos + 1 wraps to 0 and this search fails too.
  EXPECT_NE(shown().find(L"The text can't be added", first + 1), std::wstring::npos) << shown();
}

TEST_F(TextCreation, MakesTheColumnsThatWereAskedFor) {
  type({L"-mtext", L"0,0", L"c", L"s", L"100", L"1", L"3", L"5", L"40", L"x", L""});
  auto text = newest<KxDbMText>();
  EXPECT_EQ(text->getColumnType(), KxDbMText::kStaticColumns);
  EXPECT_EQ(text->getColumnCount(), 3);
  // Two gaps of 5 between three columns leave (100 - 10) / 3 = 30 for each.
  EXPECT_DOUBLE_EQ(text->getColumnWidth(), 30);
  type({L"-mtext", L"0,0", L"w", L"25", L"x", L""});
  text = newest<KxDbMText>();
  EXPECT_EQ(text->getColumnType(), KxDbMText::kNoColumns);
  EXPECT_DOUBLE_EQ(text->width(), 25);
}

TEST_F(TextCreation, CancelledMakesNothing) {
  for (const wchar_t* option : {L"h", L"j", L"l", L"r", L"s", L"w", L"c"})
    type({L"-mtext", L"0,0", option, L"!esc"});
  type({L"-mtext", L"!esc"});
  type({L"-mtext", L"0,0", L"9,9", L"typed", L"!esc"});
  type({L"text", L"0,0", L"!esc"});
  EXPECT_EQ(entityCount(), 0);
}

TEST_F(TextCreation, LetsTheUserTypeAMultilineTextInItsFrame) {
  type({L"mtext", L"10,40", L"60,20", L"typed", L"!key ctrl+enter"});
  EXPECT_EQ(newest<KxDbMText>()->contents(), L"typed");
  type({L"mtext", L"10,40", L"60,20", L"!key ctrl+enter"});
  EXPECT_EQ(entityCount(), 1) << "nothing was typed";
  type({L"mtedit", L"!pick 12,38", L"!key end", L" on", L"!key ctrl+enter", L"list last", L""});
  EXPECT_NE(shown().find(L"typed on"), std::wstring::npos) << text::toUtf8(shown());
  // The line runs through the picked point and is newer, yet the edit has to go to the text.
  // Erasing the line makes the text the newest entity again.
  type({L"line 0,38 40,38", L"", L"mtedit", L"!pick 12,38", L"!key end", L" top", L"!key ctrl+enter"});
  type({L"erase last", L""});
  EXPECT_EQ(newest<KxDbMText>()->contents(), L"typed on top") << "below a line";
}

TEST_F(TextCreation, JustifiesLinesAndGoesOnBelowTheLastOne) {
  type({L"-text", L"j", L"mc", L"50,50", L"3", L"0", L"first"});
  {
    const auto first = newest<KxDbText>();
    EXPECT_EQ(first->horizontalMode(), KxDbText::kCentre);
    EXPECT_EQ(first->verticalMode(), KxDbText::kVerticalMiddle);
    expectPoint(first->alignmentPoint(), {50, 50, 0});
  }
  type({L"list last", L""});
  EXPECT_NE(shown().find(L"  justification middle centre\n"), std::wstring::npos) << shown();
  const KxDbObjectId other = addLayer(L"Other");
  drawing.database->setClayer(other);
  // Enter takes the place, justification and height from the first line: 50 - 3 * 5 / 3 = 45. The
  // layer is the current one, not that of the first line.
  type({L"-text", L"", L"second"});
  const auto second = newest<KxDbText>();
  EXPECT_EQ(second->textString(), L"second");
  EXPECT_EQ(second->layerId(), other);
  expectPoint(second->alignmentPoint(), {50, 45, 0});
}

TEST_F(TextCreation, GoesOnOnlyBelowALineThatIsThere) {
  type({L"-text", L"", L"50,50", L"3", L"90", L"first"});
  EXPECT_EQ(entityCount(), 1) << "Enter is no start point without a last line";
  // Each pair takes away the last line, by erasing or by undo, so Enter is refused and 20,20
  // answers the same prompt. In the second round an older line still stands at 20,20, but it isn't
  // gone on from either: that would put the new one at y = 15.
  for (const auto& gone : {std::pair(L"erase last", L""), {L"-text 10,10 3 0 wrong", L"u"}}) {
    type({gone.first, gone.second, L"-text", L"", L"20,20", L"3", L"0", L"second"});
    expectPoint(newest<KxDbText>()->position(), {20, 20, 0});
  }
}

TEST_F(TextCreation, LeavesOutALineThatAScriptHasEmpty) {
  // The blank line after the angle is an empty text: nothing is added, yet its place counts. The
  // second text command goes on from there with Enter, at y = 10 - 5 = 5.
  host.machine.files.replace(L"C:\\lines.scr", "text\n10,10\n3\n0\n\ntext\n\nsecond\n");
  type({L"script", L"lines", L""});
  ASSERT_EQ(entityCount(), 1);
  expectPoint(newest<KxDbText>()->position(), {10, 5, 0});
}

TEST_F(TextCreation, GoesOnUpwardsWhenTextStandsOnItsHead) {
  KxDbObjectPointer<KxDbTextStyleTableRecord>(drawing.database->textstyle(), KxDb::kForWrite)
      ->setFlagBits(KxDbTextStyleTableRecord::kUpsideDown);
  // Upside down, the next line goes above: 10 + 5 = 15.
  type({L"-text", L"j", L"r", L"10,10", L"3", L"0", L"first", L"-text", L"", L"second"});
  expectPoint(newest<KxDbText>()->alignmentPoint(), {10, 15, 0});
}

TEST_F(TextCreation, AsksForBothEndsOfAlignedText) {
  // The second 10,10 is the start point again and gives no direction, so it is refused and 40,50
  // becomes the end.
  type({L"-text", L"j", L"a", L"10,10", L"10,10", L"40,50", L"aligned"});
  const auto line = newest<KxDbText>();
  ASSERT_TRUE(line);
  EXPECT_EQ(line->horizontalMode(), KxDbText::kAligned);
  expectPoint(line->alignmentPoint(), {40, 50, 0});
}

TEST_F(TextCreation, TypesLinesWhereTheyStandOrOnTheCommandLine) {
  type({L"text", L"10,10", L"2", L"0", L"first", L"second", L""});
  EXPECT_EQ(entityCount(), 2);
  host.variables.set(L"TEXTED", short{1});
  type({L"dtext", L"10,40", L"2", L"0", L"third", L"fourth", L""});
  EXPECT_EQ(entityCount(), 4);
  expectPoint(newest<KxDbText>()->position(), {10, 40 - 10.0 / 3, 0});
}

}  // namespace
