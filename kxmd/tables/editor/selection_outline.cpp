/*
 * Draws the frame and the indicators over the selected cells and tells where the frame lies on the
 * screen. redrawSelection settles the fragment, computes the outline as four strips of four
 * corners in the overlay's drawable, refreshes the indicators and shows the overlay. The outline
 * is read from the table's own subselection, so that has to be set before.
 */
#include <algorithm>

#include "access/locked_layer.h"
#include "kxcore/coordinates.h"
#include "kxdb/open.h"
#include "tables/cells/selection_grips.h"
#include "tables/editor/table_editor.h"

namespace {

// Strip 2, for example, fills the points 8 to 11 of the sixteen.
void setStrip(std::array<KxGePoint3d, 16>& outline, int strip, const std::array<KxGePoint3d, 4>& corners,
              const KxGeVector3d& offset = {}) {
  std::transform(corners.begin(), corners.end(), outline.begin() + strip * 4,
                 [&](const KxGePoint3d& corner) { return corner + offset; });
}

}  // namespace

// The frame lies on the edges of what the fragment shows.
void KxEdTableInplaceEditor::computeSelectionOutline(const KxDbTable& table) {
  const TableBreaks breaks(table);
  const auto shown = shownSelection(table, breaks, fragment_, table.getSubSelection());
  if (!shown) return;
  const TableAxes axes(table);
  constexpr double kPart = 100;
  // The smallest of the three wins: a table of 200 by 50 allows 2 and 0.5, so the frame is at most
  // 0.5 thick, and small tables get a thin one.
  const double thickness = std::min({table.width() / kPart, table.height() / kPart, metricLength(1)});
  const KxGeVector3d along = axes.direction * shown->width, down = axes.advance * shown->height,
                     inset = axes.advance * thickness;
  // The side strips begin one thickness after the start and stop one before the end. A height of
  // 10 with a thickness of 0.5 leaves them 9 long, from 0.5 to 9.5.
  const auto across = segmentBand(axes.normal, shown->start, shown->start + along, thickness),
             downward =
                 segmentBand(axes.normal, shown->start + inset, shown->start + down - inset, thickness);
  auto& outline = overlay_.drawable.outline;
  // Two bands make all four strips: each is used once where it was built and once shifted to the
  // opposite edge.
  setStrip(outline, 0, across);
  setStrip(outline, 1, downward, along);
  setStrip(outline, 2, across, down);
  setStrip(outline, 3, downward);
  overlay_.drawable.isOutlineValid = true;
}

void KxEdTableInplaceEditor::redrawSelection(const KxDbTable& table, bool redraw) {
  if (hasUnsetSide(range_)) return;
  // The outline depends on fragment_, so the fragment that shows the top row is settled before
  // anything is computed.
  fragment_ = TableBreaks(table).fragmentShowingRow(range_.topRow, fragment_);
  table.highlight();
  table.recordGraphicsModified();
  computeSelectionOutline(table);
  refreshLinksAndIndicators(table);
  overlay_.drawable.isLayerLocked = isLayerLocked(table.layerId());
  overlay_.drawable.isVisible = redraw;
  overlay_.show(kWithFrame);
}

void KxEdTableInplaceEditor::refresh() {
  if (const KxDbObjectPointer<KxDbTable> table(tableId_); table) redrawSelection(*table, true);
}

void KxEdTableInplaceEditor::showIndicators() {
  const KxDbObjectPointer<KxDbTable> table(tableId_);
  if (!table) return;
  refreshLinksAndIndicators(*table);
  overlay_.drawable.isLayerLocked = isLayerLocked(table->layerId());
  overlay_.show(kWithoutFrame);
}

void KxEdTableInplaceEditor::hideOverlay() { overlay_.hide(); }

std::optional<KxEdTableInplaceEditor::Bounds> KxEdTableInplaceEditor::selectionScreenBounds() const {
  if (!overlay_.isShown()) return std::nullopt;
  const KxGeMatrix3d toScreen = vrtfWorld2Screen(nullptr, nullptr);
  // The infinities give way to the first corner, whatever its coordinates are. The smallest y
  // becomes the top.
  double left = HUGE_VAL, top = HUGE_VAL, right = -HUGE_VAL, bottom = -HUGE_VAL;
  for (const KxGePoint3d& corner : overlay_.drawable.outline) {
    const KxGePoint3d at = toScreen * corner;
    left = std::min(left, at.x);
    right = std::max(right, at.x);
    top = std::min(top, at.y);
    bottom = std::max(bottom, at.y);
  }
  return Bounds{left, top, right, bottom};
}
