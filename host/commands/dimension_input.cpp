/*
 * Asks for the points of dimensions and ties these points to geometry. A typed point is first
 * replaced by a snap point whose shown digits it has, if there is one; a picked one is snapped
 * only when a level is given. Once a dimension is drawn, its points are looked up in the drawing
 * and attached, provided DIMASSOC is 2, and the user is told the numbers of those that follow
 * nothing. The origin of an ordinate has a path of its own, through the viewport that its
 * association names.
 */
#include "host/commands/dimension_input.h"

#include <algorithm>

#include "host/host.h"
#include "host/kxcore/input_state.h"
#include "host/kxcore/prompts.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/curves/nearness.h"
#include "host/kxdb/dimensions/following.h"
#include "host/kxdb/dimensions/nearest_snap.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/named_objects.h"
#include "host/kxdb/new_layers.h"
#include "host/view/point_snap.h"
#include "kxbase/lines.h"
#include "kxcore/print.h"
#include "kxdb/layer.h"
#include "kxdb/linear_dimensions.h"
#include "kxdb/viewport.h"
#include "kxgs/vectorize_view.h"

namespace {

// What LIST shows of a length may be this much off; none counts where it shows too little to tell points
// apart.
double roundingOfList() {
  constexpr int kDecimal = 2, kDecimalInches = 3, kLeastDecimals = 4;
  const Variables& variables = Host::current().variables;
  const int units = variables.integer(L"LUNITS"), decimals = variables.integer(L"LUPREC");
  // With 4 decimals the result is 0.0001 / 2 = 0.00005, half of the last digit shown. With 3
  // decimals, or other units, it is 0, and then only the nearness of the point itself counts.
  if ((units != kDecimal && units != kDecimalInches) || decimals < kLeastDecimals) return 0;
  return std::pow(10, -decimals) / 2;
}

bool isOnPaper(const KxDbDatabase& drawing) { return drawing.currentSpaceId() == drawing.paperSpaceId(); }

// The point with the digits of a typed one. On paper it doesn't matter how deep in a viewport it lies.
std::optional<KxGePoint3d> snapWithDigits(const KxGePoint3d& typed, KxDbObjectId spaceOrViewport,
                                          const KxGePoint3d* level = nullptr) {
  const KxDbDatabase& drawing = *kxdbHostApplicationServices()->workingDatabase();
  KxGeMatrix3d ucsToWorld, toSeen;
  if (!kxdbUcsMatrix(ucsToWorld, &drawing)) return std::nullopt;
  // Without its z entry the matrix flattens what it maps, so that points at different depths
  // coincide.
  if (isOnPaper(drawing)) toSeen.entry[2][2] = 0;
  // Applied from right to left: a world point is flattened first if need be, then taken into the
  // user's coordinates. The digits were typed along those axes, so the box has to lie along them
  // too.
  const KxGeMatrix3d toBox = ucsToWorld.inverse() * toSeen;
  const SnapBox box{.toBox = toBox,
                    .middle = toBox * typed,
                    .reach = roundingOfList() + nearness(typed),
                    .sight = level ? KxGeVector3d::kZAxis : KxGeVector3d(),
                    .level = level ? *level : KxGePoint3d()};
  return nearestSnap(drawing, spaceOrViewport, typed, box);
}

KxGePoint3d meantBy(const KxGePoint3d& typed, const KxGePoint3d* level) {
  const KxDbDatabase& drawing = *kxdbHostApplicationServices()->workingDatabase();
  const KxDbObjectId space = drawing.currentSpaceId();
  const std::wstring& text = Host::current().prompts.lastInput;
  // Two commas mean three coordinates: "1,2,3" has a height of its own, "1,2" has none and may
  // take that of the level.
  const bool hasHeight = std::count(text.begin(), text.end(), L',') == 2;
  if (level && !hasHeight && !isOnPaper(drawing))
    if (const auto asDeep = snapWithDigits(levelWith(*level, typed), space)) return *asDeep;
  // Reached on paper, with a typed height, without a level, or when nothing lies at the level's
  // depth. If this search finds nothing either, the point stays as typed.
  return snapWithDigits(typed, space, level).value_or(typed);
}

bool isToFollow(KxDbObjectId dimension) {
  constexpr short kFollowing = 2;
  return !dimension.isNull() && dimensionAssociativity(*dimension.database()) == kFollowing;
}

// Answers for each dimension which of its points follow nothing, from 1.
std::vector<std::vector<int>> attach(const std::vector<Measured>& all, int first) {
  std::vector<std::vector<int>> free(all.size());
  // The first dimension decides for all of them. The lists answered here are empty, so callers
  // report no points when following is switched off.
  if (all.empty() || !isToFollow(all[0].dimension)) return free;
  const KxDbDatabase& drawing = *all[0].dimension.database();
  std::vector<std::vector<KxGePoint3d>> points;
  for (const Measured& each : all) points.push_back(each.points);
  std::vector<PointToAttach> found;
  std::vector<std::vector<int>*> freeIfNot;
  for (std::size_t i = 0; const Snaps& snaps : snapsAt(drawing, drawing.currentSpaceId(), points)) {
    for (int point = first; const auto& reference : snaps) {
      // Points past the last one an association can hold are neither attached nor reported.
      if (point == KxDbDimAssoc::kMaxPointRefs) break;
      // A point without a snap goes in with an empty reference, which keeps the answers of
      // attachPoints in step with both lists.
      found.push_back({all[i].dimension, point++, reference.value_or(KxDbOsnapPointRef())});
      // These pointers stay valid because the outer vector got its full size at the start and
      // isn't resized.
      freeIfNot.push_back(&free[i]);
    }
    ++i;
  }
  for (std::size_t i = 0; const bool follows : attachPoints(found)) {
    // Points count from 0 in the association and from 1 for the user, so point 0 is reported as 1.
    if (!follows) freeIfNot[i]->push_back(found[i].point + 1);
    ++i;
  }
  return free;
}

KxDbObjectId dimensionLayer(const KxDbDatabase& drawing) {
  const KxString name = std::get<std::wstring>(*Host::current().variables.get(L"DIMLAYER", &drawing));
  // A single dot stands for the current layer; another name is looked up, and its layer is added
  // if the drawing has none.
  if (name == L".") return drawing.clayer();
  const KxDbObjectId present = recordNamed(drawing, KxDbLayerTable::desc(), name);
  return present.isNull() ? addOwnLayer(drawing, name) : present;
}

}  // namespace

