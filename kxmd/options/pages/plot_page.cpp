/*
 * Shows and saves the options for plotting. The table ties controls to variables or profile values
 * that CSettingsPage handles, while the two rows of kind Own, the device and the folder, are read
 * in loadSettings and written in save. onChanged follows the user, refills the device list when
 * printers are hidden or shown, and notes a new choice in deviceName_. isDeviceChosen_ decides
 * whether that name is written, so a list that nobody touched leaves the stored default alone. The
 * buttons open tools of the plotting service, a folder dialog or the plot style dialog.
 */
#include "options/pages/plot_page.h"

#include "access/host_access.h"
#include "access/local_message.h"
#include "access/named_service.h"
#include "afx/data_exchange.h"
#include "dialogs/control_text.h"
#include "kxbase/status.h"
#include "kxcore/file_dialog.h"
#include "kxcore/files.h"
#include "kxcore/paths.h"
#include "kxcore/plotting.h"
#include "kxcore/profile_values.h"
#include "options/pages/plot_page_layout.h"
#include "options/pages/plot_style_dialog.h"
#include "options/pages/plotted_device.h"

namespace {

// The layout code repeats some of these numbers under its own names, so a renumbered control has
// to change in both places. It also hides kLogs, kLogEach, kLogAll, kSpoolAlert and kOleQuality,
// which nevertheless keep their rows in the table and are still filled or enabled here.
constexpr int kHidesPrinters = 43044, kDefaultDevice = 43045, kLastDevice = 43046, kDevice = 43047,
              kPlotterManager = 43048, kOleQuality = 43049, kSpoolAlert = 43051, kPlotStamp = 43057,
              kFolder = 43060, kChooseFolder = 43061, kPlotStyles = 43062, kLogEach = 43063, kLogAll = 43064,
              kLogs = 43065, kAutoPublish = 43076;
// The rows below with this section share it with the folder, which loadSettings and save reach
// directly. Two rows name BACKGROUNDPLOT and differ in their bit, so a value of 3 stands for both
// boxes ticked and 2 for the second alone.
constexpr const wchar_t* kGeneral = L"General";

// clang-format off
constexpr Setting kSettings[] = {
    {.control = kDefaultDevice, .kind = Setting::Radio, .variable = L"UseMRUConfig", .section = kGeneral, .help = {34050, L"Sets the default output device for new drawings. The list shows the plotter configuration files (PC3) in the search path and the configured system printers."}},
    {.control = kLastDevice, .kind = Setting::Other, .help = {34051, L"Sets the plotting settings to match those of the last successful plot."}},
    {.control = kDevice, .kind = Setting::Own, .help = {34050, L"Sets the default output device for new drawings. The list shows the plotter configuration files (PC3) in the search path and the configured system printers."}},
    {.control = kFolder, .kind = Setting::Own},
    {.control = 43058, .kind = Setting::Check, .variable = L"BACKGROUNDPLOT", .bit = 1, .help = {34053, L"Specifies options for background plotting and publishing. You can use background plotting to start a job you are plotting or publishing and immediately return to work on your drawing while your job is plotted or published as you work. (BACKGROUNDPLOT system variable)"}},
    {.control = 43072, .kind = Setting::Check, .variable = L"BACKGROUNDPLOT", .bit = 2, .help = {34053, L"Specifies options for background plotting and publishing. You can use background plotting to start a job you are plotting or publishing and immediately return to work on your drawing while your job is plotted or published as you work. (BACKGROUNDPLOT system variable)"}},
    {.control = kLogs, .kind = Setting::Check, .variable = L"AutomaticPlotLog", .section = kGeneral, .help = {34054, L"Specifies that a log file that contains information about all plot and publish jobs is automatically saved."}},
    {.control = kLogEach, .kind = Setting::Radio, .variable = L"ContinuousPlotLog", .section = kGeneral, .help = {34056, L"Specifies that a separate log file is created for each plot and publish job."}},
    {.control = kLogAll, .kind = Setting::Other, .help = {34055, L"Specifies that a single log file that contains information about all plot and publish jobs is automatically saved."}},
    {.control = 43075, .kind = Setting::Check, .variable = L"AUTODWFPUBLISH", .help = {34057, L"When this options is selected, drawings are published to DWF, DWFx, or PDF files automatically when you save or close a drawing file. You can also change this setting with the AUTOMATICPUB andAUTODWFPUBLISH system variables."}},
    {.control = 43052, .kind = Setting::Radio, .variable = L"PAPERUPDATE", .help = {34059, L"Uses the paper size specified in the Page Setup dialog box as long as the selected output device can plot to this paper size. If the selected output device cannot plot to this paper size, the program displays a warning message and uses the paper size specified either in the plotter configuration file (PC3) or in the default system settings if the output device is a system printer. You can also select this option by setting PAPERUPDATE to 0."}},
    {.control = 43053, .kind = Setting::Other, .help = {34060, L"Uses the paper size specified either in the plotter configuration file (PC3) or in the default system settings if the output device is a system printer. You can also set this option by setting PAPERUPDATE to 1."}},
    {.control = kSpoolAlert, .kind = Setting::Choice, .variable = L"PLSPOOLALERT", .section = kGeneral, .help = {34067, L"Controls whether you are alerted when the plotted drawing is spooled through a system printer because of an input or output port conflict."}},
    {.control = kOleQuality, .kind = Setting::Choice, .variable = L"OLEQUALITY", .help = {34068, L"Determines the quality of plotted OLE objects. The options are Monochrome, Low Graphics, High Graphics, and Automatically Select. The automatic option assigns a plot quality setting based on the type of OLE object. (OLEQUALITY system variable)"}},
    {.control = 43050, .kind = Setting::Check, .variable = L"OLESTARTUP", .help = {34061, L"Launches the application used to create the OLE object when plotting a drawing with OLE objects. You can use this option to optimize the quality of plotted OLE objects. This setting is saved in the drawing. (OLESTARTUP system variable)"}},
    {.control = kHidesPrinters, .kind = Setting::Check, .variable = L"HideSystemPrinters", .section = kGeneral, .help = {34062, L"Controls whether Windows system printers are displayed in the Plot and Page Setup dialog boxes. This option hides standard Windows system printers only. It does not hide Windows system printers that have been configured using the Add-a-Plotter wizard."}},
    {.control = 43069, .kind = Setting::Radio, .variable = L"PlotOffset", .help = {34063, L"Specifies that the plot offset is relative to the printable area."}},
    {.control = 43070, .kind = Setting::Other, .help = {34064, L"Specifies that the plot offset is relative to the edge of the paper."}},
    {.control = kPlotterManager, .help = {34052, L"Displays the Plotter Manager (a Windows system window). You can add or configure a plotter with the Plotter Manager."}},
    {.control = kAutoPublish, .help = {34058, L"Displays the Auto Publish Settings palette where you can customize the settings for publishing including when it occurs and the location to store the published files."}},
    {.control = kPlotStamp, .help = {34065, L"Opens the Plot Stamp dialog box."}},
    {.control = kPlotStyles, .help = {34066, L"Opens the Plot Style Table Settings dialog box."}},
};
// clang-format on

BOOL openTool(void (CVrPlotSvr::*tool)()) {
  // Without the service the button does nothing, and the click still counts as handled.
  if (CVrPlotSvr* plotting = namedService<CVrPlotSvr>(CVrPlotSvr::kName)) (plotting->*tool)();
  return TRUE;
}

}  // namespace

