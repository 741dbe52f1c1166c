/*
 * Drives the in-place editor with random keys, mouse drags and composed letters, and holds it to
 * PlainEdit, a plain account of the same text. The hook in each test asks next for a step: next
 * changes the plain text and answers what does the same in the editor, so that the two can be
 * compared before the following step. Mouse actions are carried out within next. The first test
 * compares text, caret and selection through one long edit and then checks the stored text; the
 * second breaks edits off halfway and checks that their surroundings are as before.
 */
#include "host/kxcore/documents.h"
#include "host/kxdb/journal.h"
#include "host/kxgs/gs_view.h"
#include "host/view/drawing_view.h"
#include "kxbase/string.h"
#include "platform/machine/clock.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/machine/windows.h"
#include "platform/user/input.h"
#include "platform/user/input_method.h"
#include "platform/user/user.h"
#include "tests/kxmd/text/editor/inplace_test.h"
#include "tests/kxmd/text/editor/plain_edit.h"
#include "tests/support/random_numbers.h"
#include "text/editor/input/mouse_targets.h"
#include "win/user_settings.h"

namespace {

class RandomSession : public InplaceTest {
 protected:
  RandomSession() {
    InplaceOptions::setAutoStack(false);
    // With numbering on, the editor could write labels that the plain text isn't told of.
    editor.options.numberingDisabled = true;
    drawing.view.surface.views.ofModel().setView({350, 150, 1}, {350, 150, 0}, KxGeVector3d::kYAxis, 300,
                                                 200);
  }

