/*
 * Declares the drafting page, a table-driven settings page with two previews that follow its size
 * sliders.
 */
#pragma once

#include "options/pages/size_previews.h"
#include "options/settings_page.h"

class COptionsPageDrawing : public CSettingsPage {
 public:
  COptionsPageDrawing();

  void loadSettings() override;
  void initHelpTexts() override;

 protected:
  void DoDataExchange(CDataExchange* exchange) override;
  void onChanged(int control) override;
  BOOL OnColors();

  DECLARE_MESSAGE_MAP()

 private:
  void showSizes();

  COsnapMarkStatic marker_;
  COsnapApertureStatic aperture_;
};
