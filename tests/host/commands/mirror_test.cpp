#include "kxdb/mtext.h"
#include "kxdb/text.h"
#include "tests/support/host_test.h"

namespace {

// They cover what the mirror shows, and can still be read.
TEST_F(DocumentTest, MirrorsWhereTextsStandAndNotTheirLetters) {
  const auto mirrored = [&](const wchar_t* line) { type({L"mirror", L"last", L"", L"0,0", line, L"yes"}); };
  type({L"leader 0,0 10,50", L"", L"note", L"draworder last", L"", L"back"});
  mirrored(L"0,10");
  EXPECT_EQ(newest<KxDbMText>()->location(), KxGePoint3d(-10, 50, 0));
  EXPECT_EQ(newest<KxDbMText>()->direction(), KxGeVector3d::kXAxis);
  EXPECT_EQ(newest<KxDbMText>()->attachment(), 3);
  mirrored(L"10,0");
  EXPECT_EQ(newest<KxDbMText>()->attachment(), 9);

  type({L"attdef", L"name", L"Whose?", L"wide", L"", L"10,0", L"2"});
  const KxGePoint3d start = newest<KxDbText>()->position();
  mirrored(L"0,10");
  EXPECT_LT(newest<KxDbText>()->position().x, -12);
  EXPECT_EQ(newest<KxDbText>()->rotation(), 0);
  mirrored(L"0,10");
  EXPECT_LT(newest<KxDbText>()->position().distanceTo(start), 1e-9);
}

}  // namespace
