/*
 * Plays scripted steps into the in-place editor and compares the stored contents, or what the open
 * edit shows, with literal strings. A step is either keys to send or a function that gets the open
 * session, so a test can look at the model halfway. after() takes the starting contents and the
 * steps and returns what was stored, and typed() does so from an empty text. Tests that need the
 * text itself make it with addMText(), then use edit() and contentsOf() on its id.
 */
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
      // Enter goes between lines only. The first line has to hold some text, because an empty list
      // of steps is what marks it as the first.
      if (!steps.empty()) steps.push_back(L"!key enter");
      // An empty line adds no step of its own, so its Enter is followed directly by the next one
      // and the result shows "//".
      if (*line) steps.push_back(line);
    }
    std::wstring shown;
    // The lines are read in a last step, while the session is still open.
    steps.push_back([&](InplaceSession& session) {
      for (const auto& paragraph : session.model->paragraphs())
        for (const auto& line : paragraph->lines)
          for (const auto& fragment : line->fragments)
            shown += fragment->endsParagraph()      ? L"/"
                     : fragment->isCharacter(L"\t") ? L">"
                                                    : fragment->text().view();
    });
    after(L"", steps);
    // The last paragraph also ends in "/", which the expected strings leave out.
    shown.pop_back();
    return shown;
  }
};

TEST_F(TypingInPlace, StacksFractions) {
  // The blank behind the number sets off the stacking and stays as typed. The fraction gets 0.7 of
  // the height, and \A1 is put before the whole text.
  EXPECT_EQ(typed(L"1/2 "), L"\\A1;{\\H0.7x;\\S1/2;} ");
  EXPECT_EQ(typed(L"1/23x"), L"\\A1;{\\H0.7x;\\S1/23;}x");
  EXPECT_EQ(typed(L"%%c3/4\""), L"\\A1;%%c{\\H0.7x;\\S3/4;}\"");
  EXPECT_EQ(typed(L"1.5^2 "), L"\\A1;{\\H0.7x;\\S1.5^2;} ");
  EXPECT_EQ(after(L"", {L"1/2", L"!key enter", L"x"}), L"\\A1;{\\H0.7x;\\S1/2;}\\Px");
  // Slashes in dates, decimals, scales and sizes do not make fractions. In "2/1," the comma comes
  // last, and it could still begin decimals.
  for (const wchar_t* plain :
       {L"2024/01/15 ", L"1/2/ ", L"1.5/2 ", L"1,5/2 ", L"10/2,5 ", L"2/1,", L"a/2 ", L"/2 ", L"1~2 ",
        L"M 1:50/100 ", L"M 1\uFF1A50/100 ", L"40x40/60x40 ", L"40\u00D740/60\u00D740 ", L"40 x 40/60 x 40 ",
        L"40*40/60*40 ", L"40 * 40/60 * 40 ", L"06/26 12/2026 C25/30 %%c10/15 3\u03A625/2\u03A625 "})
    EXPECT_EQ(typed(plain), plain);

  // With these options the fraction is written with # for /, the blank before it goes, and the
  // alignment follows the variable: "a 3/4x" becomes \A2;a and then 3#4.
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
  // A comma between digits belongs to the number, so both tolerances are stacked whole.
  EXPECT_EQ(typed(L"+0,5^-0,2 "), aligned + stacked(L"+0,5^-0,2") + L" ");
  // A comma with a blank behind it ends the fraction, and the next one is stacked on its own.
  EXPECT_EQ(typed(L"1/2, 3/4 x"), aligned + half + L", " + three + L" x");
  // With no blank behind the comma the first fraction is still stacked, but -3/4 stays plain.
  EXPECT_EQ(typed(L"1/2,-3/4,x"), aligned + half + L",-3/4,x");
  EXPECT_EQ(typed(L"+0.1^-0.2, M8"), aligned + stacked(L"+0.1^-0.2") + L", M8");
  EXPECT_EQ(typed(L"3x1/2\" 1 1/2 x"), aligned + L"3x" + half + L"\" 1 " + half + L" x");
  EXPECT_EQ(typed(L"3 x 1/2 3x1/2, 2 x 3/4 M"),
            aligned + L"3 x " + half + L" 3x" + half + L", 2 x " + three + L" M");
  EXPECT_EQ(typed(L"1/2*1/2*1/2 a"), aligned + half + L"*" + half + L"*" + half + L" a");
  EXPECT_EQ(after(L"", {L"3 x 1/2 ", L"!key enter", L"x"}), aligned + L"3 x " + half + L" \\Px");
  EXPECT_EQ(after(L"", {L"1/2,", L"!key enter", L"x"}), aligned + half + L",\\Px");
  EXPECT_EQ(after(L" end", {L"1/2, ", L"M8"}), aligned + half + L", M8 end");
  // Undo takes back the stacking and not the blank, and typing on does not stack the number again.
  EXPECT_EQ(after(L"", {L"1/2, ", L"!key ctrl+z", L"M8"}), L"1/2, M8");
}

