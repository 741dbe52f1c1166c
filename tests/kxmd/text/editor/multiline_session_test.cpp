/*
 * Plays typed text, keys, clicks and callbacks into an in-place session and checks what the
 * drawing holds afterwards. Most tests go through after(), which answers the contents left behind,
 * or through edit() on a text they have made themselves. Callbacks among the steps look at the
 * running session, since the caret, the view and the shown look can't be judged once it has ended.
 * The caret begins ahead of the first letter, so what is typed first lands in front of the old
 * words.
 */
#include "host/kxcore/documents.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/fields/field_evaluators.h"
#include "host/kxgs/gs_view.h"
#include "host/view/drawing_view.h"
#include "kxbase/status.h"
#include "kxbase/string.h"
#include "kxdb/database.h"
#include "kxdb/field.h"
#include "platform/machine/clock.h"
#include "tests/kxmd/text/editor/inplace_test.h"
#include "text/editor/command_numbers.h"

namespace {

using MultilineSession = InplaceTest;

TEST_F(MultilineSession, TheDrawingHasWhatWasTyped) {
  const KxDbObjectId id = addMText(L"old");
  // The end and backspace keys take the d of "old", enter becomes \\P, and the typed backslash is
  // doubled in the contents, where a single one would begin a format code.
  EXPECT_EQ(edit(id, {L"new ", L"!key end", L"!key backspace", L"!key enter", L"\\50%", L"!key ctrl+enter"}),
            kTextEdited);
  EXPECT_EQ(contentsOf(id), L"new ol\\P\\\\50%");
  const KxDbObjectPointer<KxDbMText> text(id);
  EXPECT_EQ(text->visibility(), KxDb::kVisible);
}

TEST_F(MultilineSession, UndoAndRedoGoStepByStep) {
  EXPECT_EQ(after(L"ab", {L"xy", L"!key delete", L"!key ctrl+z"}), L"xyab");
  // The first undo brings the deleted a back, and the second takes x and y away together, as
  // letters typed in one run are one step.
  EXPECT_EQ(after(L"ab", {L"xy", L"!key delete", L"!key ctrl+z", L"!key ctrl+z"}), L"ab");
  EXPECT_EQ(after(L"ab", {L"xy", L"!key delete", L"!key ctrl+z", L"!key ctrl+z", L"!key ctrl+y"}), L"xyab");
  // Typing after an undo drops what could have been redone, so ctrl+y finds nothing and xy doesn't
  // come back.
  EXPECT_EQ(after(L"ab", {L"xy", L"!key ctrl+z", L"z", L"!key ctrl+y"}), L"zab");
  // At a line's end there is no word to delete, but the end.
  EXPECT_EQ(after(L"a\\Pb", {L"x", L"!key end", L"!key ctrl+delete", L"!key ctrl+z", L"!key ctrl+z"}),
            L"a\\Pb");
}

// A long text takes no more room in the drawing's history than what has changed, and who refers to a field
// still finds it.
TEST_F(MultilineSession, FieldsThatStayAreTheSameObjects) {
  std::wstring value = L"1";
  // Answers whatever value holds when it is called. The fields evaluated in the loop below
  // therefore get 1, 11, 111 and 1111, and one that is worked out again later gets 11111.
  host.fieldEvaluators.byName[L"Say"] = [&](std::wstring_view, const KxDbField&) { return value; };
  const KxDbObjectId id = addMText(L"");
  {
    const KxDbObjectPointer<KxDbMText> text(id, KxDb::kForWrite);
    KxArray<KxDbField*> fields;
    for (int i = 0; i < 4; ++i) {
      fields.append(new KxDbField);
      fields.last()->setFieldCode(L"\\Say it");
      fields.last()->evaluate();
      value += L"1";
    }
    text->setContents(L"%<\\_FldIdx 0>%a%<\\_FldIdx 1>%b%<\\_FldIdx 2>%c%<\\_FldIdx 3>%", fields);
  }
  const auto fieldsNow = [&] {
    KxDbObjectId whole;
    KxDbObjectPointer<KxDbMText>(id)->getField(L"TEXT", whole);
    return KxDbObjectPointer<KxDbField>(whole)->childIds();
  };
  const KxArray<KxDbObjectId> before = fieldsNow();
  Journal& journal = drawing.database->state().journal;
  // Each edit is a step of its own in the drawing's journal, so that one undo below takes back a
  // whole session.
  const auto editInStep = [&](const std::vector<EditStep>& steps) {
    journal.beginStep(L"edit");
    edit(id, steps);
    journal.endStep();
  };
  editInStep({L"x", L"!key delete", L"!key ctrl+z", L"!key end", L"y"});
  EXPECT_EQ(contentsOf(id), L"x1a11b111c1111y");
  EXPECT_EQ(fieldsNow(), before);

  // The second one goes, and the third one is worked out anew.
  editInStep({L"!key ctrl+home", L"!key right", L"!key right", L"!key right", L"!key delete", L"!key right",
              L"!key shift+right", command(TextCommand::UpdateField)});
  EXPECT_EQ(contentsOf(id), L"x1ab11111c1111y");
  const KxArray<KxDbObjectId> after = fieldsNow();
  ASSERT_EQ(after.length(), 3);
  EXPECT_EQ(after[0], before[0]);
  // The updated field is a new object, while its neighbours on both sides keep their ids.
  EXPECT_NE(after[1], before[2]);
  EXPECT_EQ(after[2], before[3]);
  journal.undo();
  EXPECT_EQ(contentsOf(id), L"x1a11b111c1111y");
  EXPECT_EQ(fieldsNow(), before);
  journal.undo();
  EXPECT_EQ(contentsOf(id), L"1a11b111c1111");
  journal.redo();
  journal.redo();
  EXPECT_EQ(contentsOf(id), L"x1ab11111c1111y");
}

TEST_F(MultilineSession, EscAsksWhatToDoWithChanges) {
  EXPECT_EQ(after(L"old", {L"!key esc"}), L"old");
  EXPECT_EQ(after(L"old", {L"a", L"!key esc", L"!click no"}), L"old");
  // Cancel leads back into the session with the caret still behind a, so b follows it before the
  // second question is answered with yes.
  EXPECT_EQ(after(L"old", {L"a", L"!key esc", L"!click cancel", L"b", L"!key esc", L"!click yes"}), L"abold");

  EXPECT_EQ(after(L"old", {L"a", L"!key esc", L"!click 1000", L"!click no"}), L"old");
  EXPECT_EQ(after(L"old", {L"a", L"!key esc"}), L"old");
}

TEST_F(MultilineSession, TheViewFollowsTheCaretAndComesBack) {
  GsView& view = drawing.view.surface.views.ofModel();
  view.setView({300, 200, 1}, {300, 200, 0}, KxGeVector3d::kYAxis, 90, 60);
  const auto expectCaretInView = [](InplaceSession& session) {
    RECT shown;
    GetClientRect(session.drawingView, &shown);
    const auto caret = session.display.textToScreen(session.display.caretPoint());
    ASSERT_TRUE(caret);
    EXPECT_TRUE(caret->x >= 0 && caret->x < shown.right && caret->y >= 0 && caret->y < shown.bottom)
        << caret->x << "," << caret->y;
  };
  // The last key takes the caret to the far end once more, so the check below can't pass merely
  // because the session ended where it began.
  after(L"a line that is long\\Pa\\Pb\\Pc\\Pd\\Pe\\Pf\\Pg",
        {L"!key end", expectCaretInView, L"!key ctrl+end", expectCaretInView, L"!key enter",
         expectCaretInView, L"!key ctrl+home", expectCaretInView, L"!key ctrl+end"});
  EXPECT_TRUE(view.target().isEqualTo({300, 200, 0}, {1, 1})) << view.target().x << "," << view.target().y;
}

TEST_F(MultilineSession, ShowsTheCaretAfterEachKey) {
  // Lets time pass ahead of the key, so that the caret has to show right after it whatever the
  // clock says.
  const EditStep think = [this](InplaceSession&) { host.machine.clock.advance(700); };
  after(L"ab", {think, L"!key right", [this](InplaceSession&) {
                  EXPECT_NE(drawing.view.surface.editLook.find(L"a|b"), std::wstring::npos)
                      << drawing.view.surface.editLook;
                }});
}

TEST_F(MultilineSession, ShowsWhatStandsBetweenLetters) {
  // Goes to the end first, which is why the caret's bar stands behind the last letter in each
  // expected look. Lines begin with two blanks and end with a line feed.
  const auto look = [&](const wchar_t* contents) {
    std::wstring seen;
    after(contents, {L"!key ctrl+end", [&](InplaceSession&) { seen = drawing.view.surface.editLook; }});
    return seen;
  };
  EXPECT_EQ(look(L"a{\\H0.7x;\\S3/4;}b"), L"  a3/4b|\n");
  EXPECT_EQ(look(L"{\\H0.7x;\\S12#345;} {\\H0.7x;\\S+0.1^-0.25;}"), L"  12#345 +0.1^-0.25|\n");
  EXPECT_EQ(look(L"a\tb\\Pc"), L"  a\tb\n  c|\n");
  EXPECT_EQ(look(L"a\t\tb\t\\Pc\t"), L"  a\t\tb\t\n  c\t|\n");
  EXPECT_EQ(look(L"\\S1#2; x"), L"  1#2 x|\n");
  EXPECT_EQ(look(L"\ta\\P\\Pb"), L"  \ta\n  \n  b|\n");
  // The tall fraction must stay on one line with b, however \\A0 to \\A2 shift the two against
  // each other.
  for (const wchar_t* alignment : {L"\\A0;", L"\\A1;", L"\\A2;"}) {
    const std::wstring high = std::wstring(L"a\\P") + alignment + L"\\S3/4;b\\Pc\\P\\S5/6;";
    EXPECT_EQ(look(high.c_str()), L"  a\n  3/4b\n  c\n  5/6|\n") << alignment;
  }
}

TEST_F(MultilineSession, ShowsColumnsOfOneLine) {
  const KxDbObjectId id = addMText(L"a\\Nb");
  {
    const KxDbObjectPointer<KxDbMText> text(id, KxDb::kForWrite);
    text->setWidth(100);
    text->setColumnType(KxDbMText::kStaticColumns);
    text->setColumnCount(2);
    // Two columns of 45 and the gutter of 10 fill the width of 100.
    text->setColumnWidth(45);
    text->setColumnGutterWidth(10);
  }
  edit(id, {L"!key ctrl+end",
            [&](InplaceSession&) { EXPECT_EQ(drawing.view.surface.editLook, L"  a \u00A6 b|\n"); }});
}

TEST_F(MultilineSession, KeepsItsDrawingOpen) {
  const EditStep close = [this](InplaceSession&) {
    // The direct call is refused with a status. The other one is judged by its effect: the drawing
    // is still current, and the session still takes the b.
    EXPECT_EQ(host.documents.closeDocument(&drawing), Kstx::eNotApplicable);
    host.documents.appContextCloseDocument(&drawing);
    ASSERT_EQ(host.documents.current(), &drawing);
  };
  EXPECT_EQ(after(L"a", {close, L"b"}), L"ba");
}

TEST_F(MultilineSession, AnEmptiedTextKeepsItsContentsUnlessItMayBeEmpty) {
  const KxDbObjectId id = addMText(L"old");
  EXPECT_EQ(edit(id, {L"!key ctrl+a", L"!key delete", L"!key enter"}), kTextNotEdited);
  EXPECT_EQ(contentsOf(id), L"old");
}

TEST_F(MultilineSession, NothingIsWrittenToATextThatCantBeOpenedAgain) {
  const KxDbObjectId id = addMText(L"old");
  // Declared outside of the session so that the text is still open for reading when the session
  // ends and wants to write to it.
  KxDbObjectPointer<KxDbMText> reader;
  const auto read = [&](InplaceSession&) { reader = KxDbObjectPointer<KxDbMText>(id); };
  {
    KxDbObjectPointer<KxDbMText> text(id, KxDb::kForWrite);
    EXPECT_EQ(during({L"new", read}, [&] { return editor.editMText(text.get(), false, false, false); }),
              kTextNotEdited);
    // Without this the pointer would close the text once more at the end of the block.
    text.release();  // it stays closed
  }
  EXPECT_EQ(reader->contents(), L"old");
}

TEST_F(MultilineSession, ASecondEditDoesntDisturbTheFirst) {
  KxDbMText other;
  other.setContents(L"other");
  // Runs as a step of the first session, so both calls come while that one is still open. They are
  // turned down, and b still lands behind a.
  const auto begin = [&](InplaceSession&) {
    EXPECT_EQ(editor.editMText(&other, false, false, false), kTextNotEdited);
    EXPECT_EQ(editor.pasteIntoMText(&other), kTextNotEdited);
  };
  EXPECT_EQ(after(L"old", {L"a", begin, L"b"}), L"abold");
}

}  // namespace
