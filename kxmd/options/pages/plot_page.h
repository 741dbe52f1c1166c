#pragma once

#include "kstx/controls.h"
#include "kxbase/string.h"
#include "options/settings_page.h"

class CVrPlotSvr;

class COptionsPagePlotPublish : public CSettingsPage {
 public:
  COptionsPagePlotPublish();

  void loadSettings() override;
  void initHelpTexts() override;

 protected:
  void DoDataExchange(CDataExchange* exchange) override;
  void save(const Setting& setting) override;
  void onChanged(int control) override;
  BOOL OnFolder();
  BOOL OnPlotterManager();
  BOOL OnPlotStamp();
  BOOL OnAutoPublish();
  BOOL OnPlotStyles();

  DECLARE_MESSAGE_MAP()

 private:
  // Without a device of the name in the list, the first one is taken only when it must be.
  void fillDeviceList(bool hidesPrinters, bool takesFirst);
  void enableLogChoice(bool on);
  void saveDevice();

  CKxUiComboBox devices_;
  KxString deviceName_;
  bool isDeviceChosen_ = false;  // by the user
  CString folder_;               // for plots that become files
};