TEST_F(TypingInPlace, LeavesNumbersThatWereThereAlready) {
  // Puts the caret behind the first place characters of the old text, by that many right keys
  // before the steps.
  const auto typedBehind = [&](std::size_t place, const wchar_t* old, std::vector<EditStep> steps) {
    steps.insert(steps.begin(), place, L"!key right");
    return after(old, steps);
  };
  const auto stacked = [](const wchar_t* before, const wchar_t* fraction, const wchar_t* behind) {
    return text::format(L"\\A1;%s{\\H0.7x;\\S%s;}%s", before, fraction, behind);
  };
  const wchar_t *volts = L"120/240,Rev A", *pipe = L"2 x 3/4 pipe", *tolerance = L"+0.1^-0.2,M8";
  // Place 8 is behind the comma of "120/240,". The number and its comma were there before, so a
  // blank typed now leaves them alone.
  EXPECT_EQ(typedBehind(8, volts, {L" "}), L"120/240, Rev A");
  EXPECT_EQ(typedBehind(8, volts, {L"!key enter"}), L"120/240,\\PRev A");
  EXPECT_EQ(typedBehind(8, pipe, {L"s"}), L"2 x 3/4 spipe");
  EXPECT_EQ(typedBehind(10, tolerance, {L" "}), L"+0.1^-0.2, M8");
  // Place 7 is directly behind the number, and there a typed character ends it and stacks it, old
  // or not.
  EXPECT_EQ(typedBehind(7, volts, {L";"}), stacked(L"", L"120/240", L";,Rev A"));
  EXPECT_EQ(typedBehind(7, pipe, {L" ", L"s"}), stacked(L"2 x ", L"3/4", L" s pipe"));
  // Undo and redo keep the comma as one just typed, so the blank completes the fraction. In the
  // next case moving the caret away and back ends that, and the same blank does nothing.
  EXPECT_EQ(typedBehind(7, L"120/240Rev A", {L",", L"!key ctrl+z", L"!key ctrl+y", L" "}),
            stacked(L"", L"120/240", L", Rev A"));
  EXPECT_EQ(typedBehind(7, L"120/240Rev A", {L",", L"!key left", L"!key right", L" "}), L"120/240, Rev A");
}

TEST_F(TypingInPlace, MakesCharactersOfTheirCodes) {
  const auto fragments = [&](const wchar_t* text) {
    int count = 0;
    after(L"", {text, [&](InplaceSession& session) {
                  // The fragment that ends the paragraph is not counted. "20%%d%%C" leaves four:
                  // two digits and one for each code.
                  count = session.model->startLocation().getLine()->fragmentCount() - 1;
                }});
    return count;
  };
  EXPECT_EQ(typed(L"20%%d%%C"), L"20%%d%%C");
  EXPECT_EQ(fragments(L"20%%d%%C"), 4);
  EXPECT_EQ(typed(L"\\U+00B0\\u+0041."), L"\u00B0A.");
  EXPECT_EQ(fragments(L"\\u+00B0"), 1);
  // G is no hexadecimal digit, so the text stays as typed and its backslash is stored doubled.
  EXPECT_EQ(typed(L"\\U+00G0"), L"\\\\U+00G0");
  // The code makes a percent sign, and the d behind it stays a plain letter.
  EXPECT_EQ(typed(L"\\U+0025d"), L"%d");
  EXPECT_EQ(typed(L"%%065"), L"%%065");
}

