/*
 * Declares the options page for selection and grips, which adds color lists and two live previews
 * to the settings handled by CSettingsPage. Attaching, loading and saving the color lists all walk
 * one table, colors_.
 */
#pragma once

#include <array>

#include "kstx/color_boxes.h"
#include "options/pages/size_previews.h"
#include "options/settings_page.h"

// Colours among which -1 is the host's own for what is selected.
class CSSEffctColorComboBox : public CKxUiColorComboBox {
 public:
  COLORREF GetRGBColor(int index) const override;
};

class COptionsPageSSet : public CSettingsPage {
 public:
  COptionsPageSSet();

  void loadSettings() override;
  void initHelpTexts() override;

 protected:
  BOOL OnInitDialog() override;
  void DoDataExchange(CDataExchange* exchange) override;
  void save(const Setting& setting) override;
  void onChanged(int control) override;
  BOOL OnEffects();

  DECLARE_MESSAGE_MAP()

 private:
  void loadWindowing();
  void loadColors();
  void loadGroupDisplay();
  // Packs the three windowing check boxes into a PICKAUTO value, negative when methods are kept
  // but switched off.
  int windowing();

  CKxUiColorComboBox gripColor_;
  CKxUiColorComboBox hotColor_;
  CKxUiColorComboBox hoverColor_;
  CKxUiColorComboBox contourColor_;
  CSSEffctColorComboBox selectionColor_;
  CPickBoxStatic pickbox_;
  CGripStatic grip_;

  // In the order in which they are written.
  struct NamedColor {
    int control;
    const wchar_t* variable;
    CKxUiColorComboBox* list;
  };
  // Points to the combo boxes above, which belong to this same object, so the entries stay valid
  // as long as the page does.
  const std::array<NamedColor, 5> colors_;
};
