/*
 * Drives a running edit with presses, moves and releases at pixels that are worked out from what
 * the session shows at that moment. Each step gets the session, may check what the input before it
 * has done, and returns the next line of input. The tests drag over text, selections, list labels,
 * the ruler and the frame, and finally check that the view follows the caret. Positions are
 * computed anew in each step, because layout and view can change with every input.
 */
#include "host/kxcore/variables.h"
#include "host/kxgs/camera.h"
#include "host/kxgs/gs_view.h"
#include "host/view/drawing_view.h"
#include "kxbase/string.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "tests/kxmd/text/editor/inplace_test.h"
#include "text/view/inplace_transient.h"
#include "text/view/ruler.h"

namespace {

// The user points with the mouse at what the running edit shows.
class EditWithMouse : public InplaceTest {
 protected:
  using Step = std::function<std::wstring(InplaceSession&)>;

  // Looks straight down at the point where the texts are placed. The view is 600 by 400 units on
  // 1200 by 800 pixels, so one unit is two pixels.
  EditWithMouse() { view.setView({300, 200, 1}, {300, 200, 0}, KxGeVector3d::kYAxis, 600, 400); }

  // Unlike a list of fixed inputs, a step here is asked for its line only when the editor wants
  // one. A step that just looks must still return an input, and a key that moves the caret does no
  // harm there. The edit ends when the steps run out.
  void editWith(KxDbObjectId id, const std::vector<Step>& steps) {
    const KxDbObjectPointer<KxDbMText> text(id, KxDb::kForWrite);
    auto next = steps.begin();
    host.machine.user.more = [&]() -> std::optional<std::wstring> {
      if (next == steps.end() || !editor.session()) return std::nullopt;
      return (*next++)(*editor.session());
    };
    editor.editMText(text.get(), true, false, false);
    host.machine.user.more = nullptr;
    EXPECT_EQ(next, steps.end()) << "the edit ended early";
  }

  // Remembers the place, so a release that follows happens where the mouse was last pressed or
  // moved.
  std::wstring with(const wchar_t* verb, const POINT& at) {
    last_ = at;
    return std::wstring(verb) + L' ' + std::to_wstring(at.x) + L' ' + std::to_wstring(at.y);
  }
  // A little to the right of a character's left edge.
  POINT pixelOf(const InplaceSession& session, int character) const {
    TextEditorLocation place(*session.model);
    // Characters count from 0 for the tests and from 1 in the model. The start side picks the
    // fragment that begins with this character and not the one that ends before it.
    place.setCharOffset(character + 1, TextSide::Start);
    const TextEditorFragment& fragment = *place.getFragment();
    const TextEditorLine& line = *place.getLine();
    return pixelAt(session, {fragment.x() + fragment.advance() / 4, (line.textTop() + line.textBottom()) / 2,
                             session.model->columns().column(0)->frame.origin.z});
  }
  // The point goes from the layout into the world, through the transform with which the edit is
  // displayed, and then to the device. The display transform matters where a text is shown larger
  // than it is.
  POINT pixelAt(const InplaceSession& session, const KxGePoint3d& inText) const {
    const KxGePoint3d at = view.worldToDeviceMatrix() * session.display.displayTransform() *
                           (session.model->layoutToWorld() * inText);
    return {static_cast<LONG>(std::lround(at.x)), static_cast<LONG>(std::lround(at.y))};
  }

  // Needs a press or a move before it, which sets the place.
  std::wstring release() { return with(L"!release", last_); }

  GsView& view = drawing.view.surface.views.ofModel();