// Just the buttons are routed here; changes to the device list and the check boxes are dealt with
// in onChanged.
BEGIN_MESSAGE_MAP(COptionsPagePlotPublish, CSettingsPage)
ON_BN_CLICKED(kChooseFolder, &COptionsPagePlotPublish::OnFolder)
ON_BN_CLICKED(kPlotterManager, &COptionsPagePlotPublish::OnPlotterManager)
ON_BN_CLICKED(kPlotStamp, &COptionsPagePlotPublish::OnPlotStamp)
ON_BN_CLICKED(kAutoPublish, &COptionsPagePlotPublish::OnAutoPublish)
ON_BN_CLICKED(kPlotStyles, &COptionsPagePlotPublish::OnPlotStyles)
END_MESSAGE_MAP()

COptionsPagePlotPublish::COptionsPagePlotPublish() : CSettingsPage(kSettings) {}

// Both lists get their entries before the base class continues, and the layout comes last because
// it measures the controls where they then stand.
void COptionsPagePlotPublish::initHelpTexts() {
  letFollow(kWidens, 50, {43054, 43067, 43056, 43066, 43074, 43055, 43068, 43047, 43051, 43049});
  letFollow(kMovesRight, 50,
            {43055, 43051, 43049, 43059, 43052, 43053, 43042, 43041, 43050, 43044, 43043, 43057, 43062});
  fillList(kSpoolAlert, {messageText(34071, L"Always alert (and log errors)"),
                         messageText(34072, L"Alert first time only (and log errors)"),
                         messageText(34073, L"Never alert (and log first error)"),
                         messageText(34074, L"Never alert (do not log errors)")});
  fillList(kOleQuality, {messageText(34075, L"Monochrome (e.g.spreadsheet)"),
                         messageText(34076, L"Low graphics (e.g.color text & pie charts)"),
                         messageText(34077, L"High graphics (e.g.photograph)"),
                         messageText(34078, L"Automatically select")});
  CSettingsPage::initHelpTexts();
  layOutPlotPage(*this);
}

