/*
 * Declares the page of user preferences, which adds to its table-driven base the few values that
 * need code of their own.
 */
#pragma once

#include "options/settings_page.h"

class COptionsPageUserSettings : public CSettingsPage {
 public:
  COptionsPageUserSettings();

  void loadSettings() override;
  void initHelpTexts() override;

 protected:
  void save(const Setting& setting) override;
  void onChanged(int control) override;
  BOOL OnRightClick();
  BOOL OnFieldUpdate();
  BOOL OnBlockEditor();
  BOOL OnLineweights();
  BOOL OnScales();
  BOOL OnHiddenMessages();

  DECLARE_MESSAGE_MAP()

 private:
  void loadHelpSource();
  // Sets the value and enables its button to match; the box is left to the caller.
  void setShortcutMenu(int value);

  int shortcutMenu_ = 0;  // what a right-click does; 0 for no menus
};