void putOnDimensionLayer(KxDbEntity& dimension) {
  const KxDbObjectId id = dimensionLayer(*dimension.database());
  dimension.setLayer(id);
  const auto* layer = liveObject<KxDbLayerTableRecord>(id);
  if (layer && (layer->isFrozen() || layer->isOff()))
    kxutPrintf(L"The dimension can't be seen: its layer \"%s\" is %s.\n", layer->getName(),
               layer->isFrozen() ? L"frozen" : L"off");
}

bool askPoint(const wchar_t* prompt, KxGePoint3d& point, PointOrder order) {
  const KxGePoint3d before = lastPoint();
  // Only a later point gets the last one as its base; a first point starts without any.
  if (!askUserPoint(prompt, point, order == PointOrder::Next ? &before : nullptr)) return false;
  point = kxdbUcs2Wcs(point);
  return true;
}

bool askMeasuredPoint(const wchar_t* prompt, KxGePoint3d& point, PointOrder order, const KxGePoint3d* level) {
  if (!askPoint(prompt, point, order)) return false;
  // The last input tells a picked point from a typed one, so no other prompt may come between the
  // question and this test.
  const bool isPicked = Host::current().prompts.lastInput == kPickedPoint;
  if (isPicked && level) point = snapped(point, level);
  if (!isPicked) point = meantBy(point, level);
  return true;
}

