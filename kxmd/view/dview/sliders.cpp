/*
 * Drags a factor on a ruler for the distance and the zoom options, or takes a typed number in its
 * place. Both jigs share one loop that asks until the answer is usable; an empty typed value then
 * tells them to read the factor from the ruler. The ruler follows the cursor in update, and the
 * view itself changes only after the drag has ended.
 */
#include "access/complain.h"
#include "access/local_message.h"
#include "dialogs/length_field.h"
#include "view/dview/dview_ctrl.h"
#include "view/dview/dview_jig.h"
#include "view/dview/dview_pane.h"
#include "view/dview/options.h"
#include "view/dview/pak_entity.h"
#include "view/dview/view_change.h"

namespace {

// Asks for a factor on the ruler, or for a number in its place.
class SliderJig : public CDviewJig {
 protected:
  SliderJig(KxGsView& view, int inputControls, int paneWidth)
      : CDviewJig(view, inputControls), pane(paneWidth) {
    constexpr int kCross = 7;
    setSpecialCursorType(kCross);
  }

  // What doesn't read as a number counts as a point on the ruler.
  DragStatus ask(CKxDviewCtrl& slider, std::optional<double>& typed) {
    for (;;) {
      const DragStatus status = drag();
      // Enter passes through as kNull, and every other end counts as cancelled.
      if (status != kNormal) return status == kNull ? kNull : kCancel;
      const TypedReply answer = reply(readLength);
      // The ruler keeps the factor of the last update.
      if (answer.kind == TypedReply::Unreadable) return kNormal;
      if (answer.kind != TypedReply::Value) {
        slider.setPoint(currentPoint);
        return kNormal;
      }
      if (answer.value > kTolerance) {
        typed = answer.value;
        return kNormal;
      }
      complain(messageText(34014, L"\nValue must be positive and nonzero."));
    }
  }

  CKxDviewPane pane;
};

class DistanceJig : public SliderJig {
 public:
  // With the origin as base a typed point is taken as it stands.
  explicit DistanceJig(KxGsView& view) : SliderJig(view, 0x262, 80) { basePoint = KxGePoint3d::kOrigin; }

  // False when the user has cancelled.
  bool run() {
    KxString prompt;
    setDispPrompt(prompt.format(messageText(34013, L"\nSpecify new camera-target distance <%s>: "),
                                shownLength(before_)));
    std::optional<double> typed;
    const DragStatus status = ask(*slider_, typed);
    if (status != kNormal) return status == kNull;
    // A typed 50 at a distance of 20 gives 2.5; the ruler gives the factor directly.
    const double factor = typed ? *typed / before_ : slider_->factor();
    // A factor near zero would put the camera on the target, so the view stays.
    if (factor > kTolerance) moveCamera(factor);
    return true;
  }

 private:
  bool update() override {
    slider_->setPoint(currentPoint);
    KxString text;
    if (!graphicsView.isPerspective())
      pane.setText(
          text.format(messageText(34031, L"  Distance: %s"), shownLength(slider_->factor() * before_)));
    return true;
  }
  KxDbEntity* entity() const override { return slider_.get(); }

  // What the view shows grows with the distance.
  void moveCamera(double factor) {
    const KxGePoint3d target = graphicsView.target();
    // With the factor 2.5, a camera 20 away goes to 50 and a field 30 wide becomes 75.
    graphicsView.setView(target + (graphicsView.position() - target) * factor, target,
                         graphicsView.upVector(), graphicsView.fieldWidth() * factor,
                         graphicsView.fieldHeight() * factor, projectionOf(graphicsView));
    refreshAfterViewChange();
  }

  // Taken once at the start, so prompt, text and factor all refer to the same distance.
  const double before_ = graphicsView.position().distanceTo(graphicsView.target());
  const std::unique_ptr<CKxDviewCtrl> slider_ = std::make_unique<CKxDviewCtrl>(graphicsView);
};

class ZoomJig : public SliderJig {
 public:
  ZoomJig(KxGsView& view, const KxGdsName& previewSet)
      : SliderJig(view, 0x202, 100), preview_(std::make_unique<PakEntity>(previewSet)) {
    preview_->slider = std::make_unique<CKxDviewCtrl>(view);
  }

  // False when the user has cancelled.
  bool run() {
    KxString prompt;
    if (!graphicsView.isPerspective())
      setDispPrompt(prompt.format(messageText(34017, L"\nSpecify zoom scale factor <%.0f>: "), 1.0));
    std::optional<double> typed;
    const DragStatus status = ask(*preview_->slider, typed);
    if (status != kNormal) return status == kNull;
    // A typed number is the factor itself here, not a length.
    graphicsView.zoom(typed.value_or(factor()));
    refreshAfterViewChange();
    return true;
  }

 private:
  bool update() override {
    preview_->slider->setPoint(currentPoint);
    if (graphicsView.isPerspective()) return true;
    // The transformations build up in the preview, so only the step is applied: from 2 to 3 it is
    // 1.5. The ruler isn't scaled.
    preview_->transformBy(KxGeMatrix3d::scaling(factor() / shownFactor_, basePoint));
    shownFactor_ = factor();
    KxString text;
    pane.setText(text.format(messageText(34032, L"  Scale factor: %.3f"), factor()));
    return true;
  }
  KxDbEntity* entity() const override { return preview_.get(); }

  double factor() const {
    constexpr double kLeast = 1e-5;
    const double wanted = preview_->slider->factor();
    // Never zero, as the next update divides by it.
    return wanted > kTolerance ? wanted : kLeast;
  }

  const std::unique_ptr<PakEntity> preview_;
  double shownFactor_ = 1;
};

}  // namespace

void dviewDistance(CDViewImpl& dview) {
  changeView(dview, [](KxGsView& view) { return DistanceJig(view).run(); });
}

void dviewZoom(CDViewImpl& dview) {
  changeView(dview, [&](KxGsView& view) { return ZoomJig(view, dview.previewSet.name).run(); });
}
