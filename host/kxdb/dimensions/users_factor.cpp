/*
 * Keeps a linear factor in a dimension's extended data, apart from the dimension's own dimlfac,
 * and falls back on the style's where none is kept.
 */
#include "host/kxdb/dimensions/users_factor.h"

#include "host/kxdb/dimensions/style.h"

namespace {

constexpr const wchar_t* kUsersFactor = L"ACAD_DIMASSOC_OVERRIDDEN_DIMLFAC";

}  // namespace

double usersFactor(const KxDbDimension& dimension) {
  constexpr double kNone = 1e-10;
  const KxArray<KxDbXDataItem>* kept = dimension.xData(kUsersFactor);
  // The item counts only as a real number that isn't practically zero; otherwise the style's value
  // is returned.
  const bool isKept = kept && !kept->isEmpty() && (*kept)[0].code == KxDbXDataItem::kReal &&
                      std::abs((*kept)[0].real) > kNone;
  return isKept ? (*kept)[0].real : styleValue(dimension, &KxDbDimStyleTableRecord::dimlfac);
}

// One below 0 counts on paper only, where it stands for the scale of a viewport.
void keepUsersFactor(KxDbDimension& dimension) {
  const double factor = dimension.dimlfac();
  if (factor > 0 && factor != styleValue(dimension, &KxDbDimStyleTableRecord::dimlfac))
    dimension.setXData(kUsersFactor, {{.code = KxDbXDataItem::kReal, .real = factor}});
}

void takeUsersFactor(KxDbDimension& dimension, const KxDbDimension& from) {
  const KxArray<KxDbXDataItem>* kept = from.xData(kUsersFactor);
  // An empty list replaces what the dimension kept before, when the other has nothing.
  dimension.setXData(kUsersFactor, kept ? *kept : KxArray<KxDbXDataItem>());
}