KxGePoint3d levelWith(const KxGePoint3d& measured, const KxGePoint3d& place, const KxGeVector3d& normal) {
  // Moves the place along the normal onto the plane through the measured point. With the normal
  // along z, a place (1,2,0) and a measured point (4,4,5) give (1,2,5).
  return place.project({measured, normal}, normal);
}

bool follow(KxDbObjectId dimension, int point, const KxDbOsnapPointRef& reference) {
  return isToFollow(dimension) && attachPoint(dimension, point, reference);
}

void attachAt(KxDbObjectId dimension, const std::vector<KxGePoint3d>& points) {
  attach({{dimension, points}}, 0);
}

void attachMeasured(const std::vector<Measured>& dimensions, int first) {
  // There is one list for each dimension, even when nothing is attached, so the index below stays
  // in step with the dimensions.
  for (std::size_t i = 0; const std::vector<int>& free : attach(dimensions, first)) {
    std::wstring points;
    for (const int point : free) points += text::format(L" %d", point);
    if (!free.empty()) kxutPrintf(L"The dimension follows nothing with points%s.\n", points);
    const Measured& measured = dimensions[i++];
    // Said only when not one of the points handed in found something to follow, and only in paper
    // space.
    if (!free.empty() && free.size() == measured.points.size() && isOnPaper(*measured.dimension.database()))
      kxutPrintf(L"So it measures the paper, and not the model.\n");
  }
}

// Where the user's coordinate system has its origin, or the model, if he hasn't set one.
static std::optional<KxGePoint3d> originBehind(const KxDbViewport& viewport) {
  const KxDbObjectId shown = viewport.objectId();
  // The user's own origin comes first: his zero point is taken to the world and looked for among
  // what the viewport shows.
  if (const auto own = snapWithDigits(kxdbUcs2Wcs(KxGePoint3d()), shown)) return own;
  KxGeMatrix3d ucsToWorld, toPaper, toSeen;
  const bool isWorld =
      kxdbUcsMatrix(ucsToWorld, viewport.database()) && ucsToWorld == KxGeMatrix3d::kIdentity;
  // The model's origin takes its place only while the user's system is the world itself. With one
  // that he has set, a miss ends the search, as another origin would change the values he expects.
  if (!isWorld || !KxGsBaseVectorizeView(viewport).getModelToPaper(toPaper)) return std::nullopt;
  // The origin is compared as it is seen on the sheet, without depth; its real depth goes in as
  // the level, to choose among points behind each other.
  toSeen.entry[2][2] = 0;
  const KxGePoint3d origin = toPaper * KxGePoint3d();
  const SnapBox box{.toBox = toSeen,
                    .middle = toSeen * origin,
                    .reach = nearness(origin),
                    .sight = KxGeVector3d::kZAxis,
                    .level = origin};
  return nearestSnap(*viewport.database(), shown, origin, box);
}

void attachOrigin(KxDbObjectId id) {
  const auto* dimension = liveObject<KxDbEntity>(id);
  const KxDbDimAssoc* association = dimension ? associationOf(*dimension) : nullptr;
  const KxDbViewport* viewport = association ? viewportOf(*association) : nullptr;
  // An ordinate without an association, or one that names no viewport, keeps its origin, and the
  // user hears nothing.
  if (!viewport) return;
  const std::optional<KxGePoint3d> origin = originBehind(*viewport);
  // One dimension with one point was asked for, hence the first entry of the first list.
  const auto reference =
      origin ? snapsAt(*id.database(), viewport->objectId(), {{*origin}})[0][0] : std::nullopt;
  if (!reference || !attachPoint(id, 0, *reference)) {
    kxutPrintf(
        L"The dimension follows nothing with points 1.\nSo it counts from the paper. UCS on a corner of the "
        L"model lets it count from there.\n");
    return;
  }
  // The origin moves only after point 0 has been attached, so a failure leaves the ordinate as it
  // was drawn.
  if (const KxDbObjectPointer<KxDbOrdinateDimension> ordinate(id, KxDb::kForWrite); ordinate)
    ordinate->setOrigin(*origin);
}
