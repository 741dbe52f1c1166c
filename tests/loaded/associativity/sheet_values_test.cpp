#include "host/kxcore/variables.h"
#include "tests/loaded/associativity/dimension_test.h"

// The numbers that dimensions on a sheet tell of the model.

namespace {

class SheetValues : public DimensionTest {
 protected:
  // At 1:20; what lies at 0,0 in the model is seen at 75,25.
  void show(const wchar_t* outline) {
    type({outline, L"layout", L"mview 0,0 400,200", L"mspace", L"zoom c 2500,1500 4000", L"pspace", L"saveas",
          L"sheet", L""});
  }
  std::wstring value() const { return std::wstring(last<KxDbDimension>().shownText().view()); }
  // After each of these edits too.
  void expectLasting(const wchar_t* value) {
    for (const wchar_t* edit : {L"", L"dimregen", L"mspace|zoom 0.5x|pspace", L"mspace|zoom 2x|pspace",
                                L"mspace|-pan 0,0 200,0|pspace", L"mspace|-pan 0,0 -200,0|pspace",
                                L"erase last||u", L"qsave|close|open|sheet|"}) {
      if (*edit) typeSteps(edit);
      EXPECT_EQ(this->value(), value) << text::toUtf8(edit);
    }
  }
};

TEST_F(SheetValues, HaveTheFactorThatTheUserWants) {
  show(L"pline 0,0 5000,0 5000,3000 0,3000 close");
  type({L"dimlinear 75,25 325,25 200,15"});
  EXPECT_EQ(value(), L"5000.00");
  host.variables.set(L"DIMLFAC", 0.1);
  type({L"dimbaseline 325,175", L""});
  EXPECT_EQ(value(), L"5000.00") << "as the one before";
  type({L"dimlinear 75,25 325,25 200,5"});
  expectLasting(L"500.00");
  host.variables.set(L"DIMLFAC", 1.0);
  type({L"dimbaseline 325,175", L""});
  expectLasting(L"500.00");
  type({L"select last", L"", L"addselected", L"325,25 325,175 350,100"});
  expectLasting(L"300.00");
  type({L"dimlinear 75,25 325,25 200,5"});
  expectLasting(L"5000.00");
  host.variables.set(L"DIMLFAC", 20.0);  // as many as the scale of the sheet has
  type({L"dimlinear 75,25 325,25 200,5"});
  expectLasting(L"100000.00");
}

// The scale of the viewport isn't counted twice in a new one.
TEST_F(SheetValues, AreThoseOfTheModelBesideADimensionThatMeasuresThePaper) {
  show(L"pline 0,0 5000,0 5000,3000 0,3000 close");
  type({L"dimlinear 75,25 325,25 200,15", L"copyclip last", L"", L"pasteclip 0,0", L"select last", L"",
        L"addselected", L"325,25 325,175 350,100"});
  expectLasting(L"3000.00");
}

// Which holds the scale of the viewport beside the factor that the user wanted in the model.
TEST_F(SheetValues, AreThoseOfTheModelBesideADimensionThatCameFromThere) {
  host.variables.set(L"DIMLFAC", 0.1);
  show(L"pline 0,0 5000,0 5000,3000 0,3000 close");
  type({L"model", L"dimlinear 0,0 5000,0 2500,-200", L"layout", L"mspace", L"chspace all", L"", L"pspace"});
  EXPECT_EQ(value(), L"500.00");
  type({L"select", L"!pick 200,15", L"", L"addselected", L"325,25 325,175 350,100"});
  expectLasting(L"300.00");
}

TEST_F(SheetValues, CountFromTheOriginOfTheModel) {
  show(L"pline 0,0 5000,0 5000,3000 0,3000 close");
  type({L"dimordinate 325,25 325,5"});
  expectLasting(L"5000.00");
  type({L"dimordinate 325,175 345,175"});
  expectLasting(L"3000.00");
  EXPECT_FALSE(isShown(L"follows nothing"));
  type({L"ucs 325,25", L"dimordinate -250,150 -270,150"});
  expectLasting(L"3000.00");
}

TEST_F(SheetValues, CountFromACornerWhereTheModelHasNoneAtItsOrigin) {
  show(L"pline 1000,0 5000,0 5000,3000 1000,3000 close");
  type({L"dimordinate 325,25 325,5"});
  EXPECT_TRUE(isShown(L"UCS on a corner of the model lets it count from there."));
  EXPECT_EQ(value(), L"6500.00");
  type({L"ucs 125,25", L"dimordinate 200,0 200,-20"});
  expectLasting(L"4000.00");
}

}  // namespace
