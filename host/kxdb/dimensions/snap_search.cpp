/*
 * Finds, for groups of points, what entity each point can be attached to. All points become
 * places, and one walk through the space and one through each viewport concerned collect the snaps
 * and the curves at them. Only then is each place judged: the best snap wins by kind and by
 * whether its entity also has other points of the group, and a crossing of two curves is the last
 * resort. Trees of places keep the walks from looking at entities far from them all.
 */
#include <algorithm>
#include <array>
#include <boost/geometry/geometries/box.hpp>
#include <boost/geometry/geometries/point.hpp>
#include <boost/geometry/index/rtree.hpp>
#include <map>
#include <optional>
#include <set>
#include <span>

#include "host/kxdb/curves/geometry_of.h"
#include "host/kxdb/curves/near_pieces.h"
#include "host/kxdb/dimensions/attaching.h"
#include "host/kxdb/dimensions/snap_reference.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/references/external_files.h"
#include "host/kxdb/viewports_at.h"
#include "kxdb/database.h"
#include "kxdb/viewport.h"

namespace {

// Which kinds of points go first when several things lie there, behind the centre of a whole circle: lines
// end at a hole because of that. Either end is as good as the other, and by chance many things have their
// middles somewhere.
constexpr std::array kPreferred{KxDb::kOsModeEnd, KxDb::kOsModeNode, KxDb::kOsModeIns,
                                KxDb::kOsModeCen, KxDb::kOsModeQuad, KxDb::kOsModeMid};

std::size_t placeInOrder(KxDb::OsnapMode mode, const SnapWay& way) {
  const auto* curve = liveObject<KxDbCurve>(way.ids.last());
  // A closed curve that isn't a segment of something goes before all kinds in the list.
  if (mode == KxDb::kOsModeCen && !way.subent && curve && curve->isClosed()) return 0;
  // Start and end count as one kind. Ends get 1, nodes 2 and so on to middles with 6, and a kind
  // that isn't listed gets 7.
  const KxDb::OsnapMode kind = mode == KxDb::kOsModeStart ? KxDb::kOsModeEnd : mode;
  return 1 +
         static_cast<std::size_t>(std::find(kPreferred.begin(), kPreferred.end(), kind) - kPreferred.begin());
}

// How far from a point there may be something that has to do with it.
double reach(const KxGePoint3d& point) { return 1000 * nearness(point); }

// What lies at a point.
struct Place {
  // A point of an entity that coincides with the place, and how to get to that entity.
  struct Snap {
    KxDb::OsnapMode mode;
    SnapWay way;
  };
  // A curve that runs through the place, with only those of its pieces that do. It is kept for
  // finding crossings.
  struct Passing {
    std::vector<KxDbCurvePiece> pieces;
    SnapWay way;
  };

  KxGePoint3d point;
  std::vector<Snap> snaps = {};
  std::vector<Passing> passing = {};
};

// Finds places by where they are.
class PlaceTree {
  using Corner = boost::geometry::model::point<double, 3, boost::geometry::cs::cartesian>;
  using Corners = boost::geometry::model::box<Corner>;
  using Entry = std::pair<Corners, Place*>;

  static Corners around(const Box& box, double room) {
    const auto& [least, most] = box;
    return {{least.x - room, least.y - room, least.z - room}, {most.x + room, most.y + room, most.z + room}};
  }
  static std::vector<Entry> entriesOf(const std::vector<Place*>& places) {
    std::vector<Entry> entries;
    // The boxes are widened here and not in the queries, so that each place has a reach that fits
    // its own coordinates.
    for (Place* place : places) entries.emplace_back(around(Box({place->point}), reach(place->point)), place);
    return entries;
  }
  static auto in(const Box& box) { return boost::geometry::index::intersects(around(box, 0)); }

 public:
  explicit PlaceTree(const std::vector<Place*>& places) : tree_(entriesOf(places)) {}