TEST_F(TypingInPlace, TakesCodesFromTheNumericPad) {
  // Holds Alt while the digits are sent and lets it go last. The caret stands before the dot, so a
  // character made by the code appears in front of it.
  const auto alt = [&](std::initializer_list<const wchar_t*> digits) {
    const KxDbObjectId id = addMText(L".");
    std::vector<EditStep> steps{L"!keydown alt"};
    for (const wchar_t* digit : digits) steps.push_back(digit);
    steps.push_back(L"!keyup alt");
    edit(id, steps);
    return contentsOf(id);
  };
  // With a leading zero 128 gives the euro sign, and 65 without one gives A. The codes 965 and 129
  // add nothing.
  EXPECT_EQ(alt({L"!key numpad0", L"!key numpad1", L"!key numpad2", L"!key numpad8"}), L"\u20AC.");
  EXPECT_EQ(alt({L"!key numpad6", L"!key numpad5"}), L"A.");
  EXPECT_EQ(alt({L"!key numpad9", L"!key numpad6", L"!key numpad5"}), L".");
  EXPECT_EQ(alt({L"!key numpad1", L"!key numpad2", L"!key numpad9"}), L".");
}

TEST_F(TypingInPlace, TabAndEnterWorkOnLists) {
  const wchar_t* list = L"\\pi-3,l3,t3;1.\ta\\P2.\tb";
  // Enter behind an item makes the next one, with the number 3 and the same indents.
  EXPECT_EQ(after(list, {L"!key ctrl+end", L"!key enter", L"c"}), L"\\pxi-3,l3,t3;1.\ta\\P2.\tb\\P3.\tc");
  // A second Enter on the still empty item ends the list: that paragraph loses its number and
  // indents, and c goes into a plain one after it.
  EXPECT_EQ(after(list, {L"!key ctrl+end", L"!key enter", L"!key enter", L"c"}),
            L"\\pxi-3,l3,t3;1.\ta\\P2.\tb\\P\\pi0,l0,tz;\\Pc");
  // Backspace at the start of an item removes its number but not its indents. Tab at the same
  // place moves it a level down, from 2. to 1.1., with the left indent going from 3 to 6.
  EXPECT_EQ(after(list, {L"!key ctrl+end", L"!key home", L"!key backspace"}), L"\\pxi-3,l3,t3;1.\ta\\Pb");
  EXPECT_EQ(after(list, {L"!key ctrl+end", L"!key home", L"!key tab"}),
            L"\\pxi-3,l3,t3;1.\ta\\P\\pi-5,l6,t6;1.1.\tb");
  EXPECT_EQ(after(L"a", {L"!key tab"}), L"\ta");
}

TEST_F(TypingInPlace, DatesAndValuesStayText) {
  // A ">" behind the mark shows that the line became an item, and the next line then gets a mark
  // of its own. "1.1." continues a list that has "1.", while "1.2." stays text there because no
  // "1.1." came before it.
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
      {{L"+/- 0.00 = 452.30 m", L"in cm"}, L"+/- 0.00 = 452.30 m/in cm"},
      {{L"*** Draft ***", L"in cm"}, L"*** Draft ***/in cm"},
      {{L"\u00AB Bon \u00BB", L"in cm"}, L"\u00AB Bon \u00BB/in cm"},
      {{L"\u00A7 34 of the code", L"in cm"}, L"\u00A7 34 of the code/in cm"},
      {{L"\u00BE in. plywood", L"in cm"}, L"\u00BE in. plywood/in cm"},
      {{L"#1. x", L"y"}, L"#1.>x/#2.>y"},
      {{L"* dry", L"clean"}, L"*>dry/*>clean"},
      {{L"\u2192 dry", L"clean"}, L"\u2192>dry/\u2192>clean"},
  };
  for (const auto& [lines, shown] : cases) EXPECT_EQ(shownAfterLines(lines), shown);
  // A sign that does not start a list when typed still goes on in an item that already has it as
  // its mark.
  EXPECT_EQ(after(L"\\pxi-3,l3,t3;\u2264\ta", {L"!key end", L"!key enter", L"b"}),
            L"\\pxi-3,l3,t3;\u2264\ta\\P\u2264\tb");
}

