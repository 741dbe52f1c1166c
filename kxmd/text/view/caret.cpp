/*
 * Draws the caret as a leaning stroke with a short bar at both ends. The phase kept in the
 * session's transient decides whether it stands at the cursor, at dropLocation, or isn't drawn.
 * caretLineAt supplies its foot and height, and slantAt its lean. A timer on the main frame runs
 * for as long as the caret object lives.
 */
#include "text/view/caret.h"

#include <numbers>

#include "kxcore/main_frame.h"
#include "text/editor/session.h"
#include "text/model/tolerance.h"
#include "text/view/caret_line.h"
#include "text/view/inplace_transient.h"
#include "text/view/shapes.h"
#include "win/time.h"
#include "win/user_settings.h"

namespace {

// In degrees: steep letters would lay the caret over its neighbours.
double caretLean(double oblique) {
  // Up to 15 degrees the angle is kept, and from 85 on it is 45. Between them it nears 45 ever
  // more slowly: 35 gives 15 + 30 * (1 - 1/e), about 34.
  constexpr double kFull = 15, kSteep = 85, kMost = 45, kFade = 20;
  const double a = std::abs(oblique);
  const double lean = a <= kFull + kTolerance ? a
                      : a >= kSteep - kTolerance
                          ? kMost
                          : kFull + (kMost - kFull) * (1 - std::exp((kFull - a) / kFade));
  // The curve works on the size of the angle, so its sign is put back here.
  return oblique < -kTolerance ? -lean : lean;
}

}  // namespace

InplaceCaret::InplaceCaret(InplaceSession& owner)
    : TransientObject(owner), dropLocation(*owner.model), frame_(kdsw_kstxMainWnd()) {
  SetTimer(frame_, kCaretTimer, GetCaretBlinkTime(), nullptr);
}

// The timer is known by its window and number, so it must be stopped on the same frame that
// started it.
InplaceCaret::~InplaceCaret() { KillTimer(frame_, kCaretTimer); }

double InplaceCaret::slantAt(const TextEditorLocation& location) const {
  constexpr double kItalic = 15;
  const bool isDropPoint = session.transient->caretPhase == CaretPhase::DropPoint;
  // Relies on caretLineAt having an answer for this location, which draw checks before it calls. A
  // drop point leans like the letter there, the typing caret like the text about to be typed.
  const TextEditorFragment* fragment = isDropPoint ? caretLineAt(location)->fragment : nullptr;
  const TextEditorCharAttributes& attributes = fragment && fragment->attributes()
                                                   ? *fragment->attributes()
                                                   : session.model->cursor().insertionAttributes;
  // Italic counts as 15 degrees only without an oblique angle; the two aren't added.
  const bool leansByItself = isZero(attributes.oblique()) && attributes.isItalic();
  // The tangent turns the angle into a shift for each unit of height: 15 degrees give about 0.27.
  return std::tan(caretLean(leansByItself ? kItalic : attributes.oblique()) * std::numbers::pi / 180);
}

void InplaceCaret::draw(KxGiViewportDraw& view) {
  const CaretPhase phase = session.transient->caretPhase;
  if (!visible || phase == CaretPhase::Hidden) return;
  // A selection hides the typing caret, but not the one at a drop point.
  if (phase == CaretPhase::Shown && !session.model->isSelectionEmpty()) return;
  const TextEditorLocation at =
      phase == CaretPhase::Shown ? session.model->cursor().location() : dropLocation;
  const auto line = caretLineAt(at);
  if (!line) return;
  const KxGePoint3d bottom = line->bottom;
  const KxGePoint3d top = bottom + KxGeVector3d{slantAt(at) * line->height, line->height, 0};
  const KxGeVector3d serif{line->height / 10, 0, 0};
  view.subEntityTraits().setColor(kColorByLayer);
  drawLine(view.geometry(), bottom, top);
  drawLine(view.geometry(), top - serif, top + serif);
  drawLine(view.geometry(), bottom - serif, bottom + serif);
}

InplaceCaret* caretOf(const InplaceSession& session) {
  return session.transient ? session.transient->find<InplaceCaret>(InplaceSlot::Caret) : nullptr;
}