 private:
  POINT last_;
};

TEST_F(EditWithMouse, SelectsByDraggingWordsAndLines) {
  const KxDbObjectId id = addMText(L"one two three\\Pfour");
  const auto selected = [](InplaceSession& session) {
    return std::pair(session.model->anchorOffset() - 1, session.model->activeOffset() - 1);
  };
  editWith(id, {[&](InplaceSession& s) { return with(L"!press", pixelOf(s, 1)); },
                [&](InplaceSession& s) { return with(L"!move", pixelOf(s, 6)); },
                [&](InplaceSession& s) {
                  EXPECT_EQ(selected(s), std::pair(1, 6));
                  return release();
                },
                [&](InplaceSession& s) { return with(L"!dblclick", pixelOf(s, 5)); },
                [&](InplaceSession& s) {
                  // The word two is 4 to 7, and the double click takes the blank behind it along.
                  EXPECT_EQ(selected(s), std::pair(4, 8));
                  return with(L"!press", pixelOf(s, 5));  // soon after: the whole paragraph
                },
                [&](InplaceSession& s) {
                  EXPECT_EQ(selected(s), std::pair(0, 13));
                  return release();
                }});
}

// The machine's clock stands still while it reads its steps from a file.
TEST_F(EditWithMouse, TakesAParagraphOnlyWithAThirdClickAtOnePlace) {
  // The first click is always at character 5. In the first two cases the last click is at another
  // place, in the third a key lies between the clicks. Each time just the caret may be left, not
  // the whole paragraph 0 to 13. As no time passes between the clicks, place and keys have to make
  // the difference.
  const struct {
    const wchar_t* first;  // a word, or a part of it
    const wchar_t* between;
    int second;
    std::pair<int, int> selected;
  } cases[] = {
      {L"!press", L"!key shift+right", 9, {9, 9}},
      {L"!dblclick", L"", 9, {9, 9}},
      {L"!dblclick", L"!key shift+right", 5, {5, 5}},
  };
  for (const auto& one : cases) {
    const KxDbObjectId id = addMText(L"one two three");
    std::vector<Step> steps{[&](InplaceSession& s) { return with(one.first, pixelOf(s, 5)); },
                            [&](InplaceSession&) { return release(); }};
    if (*one.between) steps.push_back([&](InplaceSession&) { return std::wstring(one.between); });
    steps.push_back([&](InplaceSession& s) { return with(L"!press", pixelOf(s, one.second)); });
    steps.push_back([&](InplaceSession&) { return release(); });
    steps.push_back([&](InplaceSession& s) {
      EXPECT_EQ(std::pair(s.model->anchorOffset() - 1, s.model->activeOffset() - 1), one.selected);
      return std::wstring(L"!key end");
    });
    editWith(id, steps);
  }
}

TEST_F(EditWithMouse, DragsTheSelectedTextToAnotherPlace) {
  // Marks "two " with a double click and drags it. The second of waiting keeps the next press from
  // counting as a third click, which would mark the paragraph. Ctrl goes down before the release
  // and up after it, since it has to be held when the text is dropped.
  const auto drag = [&](bool copies, int to) {
    const KxDbObjectId id = addMText(L"one two three");
    std::vector<Step> steps{[&](InplaceSession& s) { return with(L"!dblclick", pixelOf(s, 5)); },
                            [](InplaceSession&) { return std::wstring(L"!wait 1000"); },
                            [&](InplaceSession& s) { return with(L"!press", pixelOf(s, 5)); },
                            [&, to](InplaceSession& s) { return with(L"!move", pixelOf(s, to)); }};
    if (copies) steps.push_back([](InplaceSession&) { return std::wstring(L"!keydown ctrl"); });
    steps.push_back([&](InplaceSession&) { return release(); });
    if (copies) steps.push_back([](InplaceSession&) { return std::wstring(L"!keyup ctrl"); });
    editWith(id, steps);
    return contentsOf(id);
  };
  EXPECT_EQ(drag(false, 0), L"two one three");
  // Character 10 is the r of three, so the word lands between th and ree.
  EXPECT_EQ(drag(false, 10), L"one thtwo ree");
  EXPECT_EQ(drag(true, 0), L"two one two three");
  // Character 5 lies within the marked text itself, and a drop there changes nothing.
  EXPECT_EQ(drag(false, 5), L"one two three");
}

TEST_F(EditWithMouse, PlacesTheCaretBehindALabelThatIsClicked) {
  // The label takes the characters 0 to 2, number, dot and gap, and the text starts at 3. Ten
  // pixels to the left of that is still in the gap.
  const auto beforeText = [this](InplaceSession& s) {  // at the end of the gap
    POINT at = pixelOf(s, 3);
    at.x -= 10;
    return at;
  };
  const auto atNumber = [this](InplaceSession& s) { return pixelOf(s, 0); };
  const auto atGap = [this](InplaceSession& s) { return pixelOf(s, 2); };
  for (const std::function<POINT(InplaceSession&)>& place :
       std::initializer_list<std::function<POINT(InplaceSession&)>>{atNumber, atGap, beforeText})
    for (const bool isDouble : {true, false})
      for (const bool isEmpty : {false, true}) {
        const KxDbObjectId id =
            addMText(isEmpty ? L"\\pi-3,l3,t3;1.\t\\P2.\tbbb" : L"\\pi-3,l3,t3;1.\taaa\\P2.\tbbb");
        // Everything is marked first. If the click didn't set the caret, the typed letters would
        // replace the whole list instead of going in behind the label.
        editWith(id, {[](InplaceSession&) { return std::wstring(L"!key ctrl+a"); },
                      [&](InplaceSession& s) { return with(isDouble ? L"!dblclick" : L"!press", place(s)); },
                      [&](InplaceSession&) { return release(); },
                      [](InplaceSession&) { return std::wstring(L"!type xyz"); }});
        EXPECT_EQ(contentsOf(id),
                  isEmpty ? L"\\pxi-3,l3,t3;1.\txyz\\P2.\tbbb" : L"\\pxi-3,l3,t3;1.\txyzaaa\\P2.\tbbb")
            << isDouble;
      }
}

TEST_F(EditWithMouse, WhatIsTypedAfterADragThatChangedNothingIsAStepOfItsOwn) {
  const KxDbObjectId id = addMText(L"two three");
  // Typing, then a drag of "two " onto itself, then typing again. Ctrl+z may take back just the x.
  // If the two typings were one step, "one " would be gone as well and "two three" left.
  editWith(id, {[](InplaceSession&) { return std::wstring(L"!type one "); },
                [&](InplaceSession& s) { return with(L"!dblclick", pixelOf(s, 5)); },
                [](InplaceSession&) { return std::wstring(L"!wait 1000"); },
                [&](InplaceSession& s) { return with(L"!press", pixelOf(s, 5)); },
                [&](InplaceSession& s) { return with(L"!move", pixelOf(s, 6)); },
                [&](InplaceSession&) { return release(); },
                [](InplaceSession&) { return std::wstring(L"!type x"); },
                [](InplaceSession&) { return std::wstring(L"!key ctrl+z"); }});
  EXPECT_EQ(contentsOf(id), L"one two three");
}

TEST_F(EditWithMouse, EndsWithAClickOutsideAndKeepsTheText) {
  const KxDbObjectId id = addMText(L"text");
  editWith(id, {[](InplaceSession&) { return std::wstring(L"!type new "); },
                [](InplaceSession&) { return std::wstring(L"!press 5 5"); }});
  EXPECT_EQ(contentsOf(id), L"new text");
  EXPECT_EQ(editor.exitCode(), static_cast<unsigned>(InplaceSession::kClickedOutside));
}

// Parts of the ruler and of the frame, each dragged by a way in the text's own units.
TEST_F(EditWithMouse, DragsIndentsTabStopsAndSizes) {
  const KxDbObjectId id = addMText(L"text");
  KxDbObjectPointer<KxDbMText>(id, KxDb::kForWrite)->setWidth(100);
  // Start and way along the ruler are in units of the text, the height on the strip in pixels.
  // Screen y grows downwards, so 24 pixels up means 30 - 24 = 6 below the ruler's tip, and 6 means
  // 24 below it.
  const auto drag = [&](double fromX, double fromPixelsUp, double by, bool offStrip = false) {
    const auto at = [=, this](InplaceSession& s, double x) {
      const TextEditorColumnBox& frame = s.model->columns().column(0)->frame;
      const auto& ruler = *s.transient->find<InplaceRuler>(InplaceSlot::Ruler);
      POINT pixel = pixelAt(s, ruler.columnTipPosition() + KxGeVector3d{x, 0, 0});
      pixel.y += 30 - static_cast<LONG>(fromPixelsUp);
      (void)frame;
      return pixel;
    };
    return std::vector<Step>{[=, this](InplaceSession& s) { return with(L"!press", at(s, fromX)); },
                             [=, this](InplaceSession& s) {
                               POINT to = at(s, fromX + by);
                               // Far above the strip, where a tab stop is let go instead of
                               // placed.
                               if (offStrip) to.y -= 200;
                               return with(L"!move", to);
                             },
                             [this](InplaceSession&) { return release(); }};
  };
  // Notes format and width after the drag, then undoes it and checks in the next step that the
  // text is as before. All drags share one text, so each of them depends on the undo of the one
  // before.
  const auto formatAfter = [&](std::vector<Step> steps) {
    TextEditorParagraphFormat format;
    double width = 0;
    steps.push_back([&](InplaceSession& s) {
      format = s.model->paragraphAt(0)->format;
      width = s.model->mtext()->width();
      // The mouse must be free again once the button is released.
      EXPECT_EQ(GetCapture(), nullptr);
      return std::wstring(L"!key ctrl+z");
    });
    steps.push_back([&](InplaceSession& s) {
      EXPECT_EQ(s.model->paragraphAt(0)->format.tabStops.count(), 0);
      EXPECT_EQ(s.model->paragraphAt(0)->format.leftIndent, 0);
      EXPECT_EQ(s.model->mtext()->width(), 100);
      return std::wstring(L"!key left");
    });
    editWith(id, steps);
    return std::pair(format, width);
  };
  // The ends of the drags lie a little off: 21, 31 and 41 + 18 = 59 come out as 20, 30 and 60. The
  // upper part of the strip moves the first line's indent, the lower part the left and right ones.
  EXPECT_EQ(formatAfter(drag(0, 24, 21)).first.firstIndent, 20);
  EXPECT_EQ(formatAfter(drag(0, 6, 31)).first.leftIndent, 30);
  // The right indent is counted from the right edge, so 40 to the left of 100 gives 40.
  EXPECT_EQ(formatAfter(drag(100, 6, -40)).first.rightIndent, 40);
  // No tab stop is there at first: the press at 41 makes one, and the move takes it along.
  const TextEditorTabStops stops = formatAfter(drag(41, 15, 18)).first.tabStops;
  ASSERT_EQ(stops.count(), 1);
  EXPECT_EQ(stops[0].position, 60);
  EXPECT_EQ(formatAfter(drag(41, 15, 18, true)).first.tabStops.count(), 0);
  // The handle for the width lies at 109, just outside the text's 100. A pixel is half a unit,
  // hence the tolerance.
  EXPECT_NEAR(formatAfter(drag(109, 15, 25)).second, 125, 0.6);
}

// Columns of one total width take their room from the gaps, and give it back.
TEST_F(EditWithMouse, DragsTheWidthOfColumnsInAFixedTotal) {
  const KxDbObjectId id = addMText(L"one\\Ptwo");
  {
    // The block closes the text before the edit opens it for writing again.
    const KxDbObjectPointer<KxDbMText> text(id, KxDb::kForWrite);
    text->setColumnType(KxDbMText::kStaticColumns);
    text->setColumnCount(3);
    text->setColumnWidth(40);
    text->setColumnGutterWidth(30);
    text->setWidth(180);
    text->setHeight(30);
  }
  // Three columns and two gaps have to fill 180: 3 × 40 + 2 × 30 at first, 3 × 50 + 2 × 15 after
  // the first move. A column that is off by 0.6 makes a gap off by 0.9, so the two tolerances
  // belong together.
  const auto expectColumns = [](const InplaceSession& s, double column, double gutter) {
    EXPECT_NEAR(s.model->mtext()->getColumnWidth(), column, 0.6);
    EXPECT_NEAR(s.model->mtext()->getColumnGutterWidth(), gutter, 0.9);
    EXPECT_NEAR(s.model->mtext()->width(), 180, 1e-9);
  };
  const auto at = [this](InplaceSession& s, double x) {
    const auto& ruler = *s.transient->find<InplaceRuler>(InplaceSlot::Ruler);
    POINT pixel = pixelAt(s, ruler.columnTipPosition() + KxGeVector3d{x, 0, 0});
    pixel.y += 15;
    return pixel;
  };
  editWith(id, {[=, this](InplaceSession& s) { return with(L"!press", at(s, 44)); },
                [=, this](InplaceSession& s) { return with(L"!move", at(s, 54)); },
                [=, this](InplaceSession& s) {
                  expectColumns(s, 50, 15);
                  // Would widen the column by 200. It stops at 60, where 3 × 60 = 180 uses up the
                  // gaps.
                  return with(L"!move", at(s, 244));
                },
                [=, this](InplaceSession& s) {
                  expectColumns(s, 60, 0);
                  return release();
                },
                [](InplaceSession&) { return std::wstring(L"!key ctrl+z"); },
                [=](InplaceSession& s) {
                  expectColumns(s, 40, 30);
                  return std::wstring(L"!key end");
                }});
}

TEST_F(EditWithMouse, FollowsTheCaretWithTheView) {
  const KxDbObjectId id = addMText(L"text");
  editWith(id, {[](InplaceSession&) { return std::wstring(L"!key end"); },
                [](InplaceSession&) { return L"!type " + std::wstring(80, L'x'); },
                [](InplaceSession& s) {
                  const POINT caret = *s.display.textToScreen(s.display.caretPoint());
                  EXPECT_TRUE(caret.x >= 0 && caret.x <= 1200) << caret.x;
                  return std::wstring(L"!key home");
                }});
}

TEST_F(EditWithMouse, FitsTheWidthToTheTextWithADoubleClick) {
  const KxDbObjectId id = addMText(L"text");
  KxDbObjectPointer<KxDbMText>(id, KxDb::kForWrite)->setWidth(100);
  editWith(id, {[&](InplaceSession& s) {
                  const auto& ruler = *s.transient->find<InplaceRuler>(InplaceSlot::Ruler);
                  // The same handle that is dragged to change the width, here with a double click.
                  POINT handle = pixelAt(s, ruler.columnTipPosition() + KxGeVector3d{109, 0, 0});
                  handle.y += 15;
                  return with(L"!dblclick", handle);
                },
                [](InplaceSession& s) {
                  EXPECT_NEAR(s.model->mtext()->width(), s.model->mtext()->actualWidth(), 1);
                  return std::wstring(L"!key end");
                }});
}

TEST_F(EditWithMouse, ShowsSmallTextsLargeEnoughAndPutsTheViewBack) {
  host.variables.set(L"MTEXTFIXED", short{2});
  view.setView({300, 200, 1}, {300, 200, 0}, KxGeVector3d::kYAxis, 60000, 40000);
  const KxDbObjectId id = addMText(L"small");
  editWith(id, {[&](InplaceSession& s) {
             // In this view 40000 units take 800 pixels, so a height of 10 is 0.2 pixels. The text
             // has to be shown 12 pixels high, which takes a magnification of 60.
             EXPECT_NEAR(s.display.magnification() * 10 * 800 / 40000, 12, 1e-6);
             return std::wstring(L"!key end");
           }});
  view.setView({300, 200, 1}, {300, 200, 0}, KxGeVector3d::kYAxis, 60, 40);
  // Taken before the edit, which may move the view to keep the caret on the screen. Once the edit
  // is over, the view has to be back at this target.
  const Camera before(view);
  editWith(id, {[&](InplaceSession&) { return std::wstring(L"!key end"); },
                [&](InplaceSession& s) {
                  const POINT caret = *s.display.textToScreen(s.display.caretPoint());
                  EXPECT_TRUE(caret.x >= 0 && caret.x <= 1200 && caret.y >= 0 && caret.y <= 800);
                  return std::wstring(L"!key home");
                }});
  EXPECT_LT(view.target().distanceTo(before.target), 0.1);
}

}  // namespace
