#include "host/kxcore/documents.h"
#include "host/kxgs/gs_view.h"
#include "host/view/drawing_view.h"
#include "kxbase/status.h"
#include "kxbase/string.h"
#include "platform/machine/clock.h"
#include "tests/kxmd/text/editor/inplace_test.h"

namespace {

using MultilineSession = InplaceTest;

TEST_F(MultilineSession, TheDrawingHasWhatWasTyped) {
  const KxDbObjectId id = addMText(L"old");
  EXPECT_EQ(edit(id, {L"new ", L"!key end", L"!key backspace", L"!key enter", L"\\50%", L"!key ctrl+enter"}),
            kTextEdited);
  EXPECT_EQ(contentsOf(id), L"new ol\\P\\\\50%");
  const KxDbObjectPointer<KxDbMText> text(id);
  EXPECT_EQ(text->visibility(), KxDb::kVisible);
}

TEST_F(MultilineSession, UndoAndRedoGoStepByStep) {
  EXPECT_EQ(after(L"ab", {L"xy", L"!key delete", L"!key ctrl+z"}), L"xyab");
  EXPECT_EQ(after(L"ab", {L"xy", L"!key delete", L"!key ctrl+z", L"!key ctrl+z"}), L"ab");
  EXPECT_EQ(after(L"ab", {L"xy", L"!key delete", L"!key ctrl+z", L"!key ctrl+z", L"!key ctrl+y"}), L"xyab");
  EXPECT_EQ(after(L"ab", {L"xy", L"!key ctrl+z", L"z", L"!key ctrl+y"}), L"zab");
  // At a line's end there is no word to delete, but the end.
  EXPECT_EQ(after(L"a\\Pb", {L"x", L"!key end", L"!key ctrl+delete", L"!key ctrl+z", L"!key ctrl+z"}),
            L"a\\Pb");
}

TEST_F(MultilineSession, EscAsksWhatToDoWithChanges) {
  EXPECT_EQ(after(L"old", {L"!key esc"}), L"old");
  EXPECT_EQ(after(L"old", {L"a", L"!key esc", L"!click no"}), L"old");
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
  after(L"a line that is long\\Pa\\Pb\\Pc\\Pd\\Pe\\Pf\\Pg",
        {L"!key end", expectCaretInView, L"!key ctrl+end", expectCaretInView, L"!key enter",
         expectCaretInView, L"!key ctrl+home", expectCaretInView, L"!key ctrl+end"});
  EXPECT_TRUE(view.target().isEqualTo({300, 200, 0}, {1, 1})) << view.target().x << "," << view.target().y;
}

TEST_F(MultilineSession, ShowsTheCaretAfterEachKey) {
  const EditStep think = [this](InplaceSession&) { host.machine.clock.advance(700); };
  after(L"ab", {think, L"!key right", [this](InplaceSession&) {
                  EXPECT_NE(drawing.view.surface.editLook.find(L"a|b"), std::wstring::npos)
                      << drawing.view.surface.editLook;
                }});
}

TEST_F(MultilineSession, ShowsWhatStandsBetweenLetters) {
  const auto look = [&](const wchar_t* contents) {
    std::wstring seen;
    after(contents, {L"!key ctrl+end", [&](InplaceSession&) { seen = drawing.view.surface.editLook; }});
    return seen;
  };
  EXPECT_EQ(look(L"a{\\H0.7x;\\S3/4;}b"), L"  a3/4b|\n");
  EXPECT_EQ(look(L"{\\H0.7x;\\S12#345;} {\\H0.7x;\\S+0.1^-0.25;}"), L"  12#345 +0.1^-0.25|\n");
  EXPECT_EQ(look(L"a\tb\\Pc"), L"  a\tb\n  c|\n");
  EXPECT_EQ(look(L"\\S1#2; x"), L"  1#2 x|\n");
  for (const wchar_t* alignment : {L"\\A0;", L"\\A1;", L"\\A2;"}) {
    const std::wstring high = std::wstring(L"a\\P") + alignment + L"\\S3/4;b\\Pc\\P\\S5/6;";
    EXPECT_EQ(look(high.c_str()), L"  a\n  3/4b\n  c\n  5/6|\n") << alignment;
  }
}

TEST_F(MultilineSession, KeepsItsDrawingOpen) {
  const EditStep close = [this](InplaceSession&) {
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
  KxDbObjectPointer<KxDbMText> reader;
  const auto read = [&](InplaceSession&) { reader = KxDbObjectPointer<KxDbMText>(id); };
  {
    KxDbObjectPointer<KxDbMText> text(id, KxDb::kForWrite);
    EXPECT_EQ(during({L"new", read}, [&] { return editor.editMText(text.get(), false, false, false); }),
              kTextNotEdited);
    text.release();  // it stays closed
  }
  EXPECT_EQ(reader->contents(), L"old");
}

TEST_F(MultilineSession, ASecondEditDoesntDisturbTheFirst) {
  KxDbMText other;
  other.setContents(L"other");
  const auto begin = [&](InplaceSession&) {
    EXPECT_EQ(editor.editMText(&other, false, false, false), kTextNotEdited);
    EXPECT_EQ(editor.pasteIntoMText(&other), kTextNotEdited);
  };
  EXPECT_EQ(after(L"old", {L"a", begin, L"b"}), L"abold");
}

}  // namespace
