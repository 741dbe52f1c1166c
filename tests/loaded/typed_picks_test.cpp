#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "tests/support/command_test.h"

namespace {

// Which object a point chooses that is typed in the view of a new drawing.
class TypedPicks : public CommandTest {};

TEST_F(TypedPicks, ChooseWhatLiesThere) {
  const struct {
    std::vector<const wchar_t*> drawn;
    const wchar_t *point, *listed;
  } cases[] = {
      // A text at its own place, unless something else is drawn there.
      {{L"-text 0,3100 100 0", L"Kitchen"}, L"0,3100", L"Kitchen"},
      {{L"-text 0,3100 100 0", L"Kitchen", L"line -50,3100 50,3100", L""}, L"0,3100", L"LINE"},
      {{L"-text 0,3100 100 0", L"Kitchen", L"pline -50,3000 900,3000 900,3300 -50,3300 close",
        L"-hatch s last", L""},
       L"0,3100",
       L"Kitchen"},
      {{L"-text j mc 500,500 200 0", L"i i"}, L"500,500", L"i i"},
      {{L"attdef", L"name", L"Whose?", L"nobody", L"", L"500,0", L"100", L"block", L"part", L"0,0", L"last",
        L"", L"insert", L"part", L"0,0", L"me"},
       L"500,0",
       L"part"},
      {{L"line 500,0 600,0", L"", L"block", L"line", L"0,0", L"last", L"", L"insert", L"line", L"0,0"},
       L"0,0",
       L"0 found"},
      // By the curve, and not by the lines that it is drawn with.
      {{L"circle 0,0 3000"}, L"1800,2400", L"CIRCLE"},
      {{L"arc 2000,8000 6000,6000 10000,8000"}, L"6000,6000", L"ARC"},
      {{L"xline 0,0 10,5"}, L"20000,10000", L"XLINE"},
      // In space first of all what lies there.
      {{L"ucs x 90", L"circle 50,25 10", L"circle 50,80 20"}, L"60,25", L"radius 10"},
      {{L"ucs x 90", L"circle 50,25 10", L"circle 50,80 20"}, L"!pick 60,25", L"radius 20"},
      {{L"ucs x 90", L"table 0,100 3 2", L"table 0,300 2 2"}, L"5,95", L"3 rows"},
      {{L"line 0,0,100 20,0,100", L"", L"line 0,0 30,0", L""}, L"10,0,100", L"Length 20"},
      {{L"line 0,0,100 20,0,100", L"", L"line 0,0 30,0", L""}, L"10,0", L"Length 30"},
      {{L"pline 0,0 50,0 50,50 0,50 close", L"-hatch s last", L"", L"line 0,10,100 50,10,100", L""},
       L"25,10",
       L"LINE"},
  };
  for (const auto& c : cases) {
    type({L"erase all", L"", L"ucs w"});
    for (const wchar_t* step : c.drawn) user({step});
    type({});
    host.machine.transcript.clear();
    type({L"list", c.point, L""});
    EXPECT_NE(shown().find(c.listed), std::wstring::npos) << text::toUtf8(c.point) << shown();
  }
}

}  // namespace
