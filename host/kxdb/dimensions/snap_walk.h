#pragma once

#include <vector>

#include "host/kxdb/references/external_drawings.h"
#include "kxdb/curves.h"
#include "kxdb/subentity.h"

class KxDbDatabase;
struct ShownModel;

// Leads down to an entity, also through other drawings, and from its coordinates to those where the point
// lies.
struct SnapWay {
  KxArray<KxDbObjectId> ids = KxArray<KxDbObjectId>();
  KxGeMatrix3d toSpace = {};
  KxDb::SubentType type = KxDb::kNullSubentType;
  int subent = 0;
};
// To the part of an entity that is one of its pieces.
SnapWay wayToPart(const KxDbEntity& entity, int index, SnapWay way);

// Goes through all that a point of a space can snap to, also in blocks, in external references and, on paper,
// behind the viewports that lie at the point. Instead of the space it takes one of its viewports, and then
// only what that one shows.
class SnapWalk {
 public:
  virtual ~SnapWalk() = default;
  void walk(const KxDbDatabase& drawing, KxDbObjectId spaceOrViewport, const KxGePoint3d& point);

 protected:
  // Its own entities; none of a viewport.
  void walkSpace(KxDbObjectId spaceOrViewport);
  static std::vector<ShownModel> modelsAt(const KxDbDatabase& drawing, KxDbObjectId spaceOrViewport,
                                          const KxGePoint3d& point);
  void walkBehind(const KxDbDatabase& drawing, const ShownModel& shown);

  // Whether it matters what lies in a box.
  virtual bool matters(const Box& box) const = 0;
  virtual void offer(KxDb::OsnapMode mode, const KxGePoint3d& at, const SnapWay& way) = 0;
  // What matters of a curve, which others may cross.
  virtual void passCurve(const std::vector<KxDbCurvePiece>& pieces, const SnapWay& way) = 0;

  void look(const KxDbEntity& entity, const SnapWay& way);

 private:
  // For entities from where a transform leads to the space.
  BoxTest reaching(const KxGeMatrix3d& toSpace) const;
  void walk(const std::vector<KxDbObjectId>& entities, const SnapWay& outside);
  void lookAt(const KxDbCurvePiece& piece, const SnapWay& way);
};