  // Does a random thing to the plain text, and answers the step with which the user does the same.
  std::wstring next(PlainEdit& plain) {
    // While letters are being composed, the step comes from goOnComposing alone, so no other key
    // gets in between.
    if (plain.isComposing) return goOnComposing(plain);
    // Shift and Ctrl each come up one time in three. Where key carries them but the plain call
    // isn't told, as with Backspace, the editor is expected to do the same with and without them.
    const bool shift = random() % 3 == 0, ctrl = random() % 3 == 0;
    const std::wstring key = std::wstring(L"!key ") + (shift ? L"shift+" : L"") + (ctrl ? L"ctrl+" : L"");
    switch (random() % 24) {
      case 0:
        return plain.backspace(), key + L"backspace";
      case 1:
        // Shift isn't sent, as Shift+Delete is an old key for Cut on Windows.
        return ctrl ? (plain.removeWord(), L"!key ctrl+delete") : (plain.remove(), L"!key delete");
      case 2:
      case 3:
        return plain.step(-1, shift, ctrl), key + L"left";
      case 4:
        return plain.step(1, shift, ctrl), key + L"right";
      case 5:
        return moveToLineEnd(plain, random() % 2, shift, random() % 3 == 0);
      case 6:
        return plain.undo(), L"!key ctrl+z";
      case 7:
        return plain.redo(), L"!key ctrl+y";
      case 8:
        return plain.type(L"\n"), L"!key enter";
      case 9:
        return plain.isOverwriting = !plain.isOverwriting, L"!key insert";
      case 10:
        return plain.compose(L"{\\", true), L"!accept {\\";
      case 11:
        return plain.changeLine(true, shift, false), key + L"down";
      case 12:
        return plain.changeLine(false, shift, false), key + L"up";
      case 13:
        // Shift settles both the way and the selection: Page Down comes with Shift here, and Page
        // Up without.
        return plain.changeLine(shift, shift, true), key + (shift ? L"pagedown" : L"pageup");
      case 14:
        return useMouse(plain);
      case 15:
        return plain.type(L"\t"), shift ? L"!key shift+tab" : L"!key tab";
      case 16:
        return plain.type(L"\u3000", PlainEdit::Typing), L"!key ctrl+shift+space";
      case 17:
        return plain.compose(L"ni", false), L"!compose ni";
      case 18:
        return dragFrame(plain);
      default:
        // "%%" and a letter or a number would become a sign.
        const std::wstring_view before = std::wstring_view(plain.now.text).substr(0, plain.start());
        // A remainder by 8 leaves out the last two of the ten characters, P and 1. The text before
        // the selection's start is what counts, since typing replaces the selection.
        const std::wstring typed(1, L"ab \\%{};P1"[random() % (before.ends_with(L"%%") ? 8 : 10)]);
        return plain.type(typed), L"!type " + typed;
    }
  }
  std::wstring goOnComposing(PlainEdit& plain) {
    // Three outcomes with equal chances: the letters are given up, they become "nih" and stay
    // open, or "a%" is accepted in their place.
    if (random() % 3 == 0) return plain.compose(L"", true), L"!compose";
    return random() % 2 ? (plain.compose(L"nih", false), L"!compose nih")
                        : (plain.compose(L"a%", true), L"!accept a%");
  }
  static std::wstring moveToLineEnd(PlainEdit& plain, bool isForward, bool shift, bool whole) {
    plain.lineEnd(isForward, shift, whole);
    return std::wstring(L"!key ") + (shift ? L"shift+" : L"") + (whole ? L"ctrl+" : L"") +
           (isForward ? L"end" : L"home");
  }
  // Clicks at a character, or drags from one to another, when both can be seen.
  std::wstring useMouse(PlainEdit& plain) {
    // Gives a place up to 6 characters to either side of the caret, held within the text: with the
    // caret at 3, a draw of 0 means -3 and becomes 0.
    const auto nearCaret = [&] {  // which is in view
      return std::clamp(plain.now.active + static_cast<int>(random() % 13) - 6, 0, plain.size());
    };
    const int from = nearCaret(), to = nearCaret();
    const auto first = pixelOf(from);
    // The hook needs a step to hand out, and a wait changes neither side.
    if (!first) return L"!wait 1";
    // A drag is tried only from a bare caret, since one that starts on selected text could move
    // it. With a selection, the action is a mere click.
    const bool isDrag = plain.now.anchor == plain.now.active;
    host.machine.clock.advance(10'000);  // no double click
    use(L"!press", *first);
    plain.click(from);
    const auto last = isDrag ? pixelOf(to) : std::nullopt;  // the caret may have moved the view
    if (last) {
      plain.drag(from, to);
      use(L"!move", *last);
    }
    use(L"!release", last.value_or(*first));
    // The focus goes to the main window and back. The plain text isn't told, so the next
    // comparison expects caret and selection to live through it.
    SetFocus(host.machine.windows.main);
    SetFocus(editor.session()->drawingView);
    return L"!wait 1";
  }
  // A mark of the ruler or the text's lower edge. What the drag changed is undone then.
  std::wstring dragFrame(PlainEdit& plain) {
    const InplaceSession& session = *editor.session();
    const auto from = pixelOfFrame();
    if (!from) return L"!wait 1";
    // A copy of its own, because the drag may change the contents that are compared with it at the
    // end.
    const std::wstring before(session.model->mtext()->contents().view());
    host.machine.clock.advance(10'000);  // no double click
    use(L"!press", *from);
    // The plain text notes a change to undo, while its words, caret and selection are expected to
    // match the editor's during the drag.
    plain.changeLook();
    use(L"!move", {from->x + static_cast<int>(random() % 200), from->y + static_cast<int>(random() % 50)});
    EXPECT_EQ(stateOf(*session.model), plain.now);
    use(L"!release", *from);
    EXPECT_EQ(GetCapture(), nullptr);
    // Fed in directly and not answered to the hook, so that the contents after the undo can be
    // checked right here.
    host.machine.input.take(Step::parse(L"!key ctrl+z"));
    host.machine.pump.run();
    plain.undo();
    EXPECT_EQ(session.model->mtext()->contents(), before);
    return plain.type(L"a"), L"!type a";  // so that the drag isn't done again
  }
  std::optional<POINT> pixelOfFrame() {
    const InplaceSession& session = *editor.session();
    const TextEditorColumnBox& text = session.model->columns().column(0)->extents;
    const KxGePoint3d foot{text.origin.x + 5, text.bottom(), text.origin.z};
    // Two times in three the search starts at the tip of the column on the ruler, otherwise at the
    // foot of the text, in both cases 0 to 59 pixels further right.
    auto pixel = session.display.textToScreen(random() % 3 ? rulerOf(session)->columnTipPosition() : foot);
    if (!pixel) return {};
    pixel->x += static_cast<int>(random() % 60);
    // Looks at 30 pixels downwards and takes a fitting one with a chance of one in four, so that
    // different spots come up. It may pass all of them by and find nothing, which callers have to
    // expect.
    for (int down = 0; down < 30; ++down, ++pixel->y) {
      CRect view;
      GetClientRect(session.drawingView, &view);
      const KxGePoint3d at = session.display.screenToText(pixel->x, pixel->y);
      const auto part = rulerPartAt(session, at);
      using Part = InplaceRuler::Part;
      const bool isMark = part && *part != Part::Body && *part != Part::TabTypeBox;
      if (view.PtInRect(*pixel) && (isMark || (!part && edgeAt(session, at))) && random() % 4 == 0)
        return pixel;
    }
    return {};
  }
  void use(const wchar_t* verb, const POINT& at) {
    host.machine.input.take(Step::parse(text::format(L"%s %d %d", verb, at.x, at.y)));
    host.machine.pump.run();
  }
  // Left of the character's middle.
  std::optional<POINT> pixelOf(int character) const {
    const InplaceSession& session = *editor.session();
    TextEditorLocation place(*session.model);
    // The model's offsets are one ahead of the plain text's: character 0 starts at offset 1.
    place.setCharOffset(character + 1, TextSide::Start);
    const TextEditorFragment& fragment = *place.getFragment();
    const TextEditorLine& line = *place.getLine();
    const auto pixel = session.display.textToScreen(
        {fragment.x() + fragment.advance() / 4, (line.textTop() + line.textBottom()) / 2, 0});
    CRect view;
    GetClientRect(session.drawingView, &view);
    if (!pixel || !view.PtInRect(*pixel)) return {};
    const KxGePoint3d at = session.display.screenToText(pixel->x, pixel->y);
    // The whole pixel may lie a little off the point aimed at, so it is turned back into the
    // text's coordinates. Past 45 percent of the width it is refused, as a click near the middle
    // might go to either side.
    const bool isLeft = at.x > fragment.x() && at.x < fragment.x() + fragment.advance() * 0.45;
    const bool isText =
        session.model->isPointInColumns(at) && !rulerPartAt(session, at) && !edgeAt(session, at);
    return isLeft && isText ? pixel : std::nullopt;
  }

  unsigned random() { return static_cast<unsigned>(numbers() >> 8); }

  RandomNumbers numbers;
};

TEST_F(RandomSession, KeepsTextCaretAndSelection) {
  const KxDbObjectId id = addMText(L"some text\\Pon two lines");
  PlainEdit plain(L"some text\non two lines");
  std::vector<std::wstring> lastSteps;
  // Wide enough that these short lines don't wrap, so a line of the plain text is also one on the
  // screen. Up, Down, Home and End depend on that.
  KxDbObjectPointer<KxDbMText>(id, KxDb::kForWrite)->setWidth(100'000);
  // Lowered before it is tested, so 2999 steps are taken, and some more if letters are still being
  // composed then.
  int left = 3000;
  host.machine.user.more = [&]() -> std::optional<std::wstring> {
    const PlainEdit::State state = stateOf(*editor.session()->model);
    if (state != plain.now) {
      ADD_FAILURE() << state << "\ninstead of " << plain.now << "\nafter "
                    << testing::PrintToString(lastSteps) << " in "
                    << editor.session()->model->mtext()->contents();
      return std::nullopt;
    }
    // What is only composed goes with the edit.
    if (--left <= 0 && !plain.isComposing) return std::nullopt;
    lastSteps.push_back(next(plain));
    if (lastSteps.size() > 12) lastSteps.erase(lastSteps.begin());
    return lastSteps.back();
  };
  const KxDbObjectPointer<KxDbMText> text(id, KxDb::kForWrite);
  editor.editMText(text.get(), true, false, false);
  // Empty lines at the end go with the edit.
  const auto withoutEnd = [](std::wstring lines) { return lines.erase(lines.find_last_not_of(L'\n') + 1); };
  // A fresh editor reads the stored contents, so that what was written is checked and not just
  // what the session held.
  TextEditor kept;
  kept.loadFromMText(*text, PercentSigns::Escape);
  EXPECT_EQ(withoutEnd(stateOf(kept).text), withoutEnd(plain.now.text));
  kept.freeParagraphs();
}

// Also while the mouse is pressed, or letters are composed.
TEST_F(RandomSession, LeavesNothingBehindWhereverItEnds) {
  const GsView& view = drawing.view.surface.views.ofModel();
  // Taken once before all rounds, so small shifts of the view left behind by single edits would
  // add up and be noticed.
  const KxGePoint3d target = view.target();
  const UINT blinkTime = GetCaretBlinkTime();
  for (int round = 0; round < 20; ++round) {
    const KxDbObjectId id = addMText(L"some text\\Pon two lines");
    PlainEdit plain(L"some text\non two lines");
    // With 2, the hook takes two steps from next. The call after them, at -1, begins something
    // without finishing it, the one at -2 ends the edit with Esc or without a step, and later ones
    // answer no.
    int left = static_cast<int>(random() % 30);
    host.machine.user.more = [&]() -> std::optional<std::wstring> {
      if (left-- > 0) {
        EXPECT_EQ(stateOf(*editor.session()->model), plain.now);
        return next(plain);
      }
      if (left == -2) return random() % 2 ? std::optional<std::wstring>(L"!esc") : std::nullopt;
      if (left < -2) return L"!click no";  // doesn't keep the changes
      // The mark is pressed and not released, so the edit ends in the midst of a drag.
      if (const auto mark = random() % 3 == 0 ? pixelOfFrame() : std::nullopt)
        return use(L"!press", *mark), L"!wait 1";
      const auto first = pixelOf(plain.now.active), last = pixelOf(plain.size() / 2);
      // Letters are composed and left open when a place can't be seen, and otherwise one time in
      // three.
      if (!first || !last || random() % 3 == 0) return L"!compose ni";
      use(L"!press", *first);
      if (random() % 2) use(L"!move", *last);
      return L"!wait 1";
    };
    // Counted before the text is opened and compared after the block has closed it, so that the
    // test's own hold on it doesn't show up.
    const Ledger::Counts held = host.machine.ledger.counts();
    {
      const KxDbObjectPointer<KxDbMText> text(id, KxDb::kForWrite);
      editor.editMText(text.get(), true, false, false);
    }
    // Goes to the input method itself, as the edit is over, and comes before the count, which an
    // open composition could disturb.
    host.machine.inputMethod.take(Step::parse(L"!compose"));  // the user has given it up
    host.machine.pump.run();
    EXPECT_EQ(host.machine.ledger.heldSince(held), L"");
    EXPECT_EQ(GetCapture(), nullptr);
    EXPECT_EQ(GetCaretBlinkTime(), blinkTime);
    // The tolerance of 1 lets tiny differences pass.
    EXPECT_TRUE(view.target().isEqualTo(target, {1, 1}));
    // The text has to be visible again whether its changes were kept or not.
    EXPECT_EQ(KxDbObjectPointer<KxDbMText>(id)->visibility(), KxDb::kVisible);
  }
}

}  // namespace
