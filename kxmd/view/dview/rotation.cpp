/*
 * Turns the camera about the target by a direction and a magnitude, both in radians once read. The
 * option first reads the answer that is already there: typed angles turn the view at once, while a
 * picked point starts a drag that can end with a second point or with typed angles. Both ways end
 * in the same rotation, and a busy view isn't turned after a drag.
 */
#include "access/complain.h"
#include "access/host_view.h"
#include "access/local_message.h"
#include "access/turns.h"
#include "kxcore/coordinates.h"
#include "kxcore/paths.h"
#include "view/dview/dview_jig.h"
#include "view/dview/dview_pane.h"
#include "view/dview/options.h"
#include "view/dview/view_change.h"

namespace {

// Turns the camera about the target. The up vector goes with it, so that the view never tips over.
void rotateByDirectionMagnitude(KxGsView& view, const DirectionMagnitude& rotation) {
  // Neither a zero magnitude nor a full turn would change the view.
  if (!(rotation.magnitude > 0 && kFullTurn - rotation.magnitude > CDviewJig::kTolerance)) return;
  const KxGeVector3d sight = view.position() - view.target();
  // With the camera on +z and y up, direction 0 gives the axis y, and a magnitude of 90 degrees
  // takes the camera to -x, so what is shown follows a drag to the right.
  const KxGeVector3d axis = KxGeMatrix3d::rotation(rotation.direction, sight) * view.upVector();
  const KxGeMatrix3d turn = KxGeMatrix3d::rotation(-rotation.magnitude, axis);
  // The distance and the field stay, but a perspective view becomes a parallel one.
  view.setView(view.target() + turn * sight, view.target(), turn * view.upVector(), view.fieldWidth(),
               view.fieldHeight(), KxGsView::kParallel);
  refreshAfterViewChange();
}

class RotationJig : public CDviewJig {
 public:
  RotationJig(KxGsView& view, const KxGePoint3d& from) : CDviewJig(view, 0x8A03, RubberBand::FromBase) {
    basePoint = from;
    setDispPrompt(messageText(34009, L"\nEnter direction and magnitude angles: "));
  }

  enum class Answer { Angles, PickedPoint, Refused, Unreadable };
  // The angles that were typed. Tells the user when they are out of range.
  Answer readDirectionMagnitude(DirectionMagnitude& rotation) const;
  // False when the user has cancelled.
  bool dragDirectionMagnitude();

 private:
  bool update() override {
    const DirectionMagnitude rotation = dragDirectionAngles();
    KxString text;
    pane_->setText(text.format(messageText(34033, L"  Dir: %.2f, Mag: %.2f"), inDegrees(rotation.direction),
                               inDegrees(rotation.magnitude)));
    return true;
  }

  std::optional<CKxDviewPane> pane_;
};

RotationJig::Answer RotationJig::readDirectionMagnitude(DirectionMagnitude& rotation) const {
  KxString text;
  acquireString(text);
  if (isPickedPoint(text)) return Answer::PickedPoint;
  const KxArray<KxString> parts = kxutSplitString(text, L',');
  if (parts.length() < 2 || !parseAngleText(parts[0], rotation.direction) ||
      !parseAngleText(parts[1], rotation.magnitude))
    return Answer::Unreadable;
  // Both ends count, so 360 is accepted, though a magnitude of 360 turns nothing.
  const auto isInCircle = [](double angle) { return angle >= 0 && angle <= kFullTurn; };
  // Three parts or more, as in 45,30,10, are refused without a message.
  if (parts.length() > 2) return Answer::Refused;
  if (!isInCircle(rotation.direction))
    complain(messageText(34025, L"\nDirection angle must be in the range 0.0 to 360.0."));
  else if (!isInCircle(rotation.magnitude))
    complain(messageText(34026, L"\nMagnitude angle must be in the range 0.0 to 360.0."));
  else
    return Answer::Angles;
  return Answer::Refused;
}

bool RotationJig::dragDirectionMagnitude() {
  // Made only for a drag, as the jig also serves to read typed angles; update needs it.
  pane_.emplace(160);
  for (;;) {
    const DragStatus status = drag();
    // Enter leaves the view as it is and counts as done.
    if (status == kNull) return true;
    if (status != kNormal && status != kOther) return false;
    DirectionMagnitude rotation;
    const Answer answer = status == kOther ? Answer::Unreadable : readDirectionMagnitude(rotation);
    if (answer == Answer::Unreadable)
      complain(messageText(34010, L"\nRequires direction and magnitude angles separated by a comma."));
    if (answer == Answer::PickedPoint) rotation = dragDirectionAngles();
    if (answer != Answer::PickedPoint && answer != Answer::Angles) continue;
    if (!currentDrawingView()->isBusy()) rotateByDirectionMagnitude(graphicsView, rotation);
    return true;
  }
}

}  // namespace

void dviewRotation(CDViewImpl& dview, const KxGePoint3d& point) {
  KxGsView* view = currentGraphicsView();
  if (!view) return;
  RotationJig jig(*view, kxdbUcs2Wcs(point));
  DirectionMagnitude typed;
  const RotationJig::Answer answer = jig.readDirectionMagnitude(typed);
  if (answer == RotationJig::Answer::Angles) {
    // Pushed before the turn, so that undo finds the old view.
    dview.pushView(*view);
    rotateByDirectionMagnitude(*view, typed);
  }
  if (answer == RotationJig::Answer::PickedPoint && !currentDrawingView()->isBusy())
    changeView(dview, [&](KxGsView&) { return jig.dragDirectionMagnitude(); });
}
