#include "host/kxdb/dimensions/services.h"

#include "host/host.h"
#include "kxdb/dimension_services.h"
#include "kxdb/round_dimensions.h"

KXRX_DEFINE_ABSTRACT(KxDbDimensionServices, KxRxObject)

namespace {

// Calls back with the dimension as the class that has the points.
template <typename Dimension, typename Use>
void withPoints(Dimension& dimension, Use use) {
  const auto as = [&](auto* kind) {
    using Kind = std::remove_pointer_t<decltype(kind)>;
    using Same = std::conditional_t<std::is_const_v<Dimension>, const Kind, Kind>;
    if (dimension.isKindOf(Kind::desc())) use(static_cast<Same&>(dimension));
  };
  as(static_cast<KxDbDiametricDimension*>(nullptr));
  as(static_cast<KxDbRadialDimensionLarge*>(nullptr));
}

struct ReadPoints {
  KxDbDimensionData& data;

  void operator()(const KxDbDiametricDimension& dimension) const {
    data.chordPoint = dimension.chordPoint();
    data.farChordPoint = dimension.farChordPoint();
  }
  void operator()(const KxDbRadialDimensionLarge& dimension) const {
    data.chordPoint = dimension.chordPoint();
    data.overrideCenter = dimension.overrideCenter();
    data.jogPoint = dimension.jogPoint();
  }
};

struct WritePoints {
  const KxDbDimensionData& data;

  void operator()(KxDbDiametricDimension& dimension) const {
    dimension.setChordPoint(data.chordPoint);
    dimension.setFarChordPoint(data.farChordPoint);
  }
  void operator()(KxDbRadialDimensionLarge& dimension) const {
    dimension.setChordPoint(data.chordPoint);
    dimension.setOverrideCenter(data.overrideCenter);
    dimension.setJogPoint(data.jogPoint);
  }
};

class DimensionServices : public KxDbDimensionServices {
 public:
  KxArray<int> contexts(const KxDbDimension& dimension) const override {
    KxArray<int> all;
    for (int i = 0; i < dimension.contextData().length(); ++i) all.append(i);
    return all;
  }

  KxDbDimensionData data(const KxDbDimension& dimension, int context) const override {
    if (context != kNoContext) return dimension.contextData()[context];
    KxDbDimensionData own{.textPosition = dimension.textPosition(),
                          .isUsingDefaultTextPosition = dimension.isUsingDefaultTextPosition()};
    withPoints(dimension, ReadPoints{own});
    return own;
  }

  void setData(KxDbDimension& dimension, int context, const KxDbDimensionData& data) const override {
    if (context != kNoContext) {
      KxArray<KxDbDimensionData> all = dimension.contextData();
      all[context] = data;
      dimension.setContextData(all);
      return;
    }
    withPoints(dimension, WritePoints{data});
    if (!data.isUsingDefaultTextPosition) dimension.setTextPosition(data.textPosition);
  }
};

void note(const wchar_t* call) { Machine::current().calls.add(call); }

}  // namespace

void addDimensionServices() {
  static DimensionServices services;
  Host::current().rx.services[KxDbDimensionServices::kNumber] = &services;
}

void KxDbRecomputeDimCtx(KxDbDimension*) { note(L"recompute dimension contexts"); }
void kxdbUpdateOtherLayoutEnt(KxDbDimension*) { note(L"update dimension in other layouts"); }
