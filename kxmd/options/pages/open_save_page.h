/*
 * Declares a settings page that takes over how single settings are loaded, saved and followed when
 * changed; formats_ is indexed by place in the list, so list and array have to keep the same
 * order.
 */
#pragma once

#include <cstdint>

#include "kxbase/array.h"
#include "options/settings_page.h"

class COptionsPageOpenSave : public CSettingsPage {
 public:
  COptionsPageOpenSave();

  void loadSettings() override;
  void initHelpTexts() override;

 protected:
  void DoDataExchange(CDataExchange* exchange) override;
  void load(const Setting& setting) override;
  void save(const Setting& setting) override;
  void onChanged(int control) override;
  BOOL OnThumbnails();
  BOOL OnSecurity();

  DECLARE_MESSAGE_MAP()

 private:
  void loadFormat();
  void saveInterval(const Setting& minutes);
  void saveExtension();

  KxArray<std::uint32_t> formats_;  // by their places in the list
  CString extension_;
};
