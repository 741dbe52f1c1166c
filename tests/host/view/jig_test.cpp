/*
 * Drags a jig with scripted input and checks the status, point and text that each drag leaves
 * behind. user() queues the input, and each drag() takes from the queue until something ends it,
 * so the order of the queued entries decides which drag gets which answer.
 */
#include "kxcore/jig.h"
#include "host/kxcore/commands.h"
#include "host/kxcore/documents.h"
#include "kxcore/print.h"
#include "tests/support/host_test.h"

namespace {

// Follows the cursor, and takes either keyword.
class Follower : public KxEdJig {
 public:
  std::wstring text() const {
    KxString text;
    acquireString(text);
    return std::wstring(text.view());
  }

  KxGePoint3d at;
  // When set, the sampler asks for the point relative to this one.
  std::optional<KxGePoint3d> base;
  int controls = 0;

 private:
  // Sets controls and keywords anew on each call, so a test can change controls between two drags.
  DragStatus sampler() override {
    setUserInputControls(controls);
    setKeywordList(L"Base Scale");
    return base ? acquirePoint(at, *base) : acquirePoint(at);
  }
};

using JigTest = DocumentTest;

TEST_F(JigTest, AnswersWhatEndsTheDrag) {
  drawing.database->setUcsorg({100, 0, 0});
  Follower jig;
  // Seven entries serve five drags: s picks the second keyword and gives 2, and the third drag
  // passes over the word other and ends with 7,8. Points come back in world coordinates, so 5,6
  // becomes 105,6 with the origin at 100.
  user({L"s", L"!move 10 10", L"!pick 5,6", L"other", L"7,8", L"", L"!esc"});
  EXPECT_EQ(jig.drag(), 2);
  EXPECT_EQ(jig.drag(), KxEdJig::kNormal);
  EXPECT_EQ(jig.at, (KxGePoint3d{105, 6, 0}));
  EXPECT_EQ(jig.drag(), KxEdJig::kNormal);
  EXPECT_EQ(jig.at, (KxGePoint3d{107, 8, 0}));
  EXPECT_EQ(jig.drag(), KxEdJig::kNull);
  EXPECT_EQ(jig.drag(), -4);
}

TEST_F(JigTest, TakesNoPointThatIsCutBehindTheSignForItsBase) {
  Follower jig;
  jig.base = {10, 0, 0};
  // Had the first entry been taken, x would not be 10 + 6 = 16.
  user({L"@ 5,0", L"@6,0"});
  EXPECT_EQ(jig.drag(), KxEdJig::kNormal);
  EXPECT_EQ(jig.at, (KxGePoint3d{16, 0, 0}));
}

// Values and other texts are for whoever drags to judge.
TEST_F(JigTest, TellsWhatWasTyped) {
  // kOther includes kValues, so the two rows for the word other differ in a single flag, which
  // turns the status from 0 into -3.
  constexpr int kValues = KxEdJig::kTakesValues, kOther = kValues | KxEdJig::kTellsOtherText;
  const struct {
    const wchar_t* typed;
    int controls;
    int status;
    const wchar_t* text;
  } cases[] = {{L"12.5", kValues, 0, L"12.5"},   {L"45d30'", kOther, 0, L"45d30'"},
               {L"other", kValues, 0, L"other"}, {L"other", kOther, -3, L"other"},
               {L"5,6", kOther, 0, L"5,6"},      {L"!pick 7,8", kOther, 0, L"\r"}};
  Follower jig;
  for (const auto& c : cases) {
    jig.controls = c.controls;
    user({c.typed});
    EXPECT_EQ(jig.drag(), c.status);
    EXPECT_EQ(jig.text(), c.text);
  }
  // Left by the last case, as the cases share one jig.
  EXPECT_EQ(jig.at, (KxGePoint3d{7, 8, 0}));
}

TEST_F(JigTest, GoesOnAfterACommandInside) {
  host.commands.addCommand(
      L"TEST", L"LOOK", L"LOOK", KxCommandFlags::kTransparent, [] { kxutPrintf(L"looked\n"); }, nullptr);
  Follower jig;
  // The apostrophe runs LOOK inside the drag, which must then go on and take the point.
  user({L"'look", L"3,4"});
  EXPECT_EQ(jig.drag(), KxEdJig::kNormal);
  EXPECT_EQ(jig.at, (KxGePoint3d{3, 4, 0}));
  EXPECT_NE(shown().find(L"looked"), std::wstring::npos);
}

}  // namespace
