/*
 * Gives the host its plotters and plot style tables from plain lists, and notes requests for
 * plotting dialogs in the call log. The two kxed functions hand out parts of the current host,
 * which keeps owning them.
 */
#include "host/plotting/plotting.h"

#include "host/host.h"
#include "host/kxcore/system.h"
#include "kxcore/path_parts.h"
#include "kxcore/paths.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"

CVrPlotterList::~CVrPlotterList() = default;
CVrPlotStyleTable::~CVrPlotStyleTable() = default;
CVrPlotStyleTables::~CVrPlotStyleTables() = default;

CVrPlotterList* kxedPlotterList() { return &Host::current().part<PlotterList>(); }
CVrPlotStyleTables* kxedPlotStyleTables() { return &Host::current().part<PlotStyleTables>(); }

// Appends to what the caller's array already holds. With HideSystemPrinters set, only "None" and
// names ending in .pc3 are left, so of the default list "Office printer" drops out.
void PlotterList::names(KxArray<KxString>& names) const {
  int hides = 0;
  Host::current().system.profileValues.readInt(L"General", L"HideSystemPrinters", hides);
  for (const std::wstring& name : all)
    if (!hides || text::equalNoCase(name, L"None") ||
        kxutPathFindExtension(name.c_str()).compareNoCase(L".pc3") == 0)
      names.append(name);
}

namespace {

class PlotStyles : public CVrPlotStyleTable {
 public:
  // Has its own copy of the names, so an opened table doesn't depend on the list it came from.
  explicit PlotStyles(std::vector<std::wstring> names) : names_(std::move(names)) {}
  int styleCount() const override { return static_cast<int>(names_.size()); }
  KxString styleName(int index) const override { return names_[static_cast<std::size_t>(index)]; }

 private:
  std::vector<std::wstring> names_;
};

}  // namespace

std::unique_ptr<CVrPlotStyleTable> PlotStyleTables::open(const wchar_t* name) {
  // Compares file names without their folders and regardless of case: "OFFICE.STB" finds the third
  // default table. A null name is treated as an empty one, and no match gives null.
  for (const Table& table : all)
    if (fileNameOf(table.path).compareNoCase(name ? name : L"") == 0)
      return std::make_unique<PlotStyles>(table.styles);
  return nullptr;
}

void PlotService::showPlotStamp() { Machine::current().calls.add(L"showPlotStamp"); }
void PlotService::showAutoPublish() { Machine::current().calls.add(L"showAutoPublish"); }
void PlotService::showPlotterManager() { Machine::current().calls.add(L"showPlotterManager"); }
void PlotService::showPlotStyleManager() { Machine::current().calls.add(L"showPlotStyleManager"); }
