/*
 * Sends keys and numbered commands to a running edit and compares the contents that remain. A
 * table covers character formats, case, alignment, the clipboard and inserted signs. A second test
 * changes the height of a whole text from inside the session, and looks there at the indents and
 * at what undo brings back.
 */
#include "text/editor/formatting.h"
#include "tests/kxmd/text/editor/inplace_test.h"
#include "text/editor/command_numbers.h"

namespace {

using FormattedEdit = InplaceTest;

// Keys and commands by their numbers, and the contents that they leave.
TEST_F(FormattedEdit, CommandsChangeTheSelectedText) {
  const struct {
    const wchar_t* before;
    std::vector<EditStep> steps;
    const wchar_t* after;
  } cases[] = {
      {L"ab", {L"!key ctrl+a", L"!key ctrl+u"}, L"{\\Lab}"},
      {L"ab", {L"!key ctrl+a", L"!key ctrl+u", L"!key ctrl+u"}, L"ab"},
      {L"ab", {L"!key ctrl+a", L"!key ctrl+o", L"!key ctrl+z"}, L"ab"},
      {L"Some Text", {L"!key ctrl+a", L"!key ctrl+shift+u"}, L"SOME TEXT"},
      {L"Some Text", {L"!key ctrl+a", command(TextCommand::LowerCase)}, L"some text"},
      {L"ab", {L"!key ctrl+a", L"!key ctrl+x", L"!type c", L"!key ctrl+v"}, L"cab"},
      {L"ab", {L"!key shift+right", L"!key ctrl+c", L"!key end", L"!key ctrl+v", L"!key ctrl+v"}, L"abaa"},
      {L"one\\Ptwo", {L"!key ctrl+a", command(TextCommand::AlignCentre)}, L"\\pxqc;one\\Ptwo"},
      {L"{\\Lab}", {L"!key ctrl+a", L"!key ctrl+delete"}, L"ab"},
      {L"1", {L"!key end", command(TextCommand::InsertDegree)}, L"1%%D"},
  };
  for (const auto& c : cases) {
    const KxDbObjectId id = addMText(c.before);
    std::vector<EditStep> steps = c.steps;
    // Holds for each row, also for those in which the second key takes back the first and the
    // contents end as they began.
    EXPECT_EQ(edit(id, steps), kTextEdited);
    EXPECT_EQ(contentsOf(id), c.after) << c.before;
  }
}

TEST_F(FormattedEdit, HeightsOfTheWholeTextTakeIndentsAlong) {
  const KxDbObjectId id = addMText(L"\\pi2,l3,t8;one two");
  edit(id, {L"!key ctrl+a", [](InplaceSession& s) { InplaceFormatting(s).setTextHeight(L"20"); },
            [](InplaceSession& s) {
              const TextEditorParagraphFormat& format = s.model->paragraphAt(0)->format;
              // The indents in the contents are multiples of the text height. The left one is 3 ×
              // 10 = 30 before, and with the height doubled to 20 it has to be 3 × 20 = 60.
              EXPECT_NEAR(format.leftIndent, 6 * 10, 1e-9);
              EXPECT_EQ(s.model->mtext()->textHeight(), 20);
              // None of these three values may leave a step for undo. The single ctrl+z below has
              // to take back the height of 20, and would otherwise undo one of them instead.
              InplaceFormatting(s).setTextHeight(L"nothing");
              InplaceFormatting(s).setTextHeight(L"-1");
              InplaceFormatting(s).setObliqueAngle(86);
            },
            L"!key ctrl+z", [](InplaceSession& s) { EXPECT_EQ(s.model->mtext()->textHeight(), 10); }});
}

}  // namespace
