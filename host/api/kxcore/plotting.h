#pragma once

#include <memory>

#include "kxbase/array.h"
#include "kxbase/string.h"
#include "kxcore/system.h"

// Files with the settings of a plotter, and the printers of the system unless "HideSystemPrinters" is set.
class CVrPlotterList {
 public:
  virtual ~CVrPlotterList();
  virtual void refresh() = 0;
  virtual void names(KxArray<KxString>& names) const = 0;
};
CVrPlotterList* kxedPlotterList();

class CVrPlotStyleTable {
 public:
  virtual ~CVrPlotStyleTable();
  virtual int styleCount() const = 0;
  virtual KxString styleName(int index) const = 0;
};

// The files that say with which pens objects are plotted.
class CVrPlotStyleTables {
 public:
  virtual ~CVrPlotStyleTables();
  virtual void refresh() = 0;
  virtual int count() const = 0;
  virtual KxString path(int index) const = 0;
  // By the name of its file; null when it can't be read.
  virtual std::unique_ptr<CVrPlotStyleTable> open(const wchar_t* name) = 0;
};
CVrPlotStyleTables* kxedPlotStyleTables();

// The tools around plotting, among the host's named objects.
class CVrPlotSvr : public CVrUnknown {
 public:
  static constexpr const wchar_t* kName = L"CVrPlotSvr";

  virtual void showPlotStamp() = 0;
  virtual void showAutoPublish() = 0;
  virtual void showPlotterManager() = 0;
  virtual void showPlotStyleManager() = 0;
};