  // Stops at the first hit, which is enough to decide whether an entity is worth a look.
  bool touches(const Box& box) const { return tree_.qbegin(in(box)) != tree_.qend(); }
  void forEachIn(const Box& box, const auto& action) const {
    for (auto found = tree_.qbegin(in(box)); found != tree_.qend(); ++found) action(*found->second);
  }

 private:
  // Holds pointers to the places, so their vector mustn't grow or move while a tree is in use.
  const boost::geometry::index::rtree<Entry, boost::geometry::index::linear<16>> tree_;
};

// Finds what lies at many places on one walk.
class SnapSearch : public SnapWalk {
 public:
  // The whole search happens in the constructor, and its result is what it adds to the places. The
  // tree must be set before each walk, since the walk asks it what matters.
  SnapSearch(const KxDbDatabase& drawing, KxDbObjectId spaceOrViewport, std::vector<Place>& places) {
    std::vector<Place*> all;
    std::map<KxDbObjectId, Behind> seen;
    for (Place& place : places) {
      all.push_back(&place);
      for (const ShownModel& model : modelsAt(drawing, spaceOrViewport, place.point))
        seen.try_emplace(model.viewport, Behind{model, {}}).first->second.places.push_back(&place);
    }
    // In the space itself all places count; behind a viewport only those do at which it is looked
    // through.
    tree_.emplace(all);
    walkSpace(spaceOrViewport);
    if (seen.empty()) return;
    for (const KxDbObjectId& viewport :
         openViewports(*liveObject<KxDbBlockTableRecord>(drawing.paperSpaceId())))
      if (const auto found = seen.find(viewport); found != seen.end()) {
        // Replaces the tree of the walk before, or model entities would be offered to places
        // outside of this viewport.
        tree_.emplace(found->second.places);
        walkBehind(drawing, found->second.model);
      }
  }

 private:
  struct Behind {
    ShownModel model;
    std::vector<Place*> places;
  };

  // An empty box has no corners to ask the tree with.
  bool matters(const Box& box) const override { return !box.isEmpty() && tree_->touches(box); }

  void offer(KxDb::OsnapMode mode, const KxGePoint3d& at, const SnapWay& way) override {
    // The tree gives candidates within the wider reach, and the exact test then picks those at the
    // very point.
    tree_->forEachIn(Box({at}), [&](Place& place) {
      if (isNear(place.point, at)) place.snaps.push_back({mode, way});
    });
  }

  void passCurve(const std::vector<KxDbCurvePiece>& pieces, const SnapWay& way) override {
    // A curve counts once at a place even where two of its pieces meet, as at a corner; otherwise
    // it would seem to cross itself.
    std::set<Place*> passed;
    for (const KxDbCurvePiece& piece : pieces)
      tree_->forEachIn(boxAround(piece), [&](Place& place) {
        if (!isOn(piece, place.point)) return;
        if (passed.insert(&place).second) place.passing.push_back({{}, way});
        // The last entry is the one of this curve, because nothing else adds to the place during
        // this call.
        place.passing.back().pieces.push_back(piece);
      });
  }

