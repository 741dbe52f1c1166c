/*
 * Declares the dialog that edits the comparison's styles, with one group of three boxes for each
 * set.
 */
#pragma once

#include "kstx/color_boxes.h"
#include "kstx/dialog.h"
#include "kstx/linetype_box.h"
#include "maintenance/comparison/settings.h"

// Colour, linetype and layer of the three sets.
class COverlapSettingDlg : public CKxUiDialog {
 public:
  COverlapSettingDlg(OcmpSettings& settings, CWnd* parent);

 protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  void OnOK() override;

 private:
  struct Boxes {
    CKxUiTrueColorComboBox color;
    CKxUiLineTypeComboBox linetype;
    CComboBox layer;
  };

  void fillLayers();

  // The caller's object, not a copy: it must outlive the dialog and holds the new styles after OK.
  OcmpSettings& settings_;
  std::array<Boxes, kComparedSets> boxes_;
};
