/*
 * Declares the display page, whose overrides add to the table-driven base class what its rows
 * can't express.
 */
#pragma once

#include <array>

#include "options/settings_page.h"

class COptionsPageDisplay : public CSettingsPage {
 public:
  COptionsPageDisplay();

  void loadSettings() override;
  void initHelpTexts() override;

 protected:
  void DoDataExchange(CDataExchange* exchange) override;
  void load(const Setting& setting) override;
  void save(const Setting& setting) override;
  void onChanged(int control) override;
  BOOL OnColors();
  BOOL OnCommandFont();

  DECLARE_MESSAGE_MAP()

 private:
  void saveScheme();

  // Holds FACETRES from loading until saving, and what the user typed in between.
  double smoothness_ = 0;
  std::array<int, 2> schemes_{};  // by their places in the list
};
