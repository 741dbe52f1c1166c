#pragma once

#include <map>
#include <span>
#include <vector>

#include "options/options_page.h"
#include "options/setting.h"

// A page whose controls a table describes. Values are written in the table's order.
class CSettingsPage : public COptionsPageBase {
 public:
  explicit CSettingsPage(std::span<const Setting> settings);

  void loadSettings() override;
  void initHelpTexts() override;
  void saveSettings() override;

 protected:
  void DoDataExchange(CDataExchange* exchange) override;

  // What a control shows: 1 in a checked box, the place of an entry or of a button in its group, -1 without
  // a choice.
  int& shown(int control);
  bool isOn(int control) { return shown(control) != 0; }
  // Adds entries to a list.
  void fillList(int control, std::initializer_list<KxString> entries);
  void setSliderSteps(int slider, int line, int page);
  void enable(int control, bool enabled) { GetDlgItem(control)->EnableWindow(enabled); }

  // One row of the table; pages override them for what the table can't say.
  virtual void load(const Setting& setting);
  virtual void save(const Setting& setting);
  // The user has changed a control. Its value is still that from before unless it is a slider.
  virtual void onChanged(int /*control*/) {}

  BOOL OnChanged(UINT control);
  BOOL OnNumberLeft(UINT control);
  void OnHScroll(UINT, UINT, CScrollBar* slider);

  DECLARE_MESSAGE_MAP()

 private:
  struct Held {
    int shown = 0;
    int stored = 0;
  };

  const Setting* find(int control) const;
  Held& held(const Setting& setting) { return held_[static_cast<std::size_t>(&setting - settings_.data())]; }
  void exchangeNumber(CDataExchange& exchange, const Setting& setting);
  void saveBits(const Setting& setting);

  const std::span<const Setting> settings_;
  std::vector<Held> held_;
  std::map<int, CSliderCtrl> sliders_;  // by their numbers
};
