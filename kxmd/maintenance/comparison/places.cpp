/*
 * Narrows down which pieces of geometry are worth comparing. Each piece is reduced to boxes, and
 * the index keeps those boxes with their numbers in an R-tree that is built once and then only
 * queried. The answers are candidates: boxes that meet don't prove that the geometry coincides.
 */
#include "maintenance/comparison/places.h"

#include <algorithm>
#include <boost/geometry/geometries/box.hpp>
#include <boost/geometry/geometries/point.hpp>
#include <boost/geometry/index/rtree.hpp>
#include <cmath>

namespace {

using Corner = boost::geometry::model::point<double, 3, boost::geometry::cs::cartesian>;
using Box = boost::geometry::model::box<Corner>;
using Entry = std::pair<Box, int>;

Box boxOf(const Place& place, double margin = 0) {
  const auto& [least, most] = place;
  return {{least.x - margin, least.y - margin, least.z - margin},
          {most.x + margin, most.y + margin, most.z + margin}};
}

// Nothing coincides with what lies nowhere, and it can't be sorted.
bool isFinite(const Place& place) {
  const auto& [least, most] = place;
  // One sum checks all six numbers, since an infinity or NaN carries through it. Opposite
  // infinities give NaN, which isn't finite either.
  return std::isfinite(least.x + least.y + least.z + most.x + most.y + most.z);
}

std::vector<Entry> entriesOf(const PlaceIndex::NumberedPlaces& places) {
  std::vector<Entry> entries;
  entries.reserve(places.size());
  for (const auto& [place, number] : places)
    if (isFinite(place)) entries.emplace_back(boxOf(place), number);
  return entries;
}

}  // namespace

Place placeOf(const KxGePoint3d& point) { return {point, point}; }

Place placeOf(const KxGeSimpleCurve3d& curve) {
  if (!curve.piece().isStraight()) return placeOf(curve.piece().origin);
  Place place = placeOf(curve.startPoint());
  place.add(curve.endPoint());
  return place;
}

std::vector<Place> placesOf(const KxGeEntity3d& geometry) {
  if (geometry.kind() == KxGeEntity3d::kPosition)
    return {placeOf(static_cast<const KxGePosition3d&>(geometry).point3d())};
  if (geometry.kind() != KxGeEntity3d::kComposite)
    return {placeOf(static_cast<const KxGeSimpleCurve3d&>(geometry))};
  std::vector<Place> places;
  for (const auto& curve : static_cast<const KxGeCompositeCurve3d&>(geometry).curves())
    places.push_back(placeOf(*curve));
  return places;
}

// A named type of its own lets the header declare the tree without including Boost.
struct PlaceIndex::Tree : boost::geometry::index::rtree<Entry, boost::geometry::index::linear<16>> {
  using rtree::rtree;
};

PlaceIndex::PlaceIndex(const NumberedPlaces& places)
    : tree_(std::make_unique<const Tree>(entriesOf(places))) {}
// Defined here because unique_ptr needs the complete Tree to delete it.
PlaceIndex::~PlaceIndex() = default;

std::vector<int> PlaceIndex::near(const std::vector<Place>& places, const KxGeTol& tolerance) const {
  // Widens the box on every side so that rounding loses no candidate: an equalPoint of 0.001 gives
  // a margin of 0.004.
  constexpr double kRounding = 4;  // of the tests that follow
  std::vector<int> numbers;
  for (const Place& place : places) {
    if (!isFinite(place)) continue;
    const auto isNear = boost::geometry::index::intersects(boxOf(place, kRounding * tolerance.equalPoint));
    for (auto found = tree_->qbegin(isNear); found != tree_->qend(); ++found)
      numbers.push_back(found->second);
  }
  // Several places can lead to one number, and std::unique drops only neighbours, so sorting has
  // to come first: 7, 3, 7 becomes 3, 7.
  std::sort(numbers.begin(), numbers.end());
  numbers.erase(std::unique(numbers.begin(), numbers.end()), numbers.end());
  return numbers;
}
