/*
 * Lists the plot devices and keeps the default one in the profile. A plotter file is stored with
 * its folder but handled by its bare name, so setDefaultDevice adds what defaultDevice takes off.
 * The device of the last plot is read from a separate place for model space and for layouts.
 */
#include "options/pages/plotted_device.h"

#include "access/host_access.h"
#include "kxbase/status.h"
#include "kxcore/documents.h"
#include "kxcore/environment.h"
#include "kxcore/general_services.h"
#include "kxcore/paths.h"
#include "kxcore/plotting.h"
#include "kxcore/profile_values.h"
#include "kxdb/layout.h"
#include "kxdb/layout_manager.h"
#include "kxdb/open.h"

namespace {

constexpr const wchar_t *kGeneral = L"General", *kDefault = L"DefaultConfig", *kHides = L"HideSystemPrinters";

bool isPlotterFile(const KxString& name) { return kxutPathFindExtension(name).compareNoCase(L".pc3") == 0; }

// The list of plotters goes by the profile.
class HidingPrinters {
 public:
  explicit HidingPrinters(bool hides) {
    profile_.readInt(kGeneral, kHides, before_);
    // Any value but 0 counts as hiding: with 2 stored and true wanted, nothing is written or
    // restored.
    isOther_ = (before_ != 0) != hides;
    if (isOther_) profile_.writeInt(kGeneral, kHides, hides);
  }
  ~HidingPrinters() {
    if (isOther_) profile_.writeInt(kGeneral, kHides, before_);
  }
  HidingPrinters(const HidingPrinters&) = delete;
  HidingPrinters& operator=(const HidingPrinters&) = delete;

 private:
  CVrProfileValues& profile_ = *hostProfileValues();
  int before_ = 0;
  bool isOther_ = false;
};

// False without a drawing too, so lastPlottedDevice then reads the layout entry.
bool worksInModelSpace() {
  KxApDocument* document = vrDocumentServices()->currentDocument();
  if (!document) return false;
  const KxDbObjectId id = hostGeneralServices()->layoutManager()->activeLayout(document->documentDatabase());
  const KxDbObjectPointer<KxDbLayout> layout(id);
  return layout && layout->modelType();
}

}  // namespace

KxArray<KxString> plotDevices(bool hidesPrinters) {
  // Must live until the names are read; its destructor puts the user's setting back.
  const HidingPrinters hiding(hidesPrinters);
  CVrPlotterList* plotters = kxedPlotterList();
  KxArray<KxString> all, offered;
  plotters->refresh();
  plotters->names(all);
  for (const KxString& name : all)
    if (name.compareNoCase(L"none") != 0 && (!hidesPrinters || isPlotterFile(name))) offered.append(name);
  return offered;
}

// The name of a printer in a network has backslashes of its own.
KxString defaultDevice() {
  KxString stored;
  hostProfileValues()->readString(kGeneral, kDefault, stored);
  const std::size_t end = stored.view().rfind(L'\\');
  // C:\Plotters\a.pc3 becomes a.pc3, while a printer's name is returned whole.
  const bool hasFolder = isPlotterFile(stored) && end != std::wstring_view::npos && end > 0;
  return hasFolder ? KxString(stored.view().substr(end + 1)) : stored;
}

void setDefaultDevice(const KxString& name) {
  constexpr std::size_t kMostCharacters = 511;
  KxString folder;
  // Printers get no folder. For a.pc3, a folder C:\Plotters gives C:\Plotters\a.pc3.
  if (isPlotterFile(name) && kxedGetEnv(L"PrinterConfigDir", folder) == RTNORM) {
    folder = KxString(folder.view().substr(0, kMostCharacters));
    if (!folder.isEmpty() && !folder.view().ends_with(L'\\')) folder += L"\\";
  }
  hostProfileValues()->writeString(kGeneral, kDefault, folder + name.view());
}

KxString lastPlottedDevice() {
  KxString name;
  hostProfileValues()->readString(
      worksInModelSpace() ? L"Previous plot settings\\Model" : L"Previous plot settings\\layout",
      L"plotCfgName", name);
  return name;
}
