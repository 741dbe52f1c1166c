/*
 * Lets callers read and write the data of a dimension, either its own or that of one context, and
 * read the style with which a leader or tolerance frame is drawn. Both services hold no data and
 * are registered with the host and the field services by a single call. Two further functions just
 * record that they were called.
 */
#include "host/kxdb/dimensions/services.h"

#include "host/host.h"
#include "host/kxbase/rx.h"
#include "kxcore/field_services.h"
#include "kxdb/dimension_services.h"
#include "kxdb/dimension_style.h"
#include "kxdb/leader.h"
#include "kxdb/round_dimensions.h"
#include "kxdb/style_services.h"
#include "kxdb/tolerance_frame.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"

KXRX_DEFINE_ABSTRACT(KxDbDimensionServices, KxRxObject)
KXRX_DEFINE_ABSTRACT(KxDbDimensionStyleServices, KxRxObject)

namespace {

// The class decides which points are filled in. For a class that matches no branch the data stays
// as it came.
void readPoints(const KxDbDimension& dimension, KxDbDimensionData& data) {
  if (dimension.isKindOf(KxDbDiametricDimension::desc())) {
    const auto& diametric = static_cast<const KxDbDiametricDimension&>(dimension);
    data.chordPoint = diametric.chordPoint();
    data.farChordPoint = diametric.farChordPoint();
  } else if (dimension.isKindOf(KxDbRadialDimensionLarge::desc())) {
    const auto& radial = static_cast<const KxDbRadialDimensionLarge&>(dimension);
    data.chordPoint = radial.chordPoint();
    data.overrideCenter = radial.overrideCenter();
    data.jogPoint = radial.jogPoint();
  }
}

void writePoints(const KxDbDimensionData& data, KxDbDimension& dimension) {
  if (auto* diametric = KxDbDiametricDimension::cast(&dimension)) {
    diametric->setChordPoint(data.chordPoint);
    diametric->setFarChordPoint(data.farChordPoint);
  } else if (auto* radial = KxDbRadialDimensionLarge::cast(&dimension)) {
    radial->setChordPoint(data.chordPoint);
    radial->setOverrideCenter(data.overrideCenter);
    radial->setJogPoint(data.jogPoint);
  }
}

class DimensionServices : public KxDbDimensionServices {
 public:
  // A context is named by its place in the context data: three entries give 0, 1 and 2. These
  // numbers are what the other two methods take, and they hold only while that array keeps its
  // order.
  KxArray<int> contexts(const KxDbDimension& dimension) const override {
    KxArray<int> all;
    for (int i = 0; i < dimension.contextData().length(); ++i) all.append(i);
    return all;
  }

  KxDbDimensionData data(const KxDbDimension& dimension, int context) const override {
    // The number is used as an index without a check, so it must come from the list of contexts or
    // be the value for none, which stands for the dimension itself.
    if (context != kNoContext) return dimension.contextData()[context];
    KxDbDimensionData own{.textPosition = dimension.textPosition(),
                          .isUsingDefaultTextPosition = dimension.isUsingDefaultTextPosition()};
    readPoints(dimension, own);
    return own;
  }

  void setData(KxDbDimension& dimension, int context, const KxDbDimensionData& data) const override {
    if (context != kNoContext) {
      // The array is changed as a copy and handed back whole, so the dimension gets the change
      // through its setter.
      KxArray<KxDbDimensionData> all = dimension.contextData();
      all[context] = data;
      dimension.setContextData(all);
      return;
    }
    writePoints(data, dimension);
    // A default position isn't written, since setting it would pass on a place that nobody chose.
    if (!data.isUsingDefaultTextPosition) dimension.setTextPosition(data.textPosition);
  }
};

class StyleServices : public KxDbDimensionStyleServices {
 public:
  // Fails before the data is touched, either for another kind of entity or with the status of a
  // style that can't be opened.
  Kstx::ErrorStatus getStyleData(const KxDbEntity& entity, KxDbDimStyleTableRecord& data) const override {
    const auto* leader =
        entity.isKindOf(KxDbLeader::desc()) ? static_cast<const KxDbLeader*>(&entity) : nullptr;
    if (!leader && !entity.isKindOf(KxDbFcf::desc())) return Kstx::eNotThatKindOfClass;
    // The cast relies on the check above: what isn't a leader is a tolerance frame here.
    const KxDbObjectPointer<KxDbDimStyleTableRecord> style(
        leader ? leader->dimensionStyle() : static_cast<const KxDbFcf&>(entity).dimensionStyle());
    if (!style) return style.status();
    data.copyFrom(style.get());
    // The scale of the leader goes over that of its style: with 1 in the style and 2 at the
    // leader, the data says 2. This must follow the copy, which would overwrite it.
    return leader ? data.setDimscale(leader->dimscale()) : Kstx::eOk;
  }
};

void note(const wchar_t* call) { Machine::current().calls.add(call); }

}  // namespace

void addDimensionServices() {
  // Static, because their addresses are registered and must stay valid after this call returns.
  static DimensionServices services;
  static StyleServices styles;
  Host::current().rx.services[KxDbDimensionServices::kNumber] = &services;
  KxEdFieldServices::desc()->addX(KxDbDimensionStyleServices::desc(), &styles);
}

void KxDbRecomputeDimCtx(KxDbDimension*) { note(L"recompute dimension contexts"); }
void kxdbUpdateOtherLayoutEnt(KxDbDimension*) { note(L"update dimension in other layouts"); }
