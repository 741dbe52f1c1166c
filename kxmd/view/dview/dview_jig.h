#pragma once

#include "kxcore/jig.h"
#include "kxgs/view.h"
#include "view/dview/typed_reply.h"

// Where an axis lies in the plane of the view, against the clock from the right, and how far the view turns
// about it.
struct DirectionMagnitude {
  double direction = 0;
  double magnitude = 0;
};

// Lets the user drag a value for an option of DVIEW, or type it.
class CDviewJig : public KxEdJig {
 public:
  static constexpr double kTolerance = 1e-10;  // no smaller change counts

 protected:
  enum class RubberBand { None, FromBase };
  CDviewJig(KxGsView& view, int inputControls, RubberBand rubberBand = RubberBand::None)
      : graphicsView(view), controls_(inputControls), rubberBand_(rubberBand) {}

  DragStatus sampler() override;
  // What the user has answered, which can be read once. The current point then is his point, which he types
  // relative to the base.
  TypedReply reply(bool (*parse)(const wchar_t* text, double& value));
  TypedReply replyOf(const KxString& text, bool (*parse)(const wchar_t* text, double& value));

  // What the drag from the base to the current point says on the screen: a direction, and a full turn for the
  // height of the view.
  DirectionMagnitude dragDirectionAngles() const;
  // Its part of half a turn over the height of the view, or of a full one over the width.
  double dragAngle(bool isVertical) const;

  KxGsView& graphicsView;
  KxGePoint3d basePoint = graphicsView.target();
  KxGePoint3d currentPoint;

 private:
  KxGeVector3d draggedPixels() const;  // right and up

  const int controls_;
  const RubberBand rubberBand_;
};