// The first exchange binds devices_ to its control, so fillDeviceList can't be used before it.
// folder_ follows the edit box only when an exchange runs, and save writes folder_, not the text
// in the box.
void COptionsPagePlotPublish::DoDataExchange(CDataExchange* exchange) {
  CSettingsPage::DoDataExchange(exchange);
  DDX_Control(exchange, kDevice, devices_);
  DDX_Text(exchange, kFolder, folder_);
}

// The base class loads first, since the switches asked for further down belong to its rows.
// Clearing isDeviceChosen_ makes a reload forget an earlier choice in the list.
void COptionsPagePlotPublish::loadSettings() {
  CSettingsPage::loadSettings();
  deviceName_ = defaultDevice();
  isDeviceChosen_ = false;
  KxString folder;
  // A profile that yields no folder gets the user's documents folder as the proposal.
  if (!hostProfileValues()->readString(kGeneral, L"PlotToFilePath", folder)) kxutGetUserDocumentDir(folder);
  folder_ = folder.view();
  // A stored device that is missing from the list must not be replaced just by opening the page.
  // With false the list stays without a selection, deviceName_ keeps the stored name, and
  // saveDevice has nothing to write.
  fillDeviceList(isOn(kHidesPrinters), false);
  enableLogChoice(isOn(kLogs));
}

// Rebuilds the list and selects deviceName_ again, whatever its case. SetCurSel sends no change
// message, so onChanged doesn't run for a selection made here, and the name and the flag have to
// be set by hand.
void COptionsPagePlotPublish::fillDeviceList(bool hidesPrinters, bool takesFirst) {
  devices_.ResetContent();
  int chosen = -1;
  for (const KxString& name : plotDevices(hidesPrinters)) {
    const int at = devices_.AddString(name);
    if (name.compareNoCase(deviceName_.view()) == 0) chosen = at;
  }
  // Suppose a system printer is selected and the user hides the printers: the new list has plotter
  // files alone, no name matches, and entry 0 is taken. That counts as a choice and will be saved.
  // An empty list has no entry to take, so deviceName_ stays as it was.
  if (chosen < 0 && takesFirst && devices_.GetCount()) {
    chosen = 0;
    isDeviceChosen_ = true;
  }
  // With -1 this clears the selection.
  devices_.SetCurSel(chosen);
  // Takes over the spelling of the list, which may differ in case from the stored one.
  if (chosen >= 0) deviceName_ = chosenText(devices_);
}

