/*
 * Computes the printable rectangle of a layout from its paper size, margins, plot origin, rotation
 * and print scale.
 */
#include "view/vports/printable_area.h"

#include <utility>

#include "kxdb/layout.h"
#include "kxdb/open.h"

namespace {

// Of the paper's units, in those of the drawing.
double unitsPerPaperUnit(const KxDbPlotSettings& settings) {
  constexpr double kNone = 1e-10;
  double numerator = 1, denominator = 1;
  settings.getCustomPrintScale(numerator, denominator);
  // A print scale of 1 to 2 gives 2 drawing units for a paper unit. A numerator or a result near
  // zero gives 1.
  const double scale = std::abs(numerator) > kNone ? denominator / numerator : 1;
  return std::abs(scale) > kNone ? scale : 1;
}

}  // namespace

std::optional<VportsRectangle> printableArea(KxDbObjectId id) {
  constexpr double kMillimetresPerInch = 25.4;
  const KxDbObjectPointer<KxDbLayout> layout(id);
  if (!layout) return std::nullopt;
  double width = 0, height = 0, left = 0, lower = 0, right = 0, upper = 0, originX = 0, originY = 0;
  layout->getPlotPaperSize(width, height);
  layout->getPlotPaperMargins(left, lower, right, upper);
  layout->getPlotOrigin(originX, originY);
  width -= left + right;
  height -= lower + upper;
  // A half turn alone is masked out, since it leaves width and height as they are.
  if (layout->plotRotation() & ~KxDb::k180degrees) {
    std::swap(width, height);
    std::swap(originX, originY);
  }
  const double units =
      unitsPerPaperUnit(*layout) / (layout->plotPaperUnits() == KxDb::kInches ? kMillimetresPerInch : 1);
  // The lower left corner ends up at minus the origin: a width of 200 with an origin of 10 reaches
  // from -10 to 190.
  const KxGePoint2d centre{(width / 2 - originX) * units, (height / 2 - originY) * units};
  const KxGePoint2d half{width * units / 2, height * units / 2};
  return VportsRectangle{{centre.x - half.x, centre.y - half.y}, {centre.x + half.x, centre.y + half.y}};
}
