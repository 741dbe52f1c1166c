#include <optional>

#include "access/object_access.h"
#include "kxdb/database.h"
#include "kxdb/dimension_style.h"
#include "kxdb/viewport.h"
#include "maintenance/associativity/dimension_update.h"
#include "maintenance/associativity/snap_location.h"

namespace {

constexpr double kNoFactor = 1e-10;

// What the dimension remembers: a factor of the user's own, the one last worked out from a viewport, and both
// together.
constexpr const wchar_t* kOverridden = L"ACAD_DIMASSOC_OVERRIDDEN_DIMLFAC";
constexpr const wchar_t* kCalculated = L"ACAD_DIMASSOC_CALC_DIMLFAC";
constexpr const wchar_t* kApplied = L"ACAD_DIMASSOC_DIMLFAC";

struct ViewportScale {
  bool isDecided = false;  // a reference says whether there is a viewport
  double scale = 0;        // of that viewport
};

// The first attached reference that lies in the dimension's own space, or behind a viewport, decides.
ViewportScale scaleBehind(const KxDbDimAssoc& association) {
  for (int i = 0; i < KxDbDimAssoc::kMaxPointRefs; ++i) {
    const auto reference = osnapPointRef(association, i);
    if (!reference || !pointRefStillAttached(association, *reference)) continue;
    const KxArray<KxDbObjectId>& path = reference->getIdPath().objectIds();
    if (path.length() < 2) return {.isDecided = true};
    if (const auto viewport = openObjectSafe<KxDbViewport>(path[0], KxDb::kForRead))
      return {.isDecided = true, .scale = viewport->customScale()};
  }
  return {};
}

std::optional<double> rememberedFactor(const KxDbDimension& dimension, const wchar_t* name) {
  const KxArray<KxDbXDataItem>* data = dimension.xData(name);
  if (!data || data->isEmpty() || (*data)[0].code != KxDbXDataItem::kReal) return std::nullopt;
  return (*data)[0].real;
}

// Only where there was one, and another one.
void remember(KxDbDimension& dimension, const wchar_t* name, double factor) {
  const std::optional<double> before = rememberedFactor(dimension, name);
  if (!before || *before == factor) return;
  KxArray<KxDbXDataItem> data = *dimension.xData(name);
  data[0].real = factor;
  dimension.setXData(name, data);
}

double styleFactor(const KxDbDimension& dimension) {
  const auto style = openObjectSafe<KxDbDimStyleTableRecord>(dimension.dimensionStyle(), KxDb::kForRead);
  return style ? style->dimlfac() : 1;
}

// The factor that the user wants beside that of the viewport.
double baseFactor(const KxDbDimension& dimension) {
  const auto overridden = rememberedFactor(dimension, kOverridden),
             calculated = rememberedFactor(dimension, kCalculated),
             applied = rememberedFactor(dimension, kApplied);
  double base = overridden.value_or(0);
  if (overridden && calculated && applied && std::abs(*calculated) > kNoFactor) base = *applied / *calculated;
  return std::abs(base) > kNoFactor ? base : styleFactor(dimension);
}

}  // namespace

int updateAssocDimlfac(const KxDbDimAssoc& association) {
  const auto dimension = openObjectSafe<KxDbDimension>(association.dimObjId(), KxDb::kForWrite);
  if (!dimension) return 0;
  const ViewportScale viewport = scaleBehind(association);
  if (!viewport.isDecided || std::abs(viewport.scale) <= kNoFactor) return viewport.isDecided;
  const double calculated = -1 / viewport.scale, factor = baseFactor(*dimension) * calculated;
  if (dimension->dimlfac() != factor) dimension->setDimlfac(factor);
  remember(*dimension, kCalculated, calculated);
  remember(*dimension, kApplied, factor);
  return 1;
}

// One below 0 counts on paper only, and not beside a viewport. Where it holds the scale of one, the user's
// own is remembered; one that was brought along from elsewhere holds a scale that goes on counting.
double factorForOthers(const KxDbDimension& dimension) {
  const auto overridden = rememberedFactor(dimension, kOverridden);
  const double factor = dimension.dimlfac();
  if (overridden && (factor < 0 || factor == *overridden)) return *overridden;
  const bool isOnPaper = dimension.database() && dimension.ownerId() == dimension.database()->paperSpaceId();
  return isOnPaper && factor != styleFactor(dimension) ? -std::abs(factor) : factor;
}
