/*
 * Sends keys, composed letters and window messages to the in-place editor and compares what they
 * leave in the text. Steps given as strings play the user, while lambdas between them run with the
 * live session and can look at focus, pictures or caret. Composition, dialogs and other windows
 * are covered because each can take input away from the text or give it back.
 */
#include "host/frame/host_window.h"
#include "tests/kxmd/text/editor/drawn_text.h"
#include "win/user_settings.h"
#include "win/window.h"

namespace {

class EditInput : public DrawnText {
 protected:
  // Each call makes a new text, so cases don't build on each other. The caret starts in front,
  // which is why a typed x gives "xold".
  std::wstring after(const std::vector<EditStep>& steps) {
    const KxDbObjectId id = addMText(L"old");
    edit(id, steps);
    return contentsOf(id);
  }
};

TEST_F(EditInput, ComposedTextStandsAsItReads) {
  // Braces and backslashes are escaped on the way in, otherwise they would be read as formatting.
  EXPECT_EQ(after({L"!compose ni", L"!accept C:\\Plan {50%}"}), L"C:\\\\Plan \\{50%\\}old");
  EXPECT_EQ(after({L"!compose ni", L"!compose nih", L"!compose", L"x"}), L"xold");
  // Letters still being composed at ctrl+enter don't get into the contents.
  EXPECT_EQ(after({L"!compose ni", L"!key ctrl+enter"}), L"old");
}

TEST_F(EditInput, ACompositionTakesTheSelectionOnlyWhenItHasText) {
  EXPECT_EQ(after({L"!key ctrl+a", L"!compose n", L"!accept new"}), L"new");
  const auto cancel = [&](InplaceSession& session) {
    PostMessageW(session.drawingView, WM_IME_STARTCOMPOSITION, 0, 0);
    // Without flags in its last argument, the message announces neither composed letters nor a
    // result.
    PostMessageW(session.drawingView, WM_IME_COMPOSITION, 0, 0);
    PostMessageW(session.drawingView, WM_IME_ENDCOMPOSITION, 0, 0);
  };
  // Had the empty composition taken the selection, "old" would be gone before the x.
  EXPECT_EQ(after({L"!key ctrl+a", cancel, L"!key end", L"x"}), L"oldx");
}

// Between its letters and those of the next line.
TEST_F(EditInput, ComposedTextIsUnderlinedInItsOwnLine) {
  const KxDbObjectId id = addMText(L"H\\PH\\PH");
  KxDbObjectPointer<KxDbMText>(id, KxDb::kForWrite)->setLineSpacingFactor(2);
  edit(id, {L"!key ctrl+home", L"!compose ni", [&](InplaceSession& session) {
              session.transient->caretPhase = CaretPhase::Shown;
              const Elements line = pictureOf(session, InplaceSlot::Composition),
                             letters = pictureOf(session);
              ASSERT_EQ(line.size(), 1u);
              // Three H and the two composed letters.
              ASSERT_EQ(letters.size(), 5u);
              const auto lowest = [](const Picture::Element& letter) {
                return std::min_element(letter.points.begin(), letter.points.end(),
                                        [](auto& a, auto& b) { return a.y < b.y; })
                    ->y;
              };
              const double y = line[0].points[0].y;
              EXPECT_LE(y, lowest(letters[0]));
              EXPECT_GT(y, lowest(letters[0]) - 3);
            }});
}

TEST_F(EditInput, DialogsKeepWhatIsTypedIntoThem) {
  std::unique_ptr<InplaceDialogScope> dialog;
  const auto open = [&](InplaceSession& session) { dialog = std::make_unique<InplaceDialogScope>(session); };
  const auto close = [&](InplaceSession&) { dialog.reset(); };
  // If the scope let keys through, ctrl+z would take back the a and delete would eat the o.
  EXPECT_EQ(after({L"a", open, L"b", L"!key ctrl+z", L"!key delete", close, L"c"}), L"acold");
}

TEST_F(EditInput, ATextKeyInAnotherWindowGoesBackToTheText) {
  const HWND elsewhere = host.statusBar.handle();
  const auto leave = [&](InplaceSession&) { SetFocus(elsewhere); };
  const auto check = [&](InplaceSession& session) { EXPECT_EQ(GetFocus(), session.drawingView); };
  const auto checkAway = [&](InplaceSession&) { EXPECT_EQ(GetFocus(), elsewhere); };
  // Delete takes the o and x goes in its place, both pressed while the status bar had the focus.
  // F5 and F3 leave the focus there.
  EXPECT_EQ(
      after({leave, L"!key delete", check, leave, L"x", check, leave, L"!key f5", L"!key f3", checkAway}),
      L"xld");
}

TEST_F(EditInput, TheUsersOwnBlinkTimeComesBack) {
  const UINT before = GetCaretBlinkTime();
  // The blink time belongs to the user's session rather than to one window, so a changed value
  // would outlast the edit.
  after({[&](InplaceSession&) { EXPECT_NE(GetCaretBlinkTime(), before); }});
  EXPECT_EQ(GetCaretBlinkTime(), before);
}

}  // namespace
