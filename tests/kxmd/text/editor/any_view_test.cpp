/*
 * Tests editing with the mouse while the drawing is seen at random angles and sizes, in model
 * space or through a viewport. Each round sets the view, adds a text and opens it in the editor;
 * the callbacks given to edit then work out places in the drawing, convert them to pixels and
 * press there. One test compares the caret with the character clicked, another the text during the
 * edit with the finished one, the last the ruler's marks and the text's edges with the way of the
 * mouse. Places out of view are skipped, so counters make sure that enough were tried.
 */
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/journal.h"
#include "host/kxgs/gs_view.h"
#include "host/view/drawing_view.h"
#include "kxbase/string.h"
#include "kxdb/viewport.h"
#include "platform/machine/clock.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/user/input.h"
#include "tests/kxmd/text/editor/drawn_text.h"
#include "tests/support/random_numbers.h"
#include "text/editor/input/mouse_targets.h"
#include "text/view/ruler.h"

namespace {

// The user points at the text that he sees, in model space and through a viewport of a layout, from anywhere
// above.
class EditInAnyView : public DrawnText {
 protected:
  EditInAnyView() {
    const KxDbObjectPointer<KxDbBlockTableRecord> paper(drawing.database->paperSpaceId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbViewport> viewport(new KxDbViewport);
    paper->appendKxDbEntity(viewport.get());
    // The number that lookFromAnywhere puts into CVPORT, which makes this the current viewport in
    // the layout.
    viewport->setNumber(2);
    viewport->setCenterPoint({200, 150, 0});
    viewport->setWidth(330);
    viewport->setHeight(220);
  }

  GsView& view() { return drawing.view.surface.views.current(); }

  void lookFromAnywhere(int round, double steepest) {
    // Every third round, beginning with round 0, goes through the layout's viewport, the others
    // through model space. MTEXTFIXED is 0 in even rounds and 2 in odd ones, so both combine:
    // round 3 has the viewport and 2.
    drawing.database->setTilemode(round % 3 != 0);
    host.variables.set(L"CVPORT", short{2});
    host.variables.set(L"MTEXTFIXED", static_cast<short>(round % 2 * 2));
    // Tilts about x first, then turns about z. The tilt is in radians and must stay below a
    // quarter turn, about 1.57, to keep the viewer above the drawing.
    const KxGeMatrix3d turn = KxGeMatrix3d::rotation(random(0, 6), KxGeVector3d::kZAxis) *
                              KxGeMatrix3d::rotation(random(0, steepest), KxGeVector3d::kXAxis);
    const KxGePoint3d target{random(330, 370), random(170, 190), 0};
    const double size = random(200, 300);
    // Half as wide again as high, the same proportion as the viewport's 330 by 220.
    view().setView(target + turn * KxGeVector3d::kZAxis, target, turn * KxGeVector3d::kYAxis, size * 1.5,
                   size);
  }

  POINT pixelAt(const KxGePoint3d& inWorld) {
    const KxGePoint3d at = view().worldToDeviceMatrix() * inWorld;
    return {static_cast<LONG>(std::lround(at.x)), static_cast<LONG>(std::lround(at.y))};
  }
  // The user clicks at nothing that he doesn't see.
  bool isInView(const POINT& at) const {
    CRect all;
    GetClientRect(drawing.view.viewWindow(), &all);
    return all.PtInRect(at);
  }
  void point(const wchar_t* verb, const POINT& at) {
    // Goes straight to the machine's input, because it is called from within an edit whose own
    // steps are still being fed.
    host.machine.input.take(Step::parse(text::format(L"%s %d %d", verb, at.x, at.y)));
    host.machine.pump.run();
  }

  double random(double from, double to) {
    // Of a 32-bit number the upper 24 bits are kept, so the quotient runs from 0 to 1 with both
    // ends included.
    return from + (to - from) * (static_cast<double>(numbers() >> 8) / 0xFFFFFF);
  }

  RandomNumbers numbers;
};

TEST_F(EditInAnyView, PutsTheCaretWhereACharacterIsDrawn) {
  const std::wstring letters = L"Roads\namong\nhouses";
  const KxDbObjectId id = addMText(L"Roads\\Pamong\\Phouses");
  int clicks = 0;
  for (int round = 0; round < 60; ++round) {
    lookFromAnywhere(round, 1);
    edit(id, {[&](InplaceSession& session) {
           for (int i = 0; i < 6; ++i) {
             const int clicked = static_cast<int>(numbers() >> 8) % static_cast<int>(letters.size());
             if (letters[clicked] == L'\n') continue;
             // The picture holds no element for a line break. The m of among is letter 7, with one
             // break before it, and so element 6.
             const auto drawn = clicked - std::count(letters.begin(), letters.begin() + clicked, L'\n');
             const auto corners = pictureOf(session)[static_cast<std::size_t>(drawn)].points;
             host.machine.clock.advance(10'000);  // no double click
             // A quarter of the way along the character and halfway up. Being nearer to its
             // beginning, the click must put the caret before it, not after.
             const POINT at =
                 pixelAt(corners[0] + (corners[1] - corners[0]) * 0.25 + (corners[3] - corners[0]) * 0.5);
             if (!isInView(at)) continue;
             ++clicks;
             point(L"!press", at);
             // Offsets in the model are one higher than indexes into letters: a click on letter 7
             // gives 8.
             EXPECT_EQ(session.model->anchorOffset() - 1, clicked) << "in round " << round;
             point(L"!release", at);
           }
         }});
  }
  // Of 360 tries some hit a line break or fall outside the view. Without this check the test could
  // pass with hardly a click made.
  EXPECT_GT(clicks, 250);
}

TEST_F(EditInAnyView, StandsWhereTheFinishedTextStands) {
  for (int round = 0; round < 40; ++round) {
    lookFromAnywhere(round, 1);
    // Replaces the value that lookFromAnywhere has just set, which is 2 in odd rounds.
    host.variables.set(L"MTEXTFIXED", short{0});
    const bool isFromBelow = round % 5 == 0;  // turned to the user while he edits it
    const KxDbObjectId id = addMText(L"Two lines\\Pof {\\H2x;text} and \\S1/2;");
    {
      const KxDbObjectPointer<KxDbMText> text(id, KxDb::kForWrite);
      // Without the addition the tilt stays under a quarter turn and the normal points up. With
      // 1.6 added it lies beyond 1.57, and the text shows its back.
      const KxGeMatrix3d turn =
          KxGeMatrix3d::rotation(random(0, 6), KxGeVector3d::kZAxis) *
          KxGeMatrix3d::rotation(random(0, 1.5) + (isFromBelow ? 1.6 : 0), KxGeVector3d::kXAxis);
      text->setNormal(turn * KxGeVector3d::kZAxis);
      text->setDirection(turn * KxGeVector3d::kXAxis);
      // Goes through all nine attachments and the widths 0, 40, 80 and 120: round 7 has attachment
      // 8 and width 120.
      text->setAttachment(1 + round % 9);
      text->setWidth(round % 4 * 40);
    }
    const Elements before = pictureOf(*KxDbObjectPointer<KxDbMText>(id));
    // A key that changes nothing, so the finished text must stand exactly where it did.
    edit(id, {L"!key right"});
    SCOPED_TRACE(round);
    expectSamePlaces(pictureOf(*KxDbObjectPointer<KxDbMText>(id)), before);
    // While edited, such a text is turned round, so its picture can't match the finished one.
    if (isFromBelow) continue;
    Elements edited;
    // The picture is taken in the last step, with the x already typed, and so shows the same
    // characters as the finished text.
    edit(id, {L"!key ctrl+end", L"!type x", [&](InplaceSession& session) { edited = pictureOf(session); }});
    expectSamePlaces(edited, pictureOf(*KxDbObjectPointer<KxDbMText>(id)));
  }
}

// Marks of the ruler, by their places in units of the text and in pixels above the ruler's foot, and edges of
// the text.
TEST_F(EditInAnyView, MarksAndEdgesChangeByTheWayOfTheMouse) {
  constexpr double kWidth = 120, kHeight = 90, kTab = 40;
  using Format = TextEditorParagraphFormat;
  const auto of = [](double Format::*member) {
    return [member](InplaceSession& session) { return session.model->paragraphAt(0)->format.*member; };
  };
  const auto width = [](InplaceSession& session) { return session.model->mtext()->width(); };
  // Each mark has its value before the drag and the sign with which that value follows the mouse:
  // the right indent grows to the left, hence -1. A place of NAN stands for an edge of the text,
  // which is found from the column's box instead.
  const struct {
    const char* name;
    double x, right, up;  // from the column's left edge; further to the right, in pixels; from the foot
    double before;
    double sign;
    bool isRounded;
    std::function<double(InplaceSession&)> value;
  } marks[] = {
      {"first indent", 0, 0, 24, 0, 1, true, of(&Format::firstIndent)},
      {"left indent", 0, 0, 6, 0, 1, true, of(&Format::leftIndent)},
      {"right indent", kWidth, 0, 6, 0, -1, true, of(&Format::rightIndent)},
      {"tab stop", kTab, 0, 15, kTab, 1, true,
       [](InplaceSession& session) {
         const TextEditorTabStops& stops = session.model->paragraphAt(0)->format.tabStops;
         // The text starts without a tab stop, and the press on the empty ruler makes one. Any
         // other count gives -1 and fails the comparison.
         return stops.count() == 1 ? stops[0].position : -1;
       }},
      {"width", kWidth, 18, 15, kWidth, 1, false, width},
      {"right edge", NAN, 0, 0, kWidth, 1, false, width},
      {"lower edge", NAN, 0, 0, kHeight, 1, false,
       [](InplaceSession& session) { return session.model->mtext()->height(); }},
  };
  int dragged = 0;
  for (int round = 0; round < 70; ++round) {
    lookFromAnywhere(round, 0.6);
    // Seven marks in 70 rounds, so each has its turn ten times.
    const auto& mark = marks[round % std::size(marks)];
    SCOPED_TRACE(testing::Message() << mark.name << " in round " << round);
    const KxDbObjectId id = addMText(L"Some words of text");
    {
      const KxDbObjectPointer<KxDbMText> text(id, KxDb::kForWrite);
      text->setWidth(kWidth);
      text->setHeight(kHeight);
    }
    edit(id, {[&](InplaceSession& session) {
           const auto toWorld = session.display.displayTransform() * session.model->layoutToWorld();
           const auto pixel = [&](const KxGePoint3d& at) { return pixelAt(toWorld * at); };
           // How many pixels one unit of the text covers in a direction, which depends on the size
           // and tilt of the view.
           const auto pixelsAlong = [&](const KxGeVector3d& way) {
             const KxGeVector3d pixels = view().worldToDeviceMatrix() * (toWorld * way);
             return std::hypot(pixels.x, pixels.y);
           };
           const KxGePoint3d tip =
               session.transient->find<InplaceRuler>(InplaceSlot::Ruler)->columnTipPosition();
           const TextEditorColumnBox& box = session.model->columns().column(0)->extents;
           const bool isLower = &mark == std::end(marks) - 1;
           const KxGeVector3d way = isLower ? -KxGeVector3d::kYAxis : KxGeVector3d::kXAxis;
           // The tip lies 30 pixels above the ruler's foot, so a mark at 24 is 6 pixels below it;
           // at 2 pixels a unit that is 3 units down. The edges are pressed slightly away from the
           // corners.
           const KxGePoint3d from =
               isLower ? KxGePoint3d{box.origin.x + 5, box.bottom(), box.origin.z}
               : std::isnan(mark.x)
                   ? KxGePoint3d{box.right(), box.origin.y - 2, box.origin.z}
                   : tip + KxGeVector3d{mark.x + mark.right / pixelsAlong(way),
                                        (mark.up - 30) / pixelsAlong(KxGeVector3d::kYAxis), 0};
           // A multiple of 10, off by at most 3, so that rounding is put to the test without doubt
           // about the outcome. For the right indent, -32.4 becomes -30, and the sign turns this
           // into an indent of 30. A width isn't rounded and grows from 120 to 152.4 with 32.4.
           const double moved = mark.sign * (10 * (1 + static_cast<int>(random(0, 6))) + random(-3, 3));
           const double onePixel = 1 / pixelsAlong(way);
           // Edges can be thinner than a pixel.
           const POINT pressed = pixel(from);
           const KxGePoint3d hit = session.display.screenToText(pressed.x, pressed.y);
           if (!isInView(pressed) || (std::isnan(mark.x) && !edgeAt(session, hit))) return;
           point(L"!press", pressed);
           if (GetCapture() != session.drawingView) return;  // the panel lies over it
           ++dragged;
           point(L"!move", pixel(from + way * moved));
           const double by = mark.isRounded ? 10 * std::round(moved / 10) : moved;
           // Rounded values must be exact. The others may be off by two pixels' worth, as press
           // and move each fall on whole pixels.
           EXPECT_NEAR(mark.value(session), mark.before + mark.sign * by,
                       mark.isRounded ? 1e-9 : 2 * onePixel);
           point(L"!release", pixel(from + way * moved));
         }});
  }
  EXPECT_GT(dragged, 55);
}

}  // namespace
