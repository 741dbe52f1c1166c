/*
 * Works out where the ruler and its parts lie in text coordinates and which part a point hits.
 * place() must run first, with at least one column, since it stores the width, origin, depth and
 * base line that the boxes start from. Sizes given in pixels pass through across() and up(), so
 * the ruler keeps its size on the screen whatever pixelsPerUnit is. It extends to the right from
 * the text's left edge, or to the left from the right edge for right-attached text.
 */
#include "text/view/ruler.h"

#include "access/display_scale.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"
#include "text/model/tolerance.h"
#include "text/view/attachment.h"
#include "text/view/ruler_place.h"

// Where the parts of the ruler are.

namespace {
constexpr double kRulerHeight = 30, kEnd = 32, kMarker = 8;
}

bool InplaceRuler::isHidden() const { return !visible || session.editor.options.hideRuler; }
double InplaceRuler::across(double pixels) const {
  return scaleForDpi(static_cast<int>(pixels)) / pixelsPerUnit.x;
}
double InplaceRuler::up(double pixels) const {
  return scaleForDpi(static_cast<int>(pixels)) / pixelsPerUnit.y;
}

// foot and height are pixels above baseY_, but left and width are already text units. The box is
// stored by its top: foot 5 and height 20 put that 25 pixels above the base.
ShapeBox InplaceRuler::boxAt(double left, double foot, double width, double height) const {
  return {{left, baseY_ + up(foot + height), z_}, width, up(height)};
}

void InplaceRuler::place() {
  const KxDbMText& text = *session.model->mtext();
  const TextEditorColumns& columns = session.model->columns();
  const TextEditorColumnBox &first = columns.column(0)->frame,
                            &last = columns.column(columns.count() - 1)->frame;
  // Without columns and width the text has no bounds, and a textWidth_ of 0 leaves the ruler with
  // just its width handle.
  const bool isUnbounded = text.getColumnType() == KxDbMText::kNoColumns && isZero(text.width());
  textWidth_ = isUnbounded ? 0 : last.right() - first.origin.x;
  originX_ = isRightAttached(text) ? last.right() : first.origin.x;
  z_ = first.origin.z;
  const TextEditorColumn& shown = shownColumn(*session.model);
  // Boxes rise from baseY_, so under bottom-attached text the base is lowered by the whole height
  // of the ruler.
  baseY_ = isBottomAttached(text) ? shown.frame.bottom() - up(kRulerHeight) - pixelLength()
                                  : shown.extents.origin.y + pixelLength();
}

bool InplaceRuler::hasOnlyWidthHandle() const { return isZero(textWidth_); }

ShapeBox InplaceRuler::band(bool withTabTypes) const {
  const bool growsLeft = isRightAttached(*session.model->mtext());
  // With textWidth_ 100, originX_ 0 and across(kEnd) 8, the band with tab types runs from -8 to
  // 108, or from -108 to 8 when right-attached.
  const double length = textWidth_ + across(kEnd), before = withTabTypes ? across(kEnd) : 0;
  return boxAt(growsLeft ? originX_ - length : originX_ - before, 0, length + before, kRulerHeight);
}

double InplaceRuler::tabTypesLeft() const {
  return isRightAttached(*session.model->mtext()) ? originX_ : originX_ - across(kEnd);
}

ShapeBox InplaceRuler::tabTypeBox() const { return boxAt(tabTypesLeft() + across(5), 5, across(20), 20); }

ShapeBox InplaceRuler::strip(const TextEditorColumn& column) const {
  return boxAt(column.frame.origin.x, 5, column.frame.width, 20);
}

double InplaceRuler::farEnd() const {
  // Both cases give the left edge of the end piece: with the numbers of band() that is -108 or
  // 100.
  return isRightAttached(*session.model->mtext()) ? originX_ - across(kEnd) - textWidth_
                                                  : originX_ + textWidth_;
}

std::optional<double> InplaceRuler::indentAt(Part indent) const {
  const TextEditorParagraph* paragraph = measuredParagraph(*session.model);
  if (!paragraph) return std::nullopt;
  const TextEditorColumnBox& frame = shownColumn(*session.model).frame;
  const double position = indent == Part::FirstIndent  ? paragraph->format.firstIndent
                          : indent == Part::LeftIndent ? paragraph->format.leftIndent
                                                       : frame.width - paragraph->format.rightIndent;
  // A right indent of 10 in a column of width 100 stands at 90. An indent beyond the column's
  // edges gets no marker.
  const bool isInColumn = position >= -kTolerance && position <= frame.width + kTolerance;
  return isInColumn ? std::optional(frame.origin.x + position) : std::nullopt;
}

