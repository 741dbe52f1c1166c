#pragma once

#include "kxbase/array.h"
#include "kxbase/geometry.h"
#include "kxdb/object.h"

namespace KxDb {
enum PlotPaperUnits : int { kInches, kMillimeters, kPixels };
enum PlotRotation : int { k0degrees, k90degrees, k180degrees, k270degrees };
}  // namespace KxDb

// Lengths are in millimetres. The date of the last plot is a packed one; 0 when there was none.
#define KXDB_PLOT_SETTINGS_MEMBERS(F, OWN)                                       \
  F(KxDb::PlotPaperUnits, plotPaperUnits, setPlotPaperUnits, KxDb::kMillimeters) \
  F(KxDb::PlotRotation, plotRotation, setPlotRotation, KxDb::k0degrees)          \
  F(KxGePoint2d, plotPaperSize, setPlotPaperSize, (KxGePoint2d{420, 297}))       \
  F(KxGePoint2d, plotLowerMargins, setPlotLowerMargins, (KxGePoint2d{10, 10}))   \
  F(KxGePoint2d, plotUpperMargins, setPlotUpperMargins, (KxGePoint2d{10, 10}))   \
  F(KxGePoint2d, plotOrigin, setPlotOrigin, {})                                  \
  F(KxGePoint2d, customPrintScale, setCustomPrintScale, (KxGePoint2d{1, 1}))     \
  F(KxString, plotDevice, setPlotDevice, L"None")                                \
  F(KxString, plotStyleTable, setPlotStyleTable, {})                             \
  F(KxString, pageSetupName, setPageSetupName, {})                               \
  F(std::int64_t, plotDate, setPlotDate, 0)                                      \
  F(bool, modelType, setModelType, false)

// How something is printed.
class KxDbPlotSettings : public KxDbObject {
  KXRX_DECLARE(KxDbPlotSettings)
  KXDB_MEMBERS(KXDB_PLOT_SETTINGS_MEMBERS)

 public:
  void getPlotPaperSize(double& width, double& height) const;
  void getPlotPaperMargins(double& left, double& lower, double& right, double& upper) const;
  void getPlotOrigin(double& x, double& y) const;
  // So many units of the paper for so many of the drawing.
  void getCustomPrintScale(double& numerator, double& denominator) const;
};

#define KXDB_LAYOUT_MEMBERS(F, OWN)                                   \
  F(KxString, layoutName, setLayoutName, L"Layout1")                  \
  F(KxDbSoftPointerId, blockTableRecordId, setBlockTableRecordId, {}) \
  F(KxDbHardOwnerId, overallViewport, setOverallViewport, {})         \
  F(KxDbSoftPointerId, activeViewport, setActiveViewport, {})

// A sheet of paper, or model space, whose objects are those of its block. The overall viewport shows the
// paper itself. The user works in the active one.
class KxDbLayout : public KxDbPlotSettings {
  KXRX_DECLARE(KxDbLayout)
  KXDB_MEMBERS(KXDB_LAYOUT_MEMBERS)

 public:
  // The overall viewport comes first.
  KxArray<KxDbObjectId> getViewportArray() const;
};
