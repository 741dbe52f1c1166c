#pragma once

#include <set>
#include <vector>

#include "host/kxdb/references/external_drawings.h"
#include "host/view/pick_distance.h"
#include "host/view/picking.h"

class KxDbCurve;
class KxDbDimension;

// What was found at a point. Of two it is the one before the other here that is meant, and what lies there in
// space before all that is only seen there.
struct Found {
  enum What { Drawn, PointOfText, Area, Nothing };
  KxDbObjectId id = {};
  What what = Nothing;
  bool isInSpace = false;

  bool goesBefore(const Found& other) const;
};

// The pixels around a point that the user meant.
class PickBox {
 public:
  PickBox(const KxGsView& view, const KxGePoint3d& point, Aim aim);

  // The entity that is drawn closest to the middle; of several the last one, which lies on top. On the edge
  // of a hatch its outline is meant.
  Found nearest(const std::vector<KxDbObjectId>& entities, const KxGeMatrix3d& toWorld) const;

  void passOver(KxDbObjectId id) { passedOver_.insert(id); }
  // Whether entities that lie in some coordinates may be drawn there.
  BoxTest reaching(const KxGeMatrix3d& toWorld) const;

 private:
  struct Away;
  // Everything is as far away as one measure has it, in the coordinates in which it lies.
  struct Measure {
    const PickDistance& distance;
    const KxGeMatrix3d& toWorld;
  };

  Found nearest(const std::vector<KxDbObjectId>& entities, const Measure& measure) const;
  Away awayOf(KxDbObjectId id, const Measure& measure) const;
  Away awayOf(const KxDbBlockReference& reference, const Measure& measure) const;
  Away awayOf(const KxDbDimension& dimension, const Measure& measure) const;
  double awayOf(const KxDbCurve& curve, const Measure& measure) const;
  // Whether the point that is meant in space lies in a table.
  bool isIn(const KxDbTable& table, const KxGeMatrix3d& toWorld) const;

  const KxGsView& view_;
  const double reach_;
  const KxGeMatrix3d toDevice_;
  const KxGePoint3d point_, pixel_;
  const PickDistance inView_, inSpace_;
  const Aim aim_;
  std::set<KxDbObjectId> passedOver_;
};