std::optional<double> InplaceRuler::gutterHandle() const {
  const KxDbMText& text = *session.model->mtext();
  if (text.getColumnType() == KxDbMText::kNoColumns) return std::nullopt;
  const double gutter = text.getColumnGutterWidth();
  // The handle stands 8 pixels from the column, or in the middle of a gutter narrower than 16, so
  // it stays within the gutter.
  const double away = gutter >= across(16) - kTolerance ? across(kMarker) : gutter / 2;
  const TextEditorColumns& columns = session.model->columns();
  return isRightAttached(text) ? columns.column(columns.count() - 1)->frame.origin.x - away
                               : columns.column(0)->frame.right() + away;
}

bool InplaceRuler::hasWidthHandle() const {
  return session.model->mtext()->getColumnType() == KxDbMText::kNoColumns ||
         session.model->columns().count() != 1;
}

ShapeBox InplaceRuler::widthHandleBox() const { return boxAt(farEnd() + across(8), 11, across(20), 8); }

std::optional<InplaceRuler::Part> InplaceRuler::hitTest(double x, double y) const {
  if (isHidden() || session.model->columns().count() == 0 || !band(!hasOnlyWidthHandle()).contains(x, y))
    return std::nullopt;
  const auto isMarkerHit = [&](std::optional<double> at, double foot, double height) {
    return at && boxAt(*at - across(kMarker) / 2, foot, across(kMarker), height).contains(x, y);
  };
  if (!hasOnlyWidthHandle()) {
    if (session.kind != InplaceSession::Dimension && tabTypeBox().contains(x, y)) return Part::TabTypeBox;
    // Markers are tried before the strip they overlap, and the first hit wins: where the left and
    // right indents coincide, the left one is taken.
    if (isMarkerHit(indentAt(Part::FirstIndent), 21, 6)) return Part::FirstIndent;
    if (isMarkerHit(indentAt(Part::LeftIndent), 3, 6)) return Part::LeftIndent;
    if (isMarkerHit(indentAt(Part::RightIndent), 3, 6)) return Part::RightIndent;
    if (isMarkerHit(gutterHandle(), 11, 8)) return Part::ColumnWidth;
  }
  if (hasWidthHandle() && widthHandleBox().contains(x, y))
    return session.model->columns().count() <= 1 ? Part::TextWidth : Part::Gutter;
  return !hasOnlyWidthHandle() && strip(shownColumn(*session.model)).contains(x, y) ? Part::TabStrip
                                                                                    : Part::Body;
}

std::optional<int> InplaceRuler::tabStopAt(double x, double y) const {
  const TextEditorParagraph* paragraph = measuredParagraph(*session.model);
  if (!paragraph) return std::nullopt;
  const double left = shownColumn(*session.model).frame.origin.x;
  const TextEditorTabStops& stops = paragraph->format.tabStops;
  // Where the boxes of two stops overlap, the one with the lower index is found.
  for (int i = 0; i < stops.count(); ++i)
    if (boxAt(left + stops[i].position - across(5), 10, across(10), 10).contains(x, y)) return i;
  return std::nullopt;
}

double InplaceRuler::snapPosition(double x) const {
  const double step = session.model->mtext()->textHeight();
  if (session.model->columns().count() == 0 || isZero(step)) return 0;
  // Rounds to whole text heights from the column's left edge: with a step of 2, a point 5.1 from
  // the edge gives trunc(2.55 + 0.5) = 3 steps, or 6.
  return step * std::trunc((x - shownColumn(*session.model).frame.origin.x) / step + 0.5);
}

bool InplaceRuler::isOnTabStrip(double x, double y) const {
  return strip(shownColumn(*session.model)).contains(x, y);
}

KxGePoint3d InplaceRuler::columnTipPosition() const {
  return {shownColumn(*session.model).frame.origin.x, baseY_ + up(kRulerHeight), z_};
}
KxGePoint3d InplaceRuler::gutterTipPosition() const {
  return {gutterHandle().value_or(farEnd()), baseY_ + up(kRulerHeight), z_};
}
KxGePoint3d InplaceRuler::widthTipPosition() const {
  // 18 pixels lead to the middle of the width handle: 8 to its left edge and half of its width of
  // 20.
  return {farEnd() + across(18), baseY_ + up(kRulerHeight), z_};
}