void COptionsPagePlotPublish::enableLogChoice(bool on) {
  enable(kLogEach, on);
  enable(kLogAll, on);
}

// Reads the buttons themselves, as the new state has not been saved yet. Ticking the box for
// hidden printers refills the list at once, and here the first entry may stand in for a device
// that has gone.
void COptionsPagePlotPublish::onChanged(int control) {
  if (control == kLogs) enableLogChoice(IsDlgButtonChecked(kLogs) != 0);
  if (control == kHidesPrinters) fillDeviceList(IsDlgButtonChecked(kHidesPrinters) != 0, true);
  // Past this point there is a selected device; without a selection chosenText would have no entry
  // to give, and the last known name is kept.
  if (control != kDevice || devices_.GetCurSel() < 0) return;
  deviceName_ = chosenText(devices_);
  isDeviceChosen_ = true;
}

// The device and the folder have no variable in the table, so they must be caught before the base
// class sees them.
void COptionsPagePlotPublish::save(const Setting& setting) {
  if (setting.control == kDevice)
    saveDevice();
  else if (setting.control == kFolder)
    hostProfileValues()->writeString(kGeneral, L"PlotToFilePath", folder_);
  else
    CSettingsPage::save(setting);
}

// Writes the default device from one of two sources. If the radio group shows 1, the device of the
// last plot becomes the default, and without such a plot the stored one stays. Otherwise the name
// from the list is written, but only after a choice.
void COptionsPagePlotPublish::saveDevice() {
  // For example, the list shows A.pc3 untouched and the last plot went to B.pc3. Saving with 1
  // stores B.pc3 and sets isDeviceChosen_, so a later save with 0 writes A.pc3 back although the
  // list was never used.
  if (shown(kDefaultDevice) == 1) {
    const KxString last = lastPlottedDevice();
    if (last.isEmpty()) return;
    setDefaultDevice(last);
    // The one in the list has to be written when the user goes back to it.
    isDeviceChosen_ = devices_.GetCurSel() >= 0;
  } else if (isDeviceChosen_) {
    setDefaultDevice(deviceName_);
  }
}

// Puts the chosen folder into the edit box only; the data exchange carries it to folder_, and save
// to the profile. Any result but RTNORM leaves the box and the modified state as they were, and
// the result buffer is then not touched.
BOOL COptionsPagePlotPublish::OnFolder() {
  KxResBuf* chosen = nullptr;
  if (kxedGetFileNavDialog(messageText(34070, L"Select default location for all plot-to-file operations"),
                           controlText(*this, kFolder), nullptr, L"plot2filelocationdlg", kFolderToChoose,
                           &chosen) != RTNORM)
    return TRUE;
  SetDlgItemText(kFolder, chosen->text);
  // The text belongs to the buffer, so it can be released only after the edit box has its own
  // copy.
  kxutRelRb(chosen);
  setModified();
  return TRUE;
}

BOOL COptionsPagePlotPublish::OnPlotterManager() { return openTool(&CVrPlotSvr::showPlotterManager); }
BOOL COptionsPagePlotPublish::OnPlotStamp() { return openTool(&CVrPlotSvr::showPlotStamp); }
BOOL COptionsPagePlotPublish::OnAutoPublish() { return openTool(&CVrPlotSvr::showAutoPublish); }

// The dialog writes its settings in its own OnOK. The page is therefore not marked as modified,
// and cancelling the page later doesn't undo them.
BOOL COptionsPagePlotPublish::OnPlotStyles() {
  CPlotStyleTableDlg().DoModal();
  return TRUE;
}
