/*
 * Measures the present twist, lets the user drag or type a new one and rolls the view by the
 * difference. While he drags only the text changes; the roll follows once the answer is read.
 */
#include <numbers>

#include "access/complain.h"
#include "access/local_message.h"
#include "view/dview/dview_jig.h"
#include "view/dview/dview_pane.h"
#include "view/dview/options.h"
#include "view/dview/view_change.h"

namespace {

// How far the view is turned about the line of sight.
double twistOf(const KxGsView& view) {
  const KxGeVector3d sight = (view.position() - view.target()).normal();
  const KxGeVector3d right = view.upVector().crossProduct(sight), plain = sight.perpVector();
  // The signed angle about the line of sight from the view's right to that of a view without
  // twist. With the sight along z, plain at x and right at -y it is 90 degrees.
  const double angle = std::atan2(sight.dotProduct(right.crossProduct(plain)), right.dotProduct(plain));
  // A tiny negative angle would otherwise become nearly a full turn.
  if (std::abs(angle) <= CDviewJig::kTolerance) return 0;
  return angle < 0 ? angle + 2 * std::numbers::pi : angle;
}

class TwistJig : public CDviewJig {
 public:
  explicit TwistJig(KxGsView& view) : CDviewJig(view, 0x203, RubberBand::FromBase) {}

  // False when the user has cancelled.
  bool run() {
    const double before = twistOf(graphicsView);
    KxString prompt;
    setDispPrompt(
        prompt.format(messageText(34018, L"\nSpecify view twist angle <%.2f>: "), inDegrees(before)));
    for (;;) {
      const DragStatus status = drag();
      if (status != kNormal) return status == kNull;
      const TypedReply typed = reply(parseAngleText);
      if (typed.kind == TypedReply::Unreadable) {
        complain(messageText(34019, L"\nRequires numeric angle or point pick."));
        continue;
      }
      const bool isTyped = typed.kind == TypedReply::Value;
      const double twist = isTyped ? typed.value : dragDirectionAngles().direction;
      // The twist asked for is absolute: from 30 to 90 degrees the roll is by -60.
      graphicsView.roll(before - twist);
      refreshAfterViewChange();
      return true;
    }
  }

 private:
  bool update() override {
    KxString text;
    pane_.setText(
        text.format(messageText(34030, L"  Angle: %.2f"), inDegrees(dragDirectionAngles().direction)));
    return true;
  }

  CKxDviewPane pane_{80};
};

}  // namespace

void dviewTwist(CDViewImpl& dview) {
  changeView(dview, [](KxGsView& view) { return TwistJig(view).run(); });
}
