#pragma once

#include <memory>
#include <vector>

#include "kxdb/ge_curves.h"
#include "view/extents.h"

// Where a piece of geometry lies: only what lies at one place can coincide. A line lies between its ends, and
// an arc at its centre, since those around different ones have nothing in common.
using Place = Extents;
Place placeOf(const KxGePoint3d& point);
Place placeOf(const KxGeSimpleCurve3d& curve);
// Of each curve of a composite one; a single place for anything else.
std::vector<Place> placesOf(const KxGeEntity3d& geometry);

// Finds what lies near a place without looking at all of it.
class PlaceIndex {
 public:
  // Several places may have one number.
  using NumberedPlaces = std::vector<std::pair<Place, int>>;
  explicit PlaceIndex(const NumberedPlaces& places);
  ~PlaceIndex();

  // The numbers of what may coincide with something there, each once and in their order.
  std::vector<int> near(const std::vector<Place>& places, const KxGeTol& tolerance) const;

 private:
  struct Tree;
  const std::unique_ptr<const Tree> tree_;
};
