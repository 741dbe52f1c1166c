/*
 * Turns the camera about its target, or the target about the camera, by an angle from the XY plane
 * and one in it. run() asks for the two in turn, ask() repeats a prompt until the reply is usable,
 * and look() sets the view once both are known. The distance between camera and target and the
 * size of the field stay as they were. Angles are in radians throughout and become degrees only
 * for display.
 */
#include <numbers>

#include "access/complain.h"
#include "access/local_message.h"
#include "view/dview/dview_jig.h"
#include "view/dview/dview_pane.h"
#include "view/dview/options.h"
#include "view/dview/view_change.h"

namespace {

constexpr double kPi = std::numbers::pi;

// From the XY plane, and in it from the x axis.
struct Angles {
  // Positive when the one that moves lies above the one that stays.
  double fromPlane;
  double inPlane;
};

// Moves the camera about the target, or the target about the camera. The user gives two angles in any order,
// or both with one point.
class AngleJig : public CDviewJig {
 public:
  AngleJig(KxGsView& view, bool movesTarget) : CDviewJig(view, 0x8A03), movesTarget_(movesTarget) {}
  // False when the user has cancelled.
  bool run();

 private:
  // Angle answers one prompt, Point can settle both, and Toggle starts again with the other
  // prompt.
  enum class Answer { Angle, Point, Toggle, Cancel };

  bool update() override {
    KxString text;
    pane_.setText(text.format(messageText(34030, L"  Angle: %.2f"), inDegrees(dragAngle(isFromPlane_))));
    return true;
  }
  Angles currentAngles() const;
  Answer ask(double& angle);
  void look(const Angles& angles);

