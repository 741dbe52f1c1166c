/*
 * Measures in pixels how far a picture element or a piece of a curve lies from one point, on the
 * screen or in space. World points are first turned into offsets from that point, so later steps
 * measure from the origin. A piece of a curve becomes a chain of chords, finer where it bends
 * close to the point; the chain is cut at the camera plane and its parts are measured as lines.
 */
#include "host/view/pick_distance.h"

#include <algorithm>
#include <cmath>

#include "host/kxdb/curves/near_pieces.h"
#include "host/kxgs/camera_plane.h"
#include "host/view/pixel_distance.h"

PickDistance::PickDistance(const KxGsView& view, const KxGePoint3d& point, Along along, double reach)
    : toDevice_(view.worldToDeviceMatrix()), point_(point), along_(along), reach_(reach) {
  // In perspective a unit has this many pixels just at the depth of the point, so distances in
  // space count as they would look there: with 20 pixels to a unit, 0.5 units are 10.
  const KxGeVector3d right = view.viewingMatrix().inverse() * KxGeVector3d::kXAxis;
  const KxGeVector3d pixels = toDevice_ * (point + right) - toDevice_ * point;
  inUnit_ = std::hypot(pixels.x, pixels.y);
}

KxGeVector3d PickDistance::awayOf(const KxGePoint3d& world) const {
  if (along_ == Along::Space) return (world - point_) * inUnit_;
  const KxGeVector3d pixels = toDevice_ * world - toDevice_ * point_;
  return {pixels.x, pixels.y, 0};
}

namespace {

// Turns an area so that its place in its own plane can be told by x and y. Answers how far away that is.
double layFlat(std::vector<KxGeVector3d>& corners) {
  KxGeVector3d normal;
  // Adds up a fan from the first corner, so corners in one line add nothing. The square (0,0,3),
  // (1,0,3), (1,1,3), (0,1,3) gives (0,0,2) and a height of 3.
  for (std::size_t i = 0; i < corners.size(); ++i)
    normal = normal + (corners[i] - corners[0]).crossProduct(corners[(i + 1) % corners.size()] - corners[0]);
  if (normal.isZeroLength()) return 0;
  const KxGeMatrix3d toPlane = KxGeMatrix3d::planeToWorld(normal.normal()).inverse();
  for (KxGeVector3d& corner : corners) corner = toPlane * corner;
  return std::abs(corners[0].z);
}

}  // namespace

double PickDistance::to(const Picture::Element& element) const {
  using Element = Picture::Element;
  std::vector<KxGeVector3d> points;
  for (const KxGePoint3d& point : element.points) points.push_back(awayOf(point));
  const bool isClosed = element.shape != Element::Line;
  const double height = isClosed && along_ == Along::Space ? layFlat(points) : 0;
  const PixelDistance away(points, isClosed);
  if (!away.isInside || height > reach_) return away.toEdge;
  // What is drawn over an area can be picked there too.
  if (element.shape == Element::Area) return std::min(away.toEdge, reach_);
  // Inside an outline the edge still counts. Inside a character the answer is 0 in the view, where
  // no height is taken.
  return element.shape == Element::Character ? height : away.toEdge;
}

// Between two points of a curve.
struct PickDistance::Stretch {
  const KxDbCurvePiece& piece;
  const KxGeMatrix3d& toWorld;
  double from, to;
  int halvings = 0;

  KxGePoint3d at(double param) const { return toWorld * piece.pointAt(param); }
  Stretch part(double first, double last) const { return {piece, toWorld, first, last, halvings + 1}; }
};

// Behind its start, as many as it takes to tell it from the curve by eye where it comes near.
void PickDistance::addBends(const Stretch& stretch, std::vector<KxGePoint3d>& points) const {
  constexpr double kUnseen = 0.01;
  constexpr int kMostHalvings = 50;
  const double middle = (stretch.from + stretch.to) / 2;
  const KxGePoint3d ends[] = {stretch.at(stretch.from), stretch.at(stretch.to)};
  const KxGeVector3d from = awayOf(ends[0]), to = awayOf(ends[1]);
  // A margin for how far the curve leaves the chord: ends at (0,0) and (10,0) with the middle at
  // (5,1) give 2.
  const double swell = 2 * (awayOf(stretch.at(middle)) - (from + to) * 0.5).length();
  const bool isLong = (to - from).length() > 1, isNear = distanceToSegment(from, to) <= reach_ + swell;
  const bool isBent = isLong && isNear && swell > kUnseen;
  // Ends on both sides of the camera plane can't be compared on the screen, so halving goes on
  // towards the crossing until the limit.
  const bool isCut = isBeforeCamera(toDevice_, ends[0]) != isBeforeCamera(toDevice_, ends[1]);
  if (stretch.halvings < kMostHalvings && (isBent || isCut)) {
    addBends(stretch.part(stretch.from, middle), points);
    addBends(stretch.part(middle, stretch.to), points);
  } else {
    // The start is in the list already, as the end of the stretch before.
    points.push_back(ends[1]);
  }
}

double PickDistance::to(const KxDbCurvePiece& piece, const KxGeMatrix3d& toWorld) const {
  const int lines = linesOf(piece);
  const double step = (piece.end - piece.start) / lines;
  std::vector<KxGePoint3d> points{toWorld * piece.pointAt(piece.start)};
  for (int i = 0; i < lines; ++i) {
    const Stretch stretch{piece, toWorld, piece.start + step * i, piece.start + step * (i + 1)};
    if (piece.isStraight())
      points.push_back(stretch.at(piece.end));
    else
      addBends(stretch, points);
  }
  // Stays infinite where the whole piece lies behind the camera, so it loses against whatever can
  // be seen.
  double least = std::numeric_limits<double>::infinity();
  for (std::vector<KxGePoint3d>& part : partsBeforeCamera(toDevice_, points, false))
    least = std::min(least, to({.color = {}, .shape = Picture::Element::Line, .points = std::move(part)}));
  return least;
}
