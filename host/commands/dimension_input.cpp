#include "host/commands/dimension_input.h"

#include "host/host.h"
#include "host/kxcore/input_state.h"
#include "host/kxcore/prompts.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/curves/nearness.h"
#include "host/kxdb/dimensions/nearest_snap.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/named_objects.h"
#include "host/kxdb/new_layers.h"
#include "kxbase/lines.h"
#include "kxcore/print.h"
#include "kxdb/layer.h"

namespace {

// What LIST shows of a length may be this much off; nothing where it shows too little to tell points apart.
std::optional<double> roundingOfList() {
  constexpr int kDecimal = 2, kDecimalInches = 3, kLeastDecimals = 4;
  const Variables& variables = Host::current().variables;
  const int units = variables.integer(L"LUNITS"), decimals = variables.integer(L"LUPREC");
  if ((units != kDecimal && units != kDecimalInches) || decimals < kLeastDecimals) return std::nullopt;
  return std::pow(10, -decimals) / 2;
}

KxGePoint3d meantBy(const KxGePoint3d& typed) {
  const KxDbDatabase& drawing = *kxdbHostApplicationServices()->workingDatabase();
  const std::optional<double> rounding = roundingOfList();
  KxGeMatrix3d ucsToWorld;
  if (!rounding || !kxdbUcsMatrix(ucsToWorld, &drawing)) return typed;
  const KxGeMatrix3d toUcs = ucsToWorld.inverse();
  const SnapBox box{.toBox = toUcs, .middle = toUcs * typed, .reach = *rounding + nearness(typed)};
  return nearestSnap(drawing, drawing.currentSpaceId(), typed, box).value_or(typed);
}

bool isToFollow(KxDbObjectId dimension) {
  constexpr short kFollowing = 2;
  return !dimension.isNull() && dimensionAssociativity(*dimension.database()) == kFollowing;
}

// Answers which points follow nothing, from 1.
std::wstring attach(KxDbObjectId dimension, const std::vector<KxGePoint3d>& points, int first) {
  std::wstring free;
  if (!isToFollow(dimension)) return free;
  const KxDbDatabase& drawing = *dimension.database();
  for (int i = first; const auto& reference : snapsAt(drawing, drawing.currentSpaceId(), points)) {
    if (i == KxDbDimAssoc::kMaxPointRefs) break;
    if (!reference || attachPoint(dimension, i, *reference) != Kstx::eOk) free += text::format(L" %d", i + 1);
    ++i;
  }
  return free;
}

KxDbObjectId dimensionLayer(const KxDbDatabase& drawing) {
  const KxString name = std::get<std::wstring>(*Host::current().variables.get(L"DIMLAYER", &drawing));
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
  if (!askUserPoint(prompt, point, order == PointOrder::Next ? &before : nullptr)) return false;
  point = kxdbUcs2Wcs(point);
  return true;
}

bool askMeasuredPoint(const wchar_t* prompt, KxGePoint3d& point, PointOrder order) {
  if (!askPoint(prompt, point, order)) return false;
  if (Host::current().prompts.lastInput != kPickedPoint) point = meantBy(point);
  return true;
}

KxGePoint3d levelWith(const KxGePoint3d& measured, const KxGePoint3d& place, const KxGeVector3d& normal) {
  return place.project({measured, normal}, normal);
}

bool follow(KxDbObjectId dimension, int point, const KxDbOsnapPointRef& reference) {
  return isToFollow(dimension) && attachPoint(dimension, point, reference) == Kstx::eOk;
}

void attachAt(KxDbObjectId dimension, const std::vector<KxGePoint3d>& points) {
  attach(dimension, points, 0);
}

void attachMeasured(KxDbObjectId dimension, const std::vector<KxGePoint3d>& points, int first) {
  const std::wstring free = attach(dimension, points, first);
  if (!free.empty()) kxutPrintf(L"The dimension follows nothing with points%s.\n", free);
}
