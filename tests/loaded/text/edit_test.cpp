/*
 * Tests the commands mtext, text, textedit, mtedit and ddedit: what gets stored, what the
 * transcript shows during typing and how edits are undone. A step without "!" is typed and
 * followed by Enter, one with "!type" is only typed. ddedit asks for another object after each
 * edit and needs an empty answer at the end, while textedit and mtedit stop after one here. Many
 * checks search the listings in shown(), where the line break at the end of the wanted text keeps
 * longer contents from matching.
 */
#include "host/kxcore/variables.h"
#include "kxcore/coordinates.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/mtext.h"
#include "kxdb/text.h"
#include "platform/machine/clock.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/support/command_test.h"

namespace {

using TextEdit = CommandTest;

TEST_F(TextEdit, IsOneStepOfTheDrawingsHistory) {
  type({L"mtext", L"10,10", L"90,0", L"!type first", L"!key ctrl+enter"});
  type({L"ddedit", L"last", L"!key end", L"!type  and last", L"!key ctrl+enter", L""});
  type({L"list last", L""});
  EXPECT_NE(shown().find(L"contents: first and last\n"), std::wstring::npos);
  // One u takes back the whole edit, and the next one the text itself.
  type({L"u", L"list last", L""});
  EXPECT_NE(shown().find(L"contents: first\n"), std::wstring::npos);
  type({L"u"});
  EXPECT_EQ(entityCount(), 0);
}

TEST_F(TextEdit, IsSeenWithItsCaretAndSelection) {
  type({L"mtext", L"10,10", L"90,0", L"!type one two", L"!key enter", L"!type three", L"!key shift+home",
        L"!key up", L"!key ctrl+enter"});
  // After the steps the transcript has the text with | for the caret and brackets around what is
  // chosen.
  for (const wchar_t* look :
       {L"  one two|\n", L"  one two\n  three|\n", L"  one two\n  [three]\n", L"  |one two\n"})
    EXPECT_NE(shown().find(look), std::wstring::npos) << look << L"\nisn't in\n" << shown();
}

TEST_F(TextEdit, ShowsItsCaretThoughEachStepTakesLongerThanABlink) {
  std::chrono::steady_clock::time_point now;
  // Each look at the clock is one second later, so a blink is over before the next step. The caret
  // still has to be shown.
  host.machine.clock.realTime = [&] { return now += std::chrono::seconds(1); };
  host.machine.clock.followRealTime();
  type({L"mtext", L"10,10", L"90,0", L"!type one", L"!key enter", L"!paste two", L"!key home",
        L"!key ctrl+enter"});
  for (const wchar_t* look : {L"  |\n", L"  one|\n", L"  one\n  |\n", L"  one\n  two|\n", L"  one\n  |two\n"})
    EXPECT_NE(shown().find(look), std::wstring::npos) << look << L"\nisn't in\n" << shown();
}

TEST_F(TextEdit, MakesALineOfTextForEachThatIsTyped) {
  type({L"text", L"10,10", L"2", L"0", L"first", L"second", L""});
  EXPECT_EQ(entityCount(), 2);
  // The second line stands 2 * 5 / 3 below the first, at about y = 6.67, and is 2 high, so the
  // pick at 7.5 hits it.
  type({L"textedit", L"!pick 10.5,7.5", L"!key end", L" line", L"list last", L""});
  EXPECT_NE(shown().find(L"text: second line\n"), std::wstring::npos);
  type({L"textedit", L"last", L"!key end", L"s", L"list last", L""});
  EXPECT_NE(shown().find(L"text: second lines\n"), std::wstring::npos);
}

// As if they had been typed so at once.
TEST_F(TextEdit, JustifiedLinesStandWhereTheirNewLettersHaveThem) {
  const auto placed = [] {
    const auto text = newest<KxDbText>();
    return std::tuple(text->position().x, text->position().y, text->height(), text->widthFactor());
  };
  // The full text typed at once gives the wanted place; then Abc is lengthened to the same text.
  // Aligned text changes its height and fitted text its width factor, so both are compared along
  // with the position.
  for (const wchar_t* at : {L"center 50,50 5 0", L"right 50,50 5 30", L"tcenter 50,50 5 0",
                            L"middle 50,50 5 0", L"aligned 10,10 50,40", L"fit 10,10 50,40 5"}) {
    const std::wstring command = std::wstring(L"-text justify ") + at;
    type({command.c_str(), L"Abcdefgh"});
    const auto wanted = placed();
    type({command.c_str(), L"Abc"});
    const auto before = placed();
    // If both were the same, the check after the edit would prove nothing.
    EXPECT_NE(before, wanted);
    type({L"ddedit", L"last", L"!key end", L"!type defgh", L"!key enter", L""});
    EXPECT_EQ(newest<KxDbText>()->textString(), L"Abcdefgh");
    EXPECT_EQ(placed(), wanted) << at;
    type({L"u"});
    EXPECT_EQ(placed(), before) << at;
  }
}

TEST_F(TextEdit, LeavesATextThatWasEmptiedAsItWasAndSaysSo) {
  type({L"mtext", L"10,10", L"90,0", L"!type kept", L"!key ctrl+enter", L"-text 10,50 2 0 line"});
  for (const auto& [command, at] : {std::pair(L"textedit", L"!pick 10.5,9.5"),
                                    {L"mtedit", L"!pick 10.5,9.5"},
                                    {L"textedit", L"!pick 10.5,51"}}) {
    // The message of an earlier round must not count, so the search starts here.
    const std::size_t before = shown().size();
    type({command, at, L"!key ctrl+a", L"!key delete", L"!key ctrl+enter"});
    EXPECT_NE(shown().find(L"将保留原来的内容", before), std::wstring::npos) << command << shown();
  }
  type({L"list all", L""});
  EXPECT_NE(shown().find(L"contents: kept\n"), std::wstring::npos);
  EXPECT_NE(shown().find(L"text: line\n"), std::wstring::npos);
}

TEST_F(TextEdit, TakesALineForEachThatIsTyped) {
  type({L"mtext", L"10,10", L"90,0", L"Hello", L"World", L"!type and", L"!type  so on", L"!key ctrl+enter"});
  type({L"list last", L""});
  EXPECT_NE(shown().find(L"contents: Hello\\PWorld\\Pand so on\n"), std::wstring::npos) << shown();
}

TEST_F(TextEdit, TellsAPersonWhatEnterAndEscDo) {
  host.machine.user.typist = Typist::Person;
  const struct {
    std::initializer_list<const wchar_t*> steps;
    const wchar_t *enter, *esc;
  } cases[] = {
      {{L"text", L"10,10", L"2", L"0", L"a", L""}, L"end of the line, an empty line", L"drop the line"},
      {{L"textedit", L"last", L"b"}, L"done", L"leave"},
      {{L"mtext", L"10,10", L"90,0", L"a", L"!key ctrl+enter"}, L"next line", L"leave"},
      {{L"table 0,0 2 2", L"table edit last a1", L"a", L"!key ctrl+enter"}, L"cell below", L"leave"}};
  // The order counts: textedit opens the line that the first case has made. The transcript is
  // cleared so that a hint from an earlier case can't match.
  for (const auto& c : cases) {
    host.machine.transcript.clear();
    type(c.steps);
    EXPECT_NE(shown().find(std::wstring(L"Text (Enter = ") + c.enter), std::wstring::npos) << shown();
    EXPECT_NE(shown().find(std::wstring(L"Esc = ") + c.esc), std::wstring::npos) << shown();
  }
}

// The input runs out while the editor is still open.
TEST_F(TextEdit, IsKeptWhenTheInputEnds) {
  type({L"mtext", L"10,10", L"90,0", L"kept"});
  EXPECT_EQ(entityCount(), 1);
}

TEST_F(TextEdit, IsKeptAsItIsTypedInTheAutomaticCopy) {
  type({L"circle 1,1 1", L"mtext", L"10,10", L"90,0", L"first", L"!key ctrl+enter", L"ddedit", L"last",
        L"!type x", L"!wait 660000", L"!type y", L"!type z", L"!key ctrl+enter", L""});
  KxDbDatabase kept(false);
  ASSERT_EQ(kept.readDwgFile(L"C:\\Recovered\\Drawing1.dwg"), Kstx::eOk);
  const KxArray<KxDbObjectId> ids = KxDbObjectPointer<KxDbBlockTableRecord>(kept.modelSpaceId())->entityIds();
  ASSERT_EQ(ids.length(), 2);
  const KxDbObjectPointer<KxDbMText> text(ids[1]);
  // The circle is ids[0]. x goes in at the start of the text before the wait, y and z after it, so
  // the copy has only the x.
  EXPECT_EQ(text->contents(), L"xfirst");
  EXPECT_EQ(text->visibility(), KxDb::kVisible);
}

TEST_F(TextEdit, FindsAndReplacesInAWindowBesideIt) {
  // The click on 40260 turns both "one" into 1. Then "two" is found and stays chosen when the
  // window closes, so the typed 2 replaces it.
  type({L"mtext", L"10,10", L"90,0", L"!type one two one", L"!key ctrl+r", L"!set 40251 one", L"!set 40252 1",
        L"!click 40260", L"!click ok", L"!set 40251 two", L"!click 40258", L"!click cancel", L"!type 2",
        L"!key ctrl+enter"});
  type({L"list last", L""});
  EXPECT_NE(shown().find(L"contents: 1 2 1\n"), std::wstring::npos);
}

TEST_F(TextEdit, OfALineTakesPlaceInADialogWhereTheUserPrefersThat) {
  type({L"-text", L"10,10", L"2", L"0", L"first"});
  host.variables.set(L"TEXTED", short{1});
  type({L"ddedit", L"last", L"!click 42802", L"!set 42801 second", L"!esc", L""});
  type({L"list last", L""});
  EXPECT_NE(shown().find(L"text: first\n"), std::wstring::npos);
  type({L"ddedit", L"last", L"!set 42801 second", L"!click ok", L""});
  type({L"list last", L""});
  EXPECT_NE(shown().find(L"text: second\n"), std::wstring::npos);
  // The field is emptied here, and OK then keeps the old text. That text has been listed before,
  // so the search starts at the last listing.
  type({L"ddedit", L"last", L"!set 42801", L"!click ok", L"", L"list last", L""});
  EXPECT_NE(shown().find(L"text: second\n", shown().rfind(L"TEXT  ")), std::wstring::npos) << shown();
}

// Also when the view has changed since the mouse was last there.
TEST_F(TextEdit, BeginsWhereTheUserHasClicked) {
  host.variables.set(L"MTEXTFIXED", short{2});
  // Gives the pixel of a point in the view at the moment of the call, so it has to be called after
  // the zoom whose view is meant.
  const auto click = [&](const KxGePoint3d& point) {
    const KxGePoint3d pixel = vrtfWorld2Screen(nullptr, nullptr) * point;
    return text::format(L"!press %.0f %.0f", pixel.x, pixel.y);
  };
  type({L"mtext", L"150,120", L"h", L"8", L"250,80", L"!type abcdefgh", L"!key ctrl+enter"});
  for (const wchar_t* zoom : {L"1x", L"2x", L"0.5x"}) {
    // This leaves the mouse at a pixel of the old view. The next click is worked out in the new
    // one and must put the caret between g and h, not where the old pixel would have it.
    type({click({151, 116, 0}).c_str(), L"!esc", L"zoom", zoom});
    type({L"mtedit", click({180, 116, 0}).c_str(), L"!type Y", L"!key ctrl+enter"});
    type({L"list last", L""});
    EXPECT_NE(shown().find(L"contents: abcdefgYh"), std::wstring::npos) << shown();
    // Puts the letters back for the next zoom.
    type({L"ddedit", L"last", L"!key ctrl+a", L"!type abcdefgh", L"!key ctrl+enter", L""});
  }
}

TEST_F(TextEdit, HasMenus) {
  type({L"mtext", L"10,10", L"90,0", L"!type one", L"!key ctrl+a", L"!rpress 5 5", L"!click 64498",
        L"!key ctrl+enter"});
  type({L"list last", L""});
  EXPECT_NE(shown().find(L"contents: ONE\n"), std::wstring::npos);
}

}  // namespace
