#include "host/kxcore/variables.h"
#include "host/kxdb/fields/field_evaluators.h"
#include "tests/kxmd/text/editor/inplace_test.h"
#include "tests/support/contents.h"
#include "tests/support/random_numbers.h"
#include "text/editor/command_numbers.h"
#include "text/editor/formatting.h"
#include "text/view/icon_mark.h"
#include "text/view/inplace_transient.h"

namespace {

class TypingInPlace : public InplaceTest {
 protected:
  std::wstring typed(const wchar_t* text) { return after(L"", {text}); }

  // Lines of a new text as they stand in the edit then, with ">" for a tab and "/" between them.
  std::wstring shownAfterLines(const std::vector<const wchar_t*>& lines) {
    std::vector<EditStep> steps;
    for (const wchar_t* line : lines) {
      if (!steps.empty()) steps.push_back(L"!key enter");
      if (*line) steps.push_back(line);
    }
    std::wstring shown;
    steps.push_back([&](InplaceSession& session) {
      for (const auto& paragraph : session.model->paragraphs())
        for (const auto& line : paragraph->lines)
          for (const auto& fragment : line->fragments)
            shown += fragment->endsParagraph()      ? L"/"
                     : fragment->isCharacter(L"\t") ? L">"
                                                    : fragment->text().view();
    });
    after(L"", steps);
    shown.pop_back();
    return shown;
  }
};

TEST_F(TypingInPlace, StacksFractions) {
  EXPECT_EQ(typed(L"1/2 "), L"\\A1;{\\H0.7x;\\S1/2;} ");
  EXPECT_EQ(typed(L"1/23x"), L"\\A1;{\\H0.7x;\\S1/23;}x");
  EXPECT_EQ(typed(L"1.5^2 "), L"\\A1;{\\H0.7x;\\S1.5^2;} ");
  EXPECT_EQ(after(L"", {L"1/2", L"!key enter", L"x"}), L"\\A1;{\\H0.7x;\\S1/2;}\\Px");
  for (const wchar_t* plain :
       {L"2024/01/15 ", L"1/2/ ", L"1.5/2 ", L"1,5/2 ", L"10/2,5 ", L"2/1,", L"a/2 ", L"/2 ", L"1~2 ",
        L"M 1:50/100 ", L"M 1\uFF1A50/100 ", L"40x40/60x40 ", L"40\u00D740/60\u00D740 ", L"40 x 40/60 x 40 ",
        L"40*40/60*40 ", L"40 * 40/60 * 40 ", L"C25/30"})
    EXPECT_EQ(typed(plain), plain);

  editor.options.horizontalFraction = false;
  editor.options.removeLeading = true;
  host.variables.set(L"TSTACKALIGN", short{2});
  EXPECT_EQ(typed(L"a 3/4x"), L"\\A2;a{\\H0.7x;\\S3#4;}x");
  host.variables.set(L"MTEXTAUTOSTACK", short{0});
  EXPECT_EQ(typed(L"1/2 "), L"1/2 ");
}

TEST_F(TypingInPlace, KnowsWhichCommasAndBlanksBelongToAFraction) {
  const auto stacked = [](const wchar_t* fraction) { return text::format(L"{\\H0.7x;\\S%s;}", fraction); };
  const std::wstring aligned = L"\\A1;", half = stacked(L"1/2"), three = stacked(L"3/4");
  EXPECT_EQ(typed(L"+0,5^-0,2 "), aligned + stacked(L"+0,5^-0,2") + L" ");
  EXPECT_EQ(typed(L"1/2, 3/4 x"), aligned + half + L", " + three + L" x");
  EXPECT_EQ(typed(L"1/2,-3/4,x"), aligned + half + L",-3/4,x");
  EXPECT_EQ(typed(L"+0.1^-0.2, M8"), aligned + stacked(L"+0.1^-0.2") + L", M8");
  EXPECT_EQ(typed(L"3x1/2\" 1 1/2 x"), aligned + L"3x" + half + L"\" 1 " + half + L" x");
  EXPECT_EQ(typed(L"3 x 1/2 3x1/2, 2 x 3/4 M"),
            aligned + L"3 x " + half + L" 3x" + half + L", 2 x " + three + L" M");
  EXPECT_EQ(typed(L"1/2*1/2*1/2 a"), aligned + half + L"*" + half + L"*" + half + L" a");
  EXPECT_EQ(after(L"", {L"3 x 1/2 ", L"!key enter", L"x"}), aligned + L"3 x " + half + L" \\Px");
  EXPECT_EQ(after(L"", {L"1/2,", L"!key enter", L"x"}), aligned + half + L",\\Px");
  EXPECT_EQ(after(L" end", {L"1/2, ", L"M8"}), aligned + half + L", M8 end");
  EXPECT_EQ(after(L"", {L"1/2, ", L"!key ctrl+z", L"M8"}), L"1/2, M8");
}

TEST_F(TypingInPlace, LeavesNumbersThatWereThereAlready) {
  const auto typedBehind = [&](std::size_t place, const wchar_t* old, std::vector<EditStep> steps) {
    steps.insert(steps.begin(), place, L"!key right");
    return after(old, steps);
  };
  const auto stacked = [](const wchar_t* before, const wchar_t* fraction, const wchar_t* behind) {
    return text::format(L"\\A1;%s{\\H0.7x;\\S%s;}%s", before, fraction, behind);
  };
  const wchar_t *date = L"12/2026,Rev A", *pipe = L"2 x 3/4 pipe", *tolerance = L"+0.1^-0.2,M8";
  EXPECT_EQ(typedBehind(8, date, {L" "}), L"12/2026, Rev A");
  EXPECT_EQ(typedBehind(8, date, {L"!key enter"}), L"12/2026,\\PRev A");
  EXPECT_EQ(typedBehind(8, pipe, {L"s"}), L"2 x 3/4 spipe");
  EXPECT_EQ(typedBehind(10, tolerance, {L" "}), L"+0.1^-0.2, M8");
  EXPECT_EQ(typedBehind(7, date, {L";"}), stacked(L"", L"12/2026", L";,Rev A"));
  EXPECT_EQ(typedBehind(7, pipe, {L" ", L"s"}), stacked(L"2 x ", L"3/4", L" s pipe"));
  EXPECT_EQ(typedBehind(7, L"12/2026Rev A", {L",", L"!key ctrl+z", L"!key ctrl+y", L" "}),
            stacked(L"", L"12/2026", L", Rev A"));
  EXPECT_EQ(typedBehind(7, L"12/2026Rev A", {L",", L"!key left", L"!key right", L" "}), L"12/2026, Rev A");
}

TEST_F(TypingInPlace, MakesCharactersOfTheirCodes) {
  const auto fragments = [&](const wchar_t* text) {
    int count = 0;
    after(L"", {text, [&](InplaceSession& session) {
                  count = session.model->startLocation().getLine()->fragmentCount() - 1;
                }});
    return count;
  };
  EXPECT_EQ(typed(L"20%%d%%C"), L"20%%d%%C");
  EXPECT_EQ(fragments(L"20%%d%%C"), 4);
  EXPECT_EQ(typed(L"\\U+00B0\\u+0041."), L"\u00B0A.");
  EXPECT_EQ(fragments(L"\\u+00B0"), 1);
  EXPECT_EQ(typed(L"\\U+00G0"), L"\\\\U+00G0");
  EXPECT_EQ(typed(L"\\U+0025d"), L"%d");
  EXPECT_EQ(typed(L"%%065"), L"%%065");
}

TEST_F(TypingInPlace, TakesCodesFromTheNumericPad) {
  const auto alt = [&](std::initializer_list<const wchar_t*> digits) {
    const KxDbObjectId id = addMText(L".");
    std::vector<EditStep> steps{L"!keydown alt"};
    for (const wchar_t* digit : digits) steps.push_back(digit);
    steps.push_back(L"!keyup alt");
    edit(id, steps);
    return contentsOf(id);
  };
  EXPECT_EQ(alt({L"!key numpad0", L"!key numpad1", L"!key numpad2", L"!key numpad8"}), L"\u20AC.");
  EXPECT_EQ(alt({L"!key numpad6", L"!key numpad5"}), L"A.");
  EXPECT_EQ(alt({L"!key numpad9", L"!key numpad6", L"!key numpad5"}), L".");
  EXPECT_EQ(alt({L"!key numpad1", L"!key numpad2", L"!key numpad9"}), L".");
}

TEST_F(TypingInPlace, TabAndEnterWorkOnLists) {
  const wchar_t* list = L"\\pi-3,l3,t3;1.\ta\\P2.\tb";
  EXPECT_EQ(after(list, {L"!key ctrl+end", L"!key enter", L"c"}), L"\\pxi-3,l3,t3;1.\ta\\P2.\tb\\P3.\tc");
  EXPECT_EQ(after(list, {L"!key ctrl+end", L"!key enter", L"!key enter", L"c"}),
            L"\\pxi-3,l3,t3;1.\ta\\P2.\tb\\P\\pi0,l0,tz;\\Pc");
  EXPECT_EQ(after(list, {L"!key ctrl+end", L"!key home", L"!key backspace"}), L"\\pxi-3,l3,t3;1.\ta\\Pb");
  EXPECT_EQ(after(list, {L"!key ctrl+end", L"!key home", L"!key tab"}),
            L"\\pxi-3,l3,t3;1.\ta\\P\\pi-5,l6,t6;1.1.\tb");
  EXPECT_EQ(after(L"a", {L"!key tab"}), L"\ta");
}

TEST_F(TypingInPlace, DatesAndValuesStayText) {
  const struct {
    std::vector<const wchar_t*> lines;
    const wchar_t* shown;
  } cases[] = {
      {{L"24.12. Fit", L"27.12. Hand over"}, L"24.12. Fit/27.12. Hand over"},
      {{L"i.e. see sheet 2", L"and sheet 3"}, L"i.e. see sheet 2/and sheet 3"},
      {{L"1.1. Scope", L"Aim"}, L"1.1.>Scope/1.2.>Aim"},
      {{L"(a) Scope", L"Aim"}, L"(a)>Scope/(b)>Aim"},
      {{L"(2) Scope", L"Aim"}, L"(2) Scope/Aim"},
      {{L"1. General", L"", L"1.1. Scope", L"Aim"}, L"1.>General//1.1.>Scope/1.2.>Aim"},
      {{L"1. General", L"", L"1.2. Scope"}, L"1.>General//1.2. Scope"},
      {{L"%%c 50", L"M12"}, L"%%c 50/M12"},
      {{L"\u2264 30", L"wet"}, L"\u2264 30/wet"},
      {{L"\u20AC 30", L"net"}, L"\u20AC 30/net"},
      {{L"<= 30", L"wet"}, L"<= 30/wet"},
      {{L"#1. x", L"y"}, L"#1.>x/#2.>y"},
      {{L"* dry", L"clean"}, L"*>dry/*>clean"},
      {{L"\u2192 dry", L"clean"}, L"\u2192>dry/\u2192>clean"},
  };
  for (const auto& [lines, shown] : cases) EXPECT_EQ(shownAfterLines(lines), shown);
  EXPECT_EQ(after(L"\\pxi-3,l3,t3;\u2264\ta", {L"!key end", L"!key enter", L"b"}),
            L"\\pxi-3,l3,t3;\u2264\ta\\P\u2264\tb");
}

TEST_F(TypingInPlace, NumbersOfClausesTakeThePlaceOfTheirMarks) {
  const struct {
    std::vector<const wchar_t*> lines;
    const wchar_t* shown;
  } cases[] = {
      {{L"1. General", L"1.1. Scope", L"1.2. Aim", L"2. Concrete", L"Steel"},
       L"1.>General/1.1.>Scope/1.2.>Aim/2.>Concrete/3.>Steel"},
      {{L"1. General", L"1.a) Scope", L"Aim"}, L"1.>General/1.a)>Scope/1.b)>Aim"},
      {{L"1. General", L"", L"- dry", L"2. Concrete"}, L"1.>General//->dry/2.>Concrete"},
      {{L"1. Ground floor", L"5. Top floor"}, L"1.>Ground floor/2.>5. Top floor"},
      {{L"1. General", L"24.12. Fit"}, L"1.>General/2.>24.12. Fit"},
      {{L"1. A", L"- x", L"y", L"2. B", L"- z", L"3. C", L"D"}, L"1.>A/->x/->y/2.>B/->z/3.>C/4.>D"},
      {{L"1. A", L"a) x", L"b) y", L"2. B", L"a) z", L"w"}, L"1.>A/a)>x/b)>y/2.>B/a)>z/b)>w"},
      {{L"1. A", L"(1) x", L"y", L"2. B", L"1) z"}, L"1.>A/(1)>x/(2)>y/2.>B/1)>z"},
      {{L"\u25CF Tree", L"\u25B2 Conifer", L"\u25C7 Hedge"}, L"\u25CF>Tree/\u25B2>Conifer/\u25C7>Hedge"},
      {{L"(1) A", L"- x", L"(2) B"}, L"(1)>A/->x/(2)>B"},
      {{L"A. Plan", L"A. Miller"}, L"A.>Plan/B.>A. Miller"},
      {{L"1. Floors", L"1. OG", L"\u00A7 34", L"b) x", L"\u2192 dry"},
       L"1.>Floors/2.>1. OG/3.>\u00A7 34/4.>b) x/5.>\u2192 dry"},
  };
  for (const auto& [lines, shown] : cases) EXPECT_EQ(shownAfterLines(lines), shown);
  // Of a form that was there before, "-" may be the answer.
  EXPECT_EQ(after(L"\\pxi-3,l3,t3;1.\tName\\P2.\t", {L"!key ctrl+end", L"- "}),
            L"\\pxi-3,l3,t3;1.\tName\\P2.\t- ");

  const wchar_t* list = L"\\pxi-3,l3,t3;1.\ta\\P2.\tb";
  const std::vector<EditStep> clause{L"!key end", L"!key enter", L"1.1. "};
  const auto with = [&](std::vector<EditStep> more) {
    more.insert(more.begin(), clause.begin(), clause.end());
    return after(list, more);
  };
  const std::wstring inserted = L"\\pxi-3,l3,t3;1.\ta\\P\\pi-5,l6,t6;1.1.\tx\\P\\pi-3,l3,t3;2.\tb";
  EXPECT_EQ(with({L"x"}), inserted);
  EXPECT_EQ(with({L"x", L"!key ctrl+z", L"!key ctrl+y"}), inserted);
  EXPECT_EQ(with({L"!key backspace", L"x"}), L"\\pxi-3,l3,t3;1.\ta\\P2.\t1.1. x\\P3.\tb");

  const std::wstring dashed = L"\\pxi-3,l3,t3;1.\ta\\P-\tx\\P2.\tb";
  const std::vector<EditStep> dash{L"!key end", L"!key enter", L"- ", L"x"};
  const auto withDash = [&](std::vector<EditStep> more) {
    more.insert(more.begin(), dash.begin(), dash.end());
    return after(list, more);
  };
  EXPECT_EQ(withDash({}), dashed);
  EXPECT_EQ(withDash({L"!key ctrl+z", L"!key ctrl+z", L"!key ctrl+y", L"!key ctrl+y"}), dashed);
  EXPECT_EQ(after(list, {L"!key end", L"!key enter", L"- ", L"!key backspace", L"x"}),
            L"\\pxi-3,l3,t3;1.\ta\\P2.\t- x\\P3.\tb");
}

TEST_F(TypingInPlace, OnlyItemsThatEnterMadeGoFromTheEnd) {
  const wchar_t* form = L"\\pxi-3,l3,t3;1.\tName\\P2.\tDate\\P3.\t\\P4.\t";
  EXPECT_EQ(after(form, {L"!key ctrl+enter"}), form);
  EXPECT_EQ(after(form, {L"!key home", L"x", L"!key ctrl+enter"}),
            L"\\pxi-3,l3,t3;1.\txName\\P2.\tDate\\P3.\t\\P4.\t");
  EXPECT_EQ(after(form, {L"!key ctrl+end", L"x", L"!key enter", L"!key ctrl+enter"}),
            std::wstring(form) + L"x");
  EXPECT_EQ(after(form, {L"!key ctrl+end", L"x", L"!key enter", L"!key enter", L"!key ctrl+enter"}),
            std::wstring(form) + L"x");
  EXPECT_EQ(after(form, {L"!key down", L"!key end", L"!key enter", L"!key ctrl+enter"}),
            std::wstring(form) + L"\\P5.\t");
  const EditStep number = command(TextCommand::ListNumbers);
  EXPECT_EQ(after(L"", {L"Name", number, L"!key enter", L"!key enter", number, L"!key up", number,
                        L"!key ctrl+enter"}),
            L"\\pxi-3,l3,t3;1.\tName\\P2.\t\\P3.\t");
}

TEST_F(TypingInPlace, SubClausesWithoutALastPointStayText) {
  const struct {
    std::vector<const wchar_t*> lines;
    const wchar_t* shown;
  } cases[] = {
      {{L"1. General", L"1.1 Scope", L"1.2 Extent", L"2. Concrete", L"2.1 Mix", L"Dry", L"3. Steel"},
       L"1.>General/1.1 Scope/1.2 Extent/2.>Concrete/2.1 Mix/Dry/3.>Steel"},
      {{L"1. General", L"1.1 Scope", L"- one", L"1.5 m", L"1.2 Extent", L"- two", L"1.3 Aim", L"2. Concrete"},
       L"1.>General/1.1 Scope/->one/->1.5 m/1.2 Extent/->two/1.3 Aim/2.>Concrete"},
      {{L"1. Cables", L"- red", L"1.1 m"}, L"1.>Cables/->red/->1.1 m"},
      {{L"1. Walls", L"2. 1.1 m footing", L"3. Slab"}, L"1.>Walls/2.>1.1 m footing/3.>Slab"},
      {{L"1. Door", L"- 1.1 m wide", L"2.1 m high"}, L"1.>Door/->1.1 m wide/->2.1 m high"},
      {{L"1. Doors", L"1.1 Size", L"- 1.2 m wide", L"2. Gates"}, L"1.>Doors/1.1 Size/->1.2 m wide/2.>Gates"},
      {{L"1) General", L"1.1 Scope", L"2) Concrete"}, L"1)>General/1.1 Scope/2)>Concrete"},
      {{L"1. General", L"1.1. Scope", L"1.1.1 Walls", L"1.2. Aim"},
       L"1.>General/1.1.>Scope/1.1.1 Walls/1.2.>Aim"},
      {{L"1. Slab", L"1.2 m", L"1.1m", L"1.10 m", L"5.1 m"}, L"1.>Slab/2.>1.2 m/3.>1.1m/4.>1.10 m/5.>5.1 m"},
      {{L"a) General", L"a.1 Scope", L"1.1 Scope"}, L"a)>General/b)>a.1 Scope/c)>1.1 Scope"},
  };
  for (const auto& [lines, shown] : cases) EXPECT_EQ(shownAfterLines(lines), shown);

  const wchar_t* list = L"\\pxi-3,l3,t3;1.\ta\\P2.\tb";
  const std::vector<EditStep> scope{L"!key end", L"!key enter", L"1.1 "};
  const auto with = [&](std::vector<EditStep> more) {
    more.insert(more.begin(), scope.begin(), scope.end());
    return after(list, more);
  };
  const std::wstring inserted = L"\\pxi-3,l3,t3;1.\ta\\P\\pi0,l0,tz;1.1 x\\P\\pi-3,l3,t3;2.\tb";
  EXPECT_EQ(with({L"x"}), inserted);
  EXPECT_EQ(with({L"x", L"!key ctrl+z", L"!key ctrl+y"}), inserted);
  EXPECT_EQ(with({L"!key backspace", L"x ", L"y"}), L"\\pxi-3,l3,t3;1.\ta\\P2.\t1.1 x y\\P3.\tb");
  EXPECT_EQ(
      after(L"", {L"1. a", L"!key enter", L"2. b", L"!key home", L"!key enter", L"!key up", L"1.1 ", L"x"}),
      L"\\pxi-3,l4,t4;1.\ta\\P\\pi0,l0,tz;1.1 x\\P\\pi-3,l4,t4;2.\tb");
  EXPECT_EQ(after(list, {L"!key ctrl+end", L"!key home", L"!key enter", L"!key up", L"1.1 ", L"x"}),
            inserted);
  EXPECT_EQ(after(list, {L"!key ctrl+end", L"!key home", L"!key enter", L"!key shift+end", L"2.1 ", L"x"}),
            L"\\pxi-3,l3,t3;1.\ta\\P2.\t\\P3.\t2.1 x");
  EXPECT_EQ(after(list, {L"!key ctrl+end", L"!key home", L"!key enter", L"!key shift+end", L"- ", L"x"}),
            L"\\pxi-3,l3,t3;1.\ta\\P2.\t\\P-\tx");
  EXPECT_EQ(after(L"", {L"1. a", L"!key enter", L"b", L"!key enter", L"c", L"!key up", L"!key shift+home",
                        L"1.1 ", L"x"}),
            L"\\pxi-3,l4,t4;1.\ta\\P2.\t1.1 x\\P3.\tc");
  for (const auto& [chosen, mark] :
       {std::pair(TextCommand::ListBullets, L"{\\fSymbol|b0|i0|c2|p18;\u00B7\t}"),
        std::pair(TextCommand::ContinueList, L"3.\t")})
    EXPECT_EQ(after(list, {L"!key ctrl+end", L"!key enter", command(chosen), L"2.1 ", L"x"}),
              std::wstring(list) + L"\\P" + mark + L"2.1 x");
}

// Whoever types the next number means the one that the list has put there.
TEST_F(TypingInPlace, ListsTakeTheirMarksOnce) {
  const auto lines = [&](std::vector<const wchar_t*> typed) {
    std::vector<EditStep> steps;
    for (const wchar_t* line : typed) steps.insert(steps.end(), {line, L"!key enter"});
    return after(L"", steps);
  };
  EXPECT_EQ(lines({L"1. Mix", L"2. Pour", L"3. Cure"}), L"\\pxi-3,l4,t4;1.\tMix\\P2.\tPour\\P3.\tCure");
  EXPECT_EQ(lines({L"- dry", L"- clean"}), L"\\pxi-3,l4,t4;-\tdry\\P-\tclean");
  EXPECT_EQ(lines({L"1. Shell", L"- 1. floor", L"- 2. floor", L"2. 2. floor"}),
            L"\\pxi-3,l4,t4;1.\tShell\\P-\t1. floor\\P-\t2. floor\\P2.\t2. floor");
  EXPECT_EQ(after(L"", {L"1. a", L"!key enter", L"- b ", L"!key left", L"!key enter", L"!key end", L"2. c"}),
            L"\\pxi-3,l4,t4;1.\ta\\P-\tb\\P2.\tc")
      << "a blank went along";
  for (const wchar_t* takesBack : {L"!key ctrl+z", L"!key backspace", L"!key shift+home"})
    EXPECT_EQ(after(L"", {L"- a", L"!key enter", L"- x", takesBack, L"- 1. b"}),
              L"\\pxi-3,l4,t4;-\ta\\P-\t1. b")
        << takesBack;
  const wchar_t* list = L"\\pxi-3,l3,t3;1.\ta\\P2.\tb";
  EXPECT_EQ(after(list, {L"!key end", L"!key enter", L"2. ", L"!key backspace", L"x"}),
            L"\\pxi-3,l3,t3;1.\ta\\P2.\t2. x\\P3.\tb");
  EXPECT_EQ(after(list, {L"!key ctrl+end", L"!key home", L"2. "}), L"\\pxi-3,l3,t3;1.\ta\\P2.\t2. b");
  EXPECT_EQ(after(list, {L"!key ctrl+end", L"!key enter", L"!key enter"}), list);
  EXPECT_EQ(after(list, {L"!key ctrl+end", L"!key enter", L"3. ", L"!key ctrl+z", L"!key ctrl+z"}), list);
}

// Whatever stands behind their marks. Below dashes, "1." would be a floor.
TEST_F(TypingInPlace, RandomListsStayAsTyped) {
  constexpr std::wstring_view kMarks[] = {L"1.", L"1)", L"(1)", L"a)", L"-", L"*"};
  constexpr std::wstring_view kTexts[] = {L"dry",     L"1. floor",    L"2. floor", L"3. floor",
                                          L"1.1 m",   L"- 5 \u00B0C", L"a) or b)", L"1) type",
                                          L"(2) pcs", L"2. 3. 2027"};
  RandomNumbers random;
  for (int i = 0; i < 40 && !HasFailure(); ++i) {
    std::vector<std::wstring> lines;
    std::wstring shown;
    const auto add = [&](std::size_t style, int number) {
      std::wstring mark(kMarks[style]);
      for (wchar_t& c : mark)
        if (c == L'1' || c == L'a') c = static_cast<wchar_t>(c + number);
      const std::wstring text(kTexts[random() % std::size(kTexts)]);
      lines.push_back(mark + L' ' + text);
      shown += (shown.empty() ? L"" : L"/") + mark + L'>' + text;
    };
    const std::size_t clauses = random() % 6, items = 1 + (clauses + random() % 4) % 5;  // of another kind
    for (int clause = 0; clause < 3; ++clause) {
      add(clauses, clause);
      for (int item = 0, count = static_cast<int>(random() % 3); item < count; ++item) add(items, item);
    }
    std::vector<const wchar_t*> typed;
    for (const std::wstring& line : lines) typed.push_back(line.c_str());
    EXPECT_EQ(shownAfterLines(typed), shown);
  }
}

TEST_F(TypingInPlace, ATypedOverFieldIsGone) {
  host.fieldEvaluators.byName[L"Say"] = [](std::wstring_view request, const KxDbField&) {
    return std::wstring(request);
  };
  const auto field = [](const wchar_t* shown) {
    auto* made = new KxDbField;
    made->setFieldCode(std::wstring(L"\\Say ") + shown);
    made->evaluate();
    return made;
  };
  for (const wchar_t* overwrites : {L"!key shift+right", L"!key insert"}) {
    const KxDbObjectId id = addMText(L"");
    {
      const KxDbObjectPointer<KxDbMText> text(id, KxDb::kForWrite);
      text->setContents(L"A%<\\_FldIdx 0>%B%<\\_FldIdx 1>%", {field(L"one"), field(L"two")});
    }
    edit(id, {L"!key right", overwrites, L"x"});
    EXPECT_EQ(contentsOf(id), L"AxBtwo");
  }
}

TEST_F(TypingInPlace, AHeightForAnEmptyTextLeavesItsIndents) {
  after(L"", {[](InplaceSession& s) {
          s.model->paragraphAt(0)->format.leftIndent = 30;
          s.model->commitContents();
          InplaceFormatting(s).setTextHeight(20.0);
          s.model->commitContents();
          EXPECT_NEAR(s.model->paragraphAt(0)->format.leftIndent, 30, 1e-4);
        }});
}

TEST_F(TypingInPlace, MarksGoWithWhatTheyStandBeside) {
  const auto expectMark = [](bool isShown) {
    return [=](InplaceSession& s) {
      EXPECT_EQ(s.transient->find<InplaceStackControl>(InplaceSlot::StackControl)->visible, isShown);
    };
  };
  after(L"1/2", {L"!key ctrl+a", command(TextCommand::ToggleStack), L"!key shift+left", expectMark(true),
                 L"!key ctrl+z", expectMark(false)});
}

}  // namespace