TEST_F(TypingInPlace, OnlyItemsThatEnterMadeGoFromTheEnd) {
  // Items 3 and 4 are empty from the start, and closing the edit with Ctrl+Enter has to leave
  // them.
  const wchar_t* form = L"\\pxi-3,l3,t3;1.\tName\\P2.\tDate\\P3.\t\\P4.\t";
  EXPECT_EQ(after(form, {L"!key ctrl+enter"}), form);
  EXPECT_EQ(after(form, {L"!key home", L"x", L"!key ctrl+enter"}),
            L"\\pxi-3,l3,t3;1.\txName\\P2.\tDate\\P3.\t\\P4.\t");
  // The x fills item 4 and Enter makes an empty item 5, which is dropped on closing.
  EXPECT_EQ(after(form, {L"!key ctrl+end", L"x", L"!key enter", L"!key ctrl+enter"}),
            std::wstring(form) + L"x");
  EXPECT_EQ(after(form, {L"!key ctrl+end", L"x", L"!key enter", L"!key enter", L"!key ctrl+enter"}),
            std::wstring(form) + L"x");
  // Here Enter makes its empty item in the middle, behind "Date". The old empty items move down to
  // 4 and 5, and since they end the list, nothing is removed.
  EXPECT_EQ(after(form, {L"!key down", L"!key end", L"!key enter", L"!key ctrl+enter"}),
            std::wstring(form) + L"\\P5.\t");
  const EditStep number = command(TextCommand::ListNumbers);
  // Items numbered by the command stay even when they are empty.
  EXPECT_EQ(after(L"", {L"Name", number, L"!key enter", L"!key enter", number, L"!key up", number,
                        L"!key ctrl+enter"}),
            L"\\pxi-3,l3,t3;1.\tName\\P2.\t\\P3.\t");
}

TEST_F(TypingInPlace, ATypedOverFieldIsGone) {
  // Answers with the request itself, so a field made from "\Say one" shows "one".
  host.fieldEvaluators.byName[L"Say"] = [](std::wstring_view request, const KxDbField&) {
    return std::wstring(request);
  };
  const auto field = [](const wchar_t* shown) {
    auto* made = new KxDbField;
    made->setFieldCode(std::wstring(L"\\Say ") + shown);
    made->evaluate();
    return made;
  };
  // Selecting and replacing, and typing in overwrite mode, both have to take the field as one
  // unit: the x replaces all of "one" and the second field stays.
  for (const wchar_t* overwrites : {L"!key shift+right", L"!key insert"}) {
    const KxDbObjectId id = addMText(L"");
    {
      // The inner block ends the write access before edit() works on the same text.
      const KxDbObjectPointer<KxDbMText> text(id, KxDb::kForWrite);
      text->setContents(L"A%<\\_FldIdx 0>%B%<\\_FldIdx 1>%", {field(L"one"), field(L"two")});
    }
    edit(id, {L"!key right", overwrites, L"x"});
    EXPECT_EQ(contentsOf(id), L"AxBtwo");
  }
}

TEST_F(TypingInPlace, AHeightForAnEmptyTextLeavesItsIndents) {
  after(L"", {[](InplaceSession& s) {
          // The indent is committed before the height is set, so the height change meets contents
          // that already carry it.
          s.model->paragraphAt(0)->format.leftIndent = 30;
          s.model->commitContents();
          InplaceFormatting(s).setTextHeight(20.0);
          s.model->commitContents();
          EXPECT_NEAR(s.model->paragraphAt(0)->format.leftIndent, 30, 1e-4);
        }});
}

TEST_F(TypingInPlace, MarksGoWithWhatTheyStandBeside) {
  const auto expectMark = [](bool isShown) {
    // The flag is captured by value, because the returned function runs after expectMark() has
    // ended.
    return [=](InplaceSession& s) {
      EXPECT_EQ(s.transient->find<InplaceStackControl>(InplaceSlot::StackControl)->visible, isShown);
    };
  };
  // The control shows while the selection is at the stacked fraction, and has to go when undo
  // turns it back into plain text.
  after(L"1/2", {L"!key ctrl+a", command(TextCommand::ToggleStack), L"!key shift+left", expectMark(true),
                 L"!key ctrl+z", expectMark(false)});
}

}  // namespace
