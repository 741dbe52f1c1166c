#include "kxcore/jig.h"

#include "tests/support/host_test.h"

namespace {

// Follows the cursor, and takes either keyword.
class Follower : public KxEdJig {
 public:
  KxGePoint3d at;
  int controls = 0;

 private:
  DragStatus sampler() override {
    setUserInputControls(controls);
    setKeywordList(L"Base Scale");
    return acquirePoint(at);
  }
};

using JigTest = DocumentTest;

TEST_F(JigTest, AnswersWhatEndsTheDrag) {
  drawing.database->setUcsorg({100, 0, 0});
  Follower jig;
  user({L"s", L"!move 10 10", L"!pick 5,6", L"other", L"7,8", L"", L"!esc"});
  EXPECT_EQ(jig.drag(), 2);
  EXPECT_EQ(jig.drag(), KxEdJig::kNormal);
  EXPECT_EQ(jig.at, (KxGePoint3d{105, 6, 0}));
  EXPECT_EQ(jig.drag(), KxEdJig::kNormal);
  EXPECT_EQ(jig.at, (KxGePoint3d{107, 8, 0}));
  EXPECT_EQ(jig.drag(), KxEdJig::kNull);
  EXPECT_EQ(jig.drag(), -4);
  jig.controls = KxEdJig::kTakesOtherText;
  user({L"other"});
  EXPECT_EQ(jig.drag(), KxEdJig::kOther);
}

}  // namespace