  const bool movesTarget_;
  bool isFromPlane_ = true;  // which angle is asked for
  CKxDviewPane pane_{80};
};

// Along the line of sight from the one that stays to the one that moves.
Angles AngleJig::currentAngles() const {
  const KxGeVector3d sight = graphicsView.position() - graphicsView.target();
  const double along = std::hypot(sight.x, sight.y);
  Angles angles{std::atan2(sight.z, along), std::atan2(sight.y, sight.x)};
  // On a line of sight along z the angle in the plane is undefined, so both are set by the side
  // alone: a camera straight above its target gets 90 and 90 degrees, one below gets -90 and -90.
  if (along <= kTolerance * sight.length())
    angles.fromPlane = angles.inPlane = std::copysign(kPi / 2, sight.z);
  // The target lies the opposite way from the camera: a camera at 30 and 45 degrees means a target
  // at -30 and 225, which the next lines bring to -135.
  if (movesTarget_) angles = {-angles.fromPlane, angles.inPlane + kPi};
  // One turn is enough, as the angle is at most 360 degrees here; the result lies above -180 and
  // up to 180.
  if (angles.inPlane > kPi) angles.inPlane -= 2 * kPi;
  if (angles.inPlane <= -kPi) angles.inPlane += 2 * kPi;
  return angles;
}

// Takes any leading part of the word in either case, such as T or tog. Longer text is compared
// with the whole word and fails.
bool isBeginningOfToggle(const KxString& text) {
  constexpr std::wstring_view kToggle = L"Toggle";
  return !text.isEmpty() && text.compareNoCase(kToggle.substr(0, text.view().size())) == 0;
}

// The angle stays when Enter takes it as it is shown.
AngleJig::Answer AngleJig::ask(double& angle) {
  for (;;) {
    const DragStatus status = drag();
    if (status == kNull) return Answer::Angle;
    if (status != kNormal && status != kOther) return Answer::Cancel;
    KxString text;
    acquireString(text);
    // Checked before the text is read as an angle, which would make it unreadable.
    if (status == kOther && isBeginningOfToggle(text)) return Answer::Toggle;
    const TypedReply typed = replyOf(text, parseAngleText);
    if (typed.kind == TypedReply::PickedPoint || typed.kind == TypedReply::TypedPoint) return Answer::Point;
    // Means something only for a typed angle, so points have been answered above and unreadable
    // text is sorted out first below.
    const bool isInRange = std::abs(typed.value) <= (isFromPlane_ ? kPi / 2 : kPi);
    if (typed.kind == TypedReply::Unreadable)
      complain(messageText(34029, L"\nRequires numeric angle or point."));
    else if (!isInRange && isFromPlane_)
      complain(messageText(34027, L"\nAngle must be in range -90 to 90."));
    else if (!isInRange)
      complain(messageText(34028, L"\nAngle must be in range -180 to 180."));
    else {
      angle = typed.value;
      return Answer::Angle;
    }
  }
}

void AngleJig::look(const Angles& angles) {
  const double e = angles.fromPlane, a = angles.inPlane;
  const double distance = graphicsView.position().distanceTo(graphicsView.target());
  KxGeVector3d sight{std::cos(e) * std::cos(a), std::cos(e) * std::sin(a), std::sin(e)};
  // At right angles to the line of sight, and never pointing below the horizon while the angle
  // from the plane is within 90 degrees. With both angles 0 the sight is the x axis and up is the
  // z axis.
  KxGeVector3d up{-std::sin(e) * std::cos(a), -std::sin(e) * std::sin(a), std::cos(e)};
  // Straight above or below, the up vector would depend on the angle in the plane alone; the y
  // axis is taken instead, as in a plan view.
  if (kPi / 2 - std::abs(e) < kTolerance) {
    sight = {0, 0, std::copysign(1, e)};
    up = KxGeVector3d::kYAxis;
  }
  const KxGePoint3d target = graphicsView.target(), position = graphicsView.position();
  graphicsView.setView(movesTarget_ ? position : target + sight * distance,
                       movesTarget_ ? position + sight * distance : target, up, graphicsView.fieldWidth(),
                       graphicsView.fieldHeight(), projectionOf(graphicsView));
  refreshAfterViewChange();
}

// As the prompts show it, without a minus before 0.
double shownDegrees(double angle) { return std::round(inDegrees(angle)) + 0.0; }

bool AngleJig::run() {
  const Angles before = currentAngles();
  KxString fromPlane, inPlane;
  fromPlane.format(messageText(34011,
                               L"\nSpecify camera location, or enter angle from XY plane,\nor "
                               L"[Toggle (angle in)] <%.0f>: "),
                   shownDegrees(before.fromPlane));
  inPlane.format(messageText(34012,
                             L"\nSpecify camera location, or enter angle in XY plane from X axis,\nor "
                             L"[Toggle (angle from)] <%.0f>: "),
                 shownDegrees(before.inPlane));
  Angles angles = before;
  bool hasOther = false;  // whether the other angle was given before
  // The step also runs after a toggle's continue, and that is what changes to the other prompt.
  for (;; isFromPlane_ = !isFromPlane_) {
    setDispPrompt(isFromPlane_ ? fromPlane : inPlane);
    const Answer answer = ask(isFromPlane_ ? angles.fromPlane : angles.inPlane);
    if (answer == Answer::Cancel) return false;
    if (answer == Answer::Toggle) {
      // A toggle forgets an angle given before it, so the values shown in the prompts are the
      // defaults again.
      angles = before;
      hasOther = false;
      continue;
    }
    if (answer == Answer::Point) {
      // While the angle in the plane is asked for, a point leaves the other one alone: 30 typed
      // first and a point second keep the 30.
      if (isFromPlane_) angles.fromPlane = dragAngle(true);
      angles.inPlane = dragAngle(false);
    }
    if (answer == Answer::Point || hasOther) break;
    hasOther = true;
  }
  look(angles);
  return true;
}

}  // namespace

void dviewCamera(CDViewImpl& dview) {
  changeView(dview, [](KxGsView& view) { return AngleJig(view, false).run(); });
}

void dviewTarget(CDViewImpl& dview) {
  changeView(dview, [](KxGsView& view) { return AngleJig(view, true).run(); });
}