  std::optional<PlaceTree> tree_;  // of the places that matter now
};

using Entities = std::set<KxDbObjectId>;

// What has more than one of the points.
Entities commonTo(std::span<const Place> places) {
  // An entity goes to the second set when it turns up at another place: with A and B at one point
  // and A and C at the next, only A is common.
  Entities once, often;
  for (const Place& place : places) {
    // A set for each place, so that several snaps of one entity at the same point count once.
    Entities here;
    for (const Place::Snap& snap : place.snaps) here.insert(snap.way.ids.last());
    for (const KxDbObjectId& id : here)
      if (!once.insert(id).second) often.insert(id);
  }
  return often;
}

// Two that lie on each other, as the outlines of neighbours do, don't cross anywhere.
bool cross(const Place::Passing& one, const Place::Passing& other, const KxGePoint3d& point) {
  for (const KxDbCurvePiece& a : one.pieces)
    for (const KxDbCurvePiece& b : other.pieces)
      for (const KxGePoint3d& meeting : meetings(a, {}, b, {}))
        if (meeting.distanceTo(point) <= reach(point)) return true;
  return false;
}

std::optional<KxDbOsnapPointRef> crossingAt(const Place& place) {
  std::vector<const Place::Passing*> passing;
  for (const Place::Passing& each : place.passing)
    if (!leadsThroughStandIn(each.way.ids)) passing.push_back(&each);
  // Takes the first pair that crosses, in the order (0, 1), (0, 2), (1, 2). The curve found
  // earlier becomes the main one and the later one its crossing.
  for (std::size_t i = 1; i < passing.size(); ++i)
    for (std::size_t j = 0; j < i; ++j)
      if (cross(*passing[j], *passing[i], place.point)) {
        KxDbOsnapPointRef reference = referenceTo(passing[j]->way, KxDb::kOsModeIntersec, place.point);
        setCrossing(passing[i]->way, reference);
        return reference;
      }
  return std::nullopt;
}

bool isBehindViewport(const Place::Snap& snap) {
  // The length tells an entity behind the viewport from the viewport itself, whose own way has
  // just one id.
  return snap.way.ids.length() > 1 && liveObject<KxDbViewport>(snap.way.ids[0]);
}

// Lines are drawn on paper over the corners of a part, whose size is meant all the same.
bool areAllBehindViewports(std::span<const Place> places) {
  // One place without such a snap is enough for paper entities to be allowed for the whole group,
  // so that its points aren't split between two rules.
  return std::all_of(places.begin(), places.end(), [](const Place& place) {
    return std::any_of(place.snaps.begin(), place.snaps.end(), isBehindViewport);
  });
}

// Some entities go before others that have a point of the same kind there.
std::optional<KxDbOsnapPointRef> bestAt(const Place& place, const Entities& first, bool onlyBehindViewports) {
  const Place::Snap* best = nullptr;
  std::size_t least = 0;
  for (const Place::Snap& snap : place.snaps) {
    // The kind counts double, so being common only decides within a kind: the end of a common
    // entity gets 2, that of another 3, and a node of a common one 4.
    const std::size_t rank = 2 * placeInOrder(snap.mode, snap.way) + !first.contains(snap.way.ids.last());
    // Of equal ranks the one found first stays, which makes the order of the walk matter.
    if ((best && rank >= least) || leadsThroughStandIn(snap.way.ids)) continue;
    if (onlyBehindViewports && !isBehindViewport(snap)) continue;
    best = &snap;
    least = rank;
  }
  return best ? referenceTo(best->way, best->mode, place.point) : crossingAt(place);
}

}  // namespace

std::vector<Snaps> snapsAt(const KxDbDatabase& drawing, KxDbObjectId spaceOrViewport,
                           const std::vector<std::vector<KxGePoint3d>>& groups) {
  std::vector<Place> all;
  for (const std::vector<KxGePoint3d>& points : groups)
    for (const KxGePoint3d& point : points) all.push_back({.point = point});
  // The list is complete before the search takes pointers into it, and full of snaps once the
  // constructor is done.
  const SnapSearch search(drawing, spaceOrViewport, all);
  std::vector<Snaps> found;
  for (std::size_t next = 0; const std::vector<KxGePoint3d>& points : groups) {
    // The places lie in one row, so groups of 2 and 3 points take 0 to 1 and 2 to 4. The results
    // keep this order, with an empty entry where nothing was found.
    const std::span<const Place> places(all.data() + next, points.size());
    const Entities often = commonTo(places);
    const bool areBehind = areAllBehindViewports(places);
    Snaps& snaps = found.emplace_back();
    for (const Place& place : places) snaps.push_back(bestAt(place, often, areBehind));
    next += points.size();
  }
  return found;
}
