#pragma once

#include <map>
#include <optional>
#include <set>
#include <vector>

#include "kxdb/angular_dimensions.h"
#include "kxdb/leader.h"
#include "kxdb/round_dimensions.h"

// Dimensions and leaders as plainly as it can be said: which of their points hang on what, and what they
// show.
namespace measuring_things {

using Points = std::vector<KxGePoint3d>;

// Which points of a dimension or leader measure something, in the order of its association, and what they
// measure. The others say where the user wants it.
struct Kind {
  KxRxClass* (*desc)();
  std::vector<int> measured;
  double (*value)(const Points& p, const KxGeVector3d& direction) = nullptr;
  bool isRound = false;  // has a centre, and points on the circle about it
};

inline double angleBetween(const KxGeVector3d& a, const KxGeVector3d& b) { return a.angleTo(b); }
inline double span(const Points& p, const KxGeVector3d&) { return p[0].distanceTo(p[1]); }
inline double along(const Points& p, const KxGeVector3d& direction) {
  return std::abs((p[1] - p[0]).dotProduct(direction));
}
inline double opening(const Points& p, const KxGeVector3d&) { return angleBetween(p[0] - p[2], p[1] - p[2]); }

inline const Kind kKinds[] = {
    {KxDbAlignedDimension::desc, {0, 1}, span},
    {KxDbRotatedDimension::desc, {0, 1}, along},
    {KxDbOrdinateDimension::desc, {0, 1}, along},
    {KxDbRadialDimension::desc, {-1, 0}, span, true},
    {KxDbDiametricDimension::desc, {}, span, true},
    {KxDbRadialDimensionLarge::desc, {-1, 0}, span, true},
    {KxDb3PointAngularDimension::desc, {0, 1, 2}, opening},
    // Its lines start where they meet.
    {KxDb2LineAngularDimension::desc,
     {0, 1, 2, 3},
     [](const Points& p, const KxGeVector3d&) { return angleBetween(p[1] - p[0], p[3] - p[2]); }},
    {KxDbArcDimension::desc,
     {0, 1, 2},
     [](const Points& p, const KxGeVector3d& none) { return opening(p, none) * p[0].distanceTo(p[2]); }},
    {KxDbLeader::desc, {0}},
    {KxDbMLeader::desc, {0, 1}},
};
inline const Kind* kindOf(const KxDbEntity& entity) {
  for (const Kind& kind : kKinds)
    if (entity.isA() == kind.desc()) return &kind;
  return nullptr;
}

constexpr int kCentre = -1;  // of an arc or a circle; other points are those that can be stretched
struct Hook {
  int thing, point;
};
struct Thing {
  Points points;
  std::optional<KxGePoint3d> text = {};  // where the user has put it
  std::map<int, Hook> hooks = {};        // by the points of the association
  KxGeVector3d direction = KxGeVector3d::kXAxis;
  bool isBox = false;  // around a hatch
  int note = -1;       // the text to which a leader's end goes
};
using Things = std::vector<Thing>;
using Chosen = std::set<int>;

}  // namespace measuring_things
