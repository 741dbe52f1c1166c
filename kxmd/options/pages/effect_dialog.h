/*
 * Declares the dialog for selection effects; its members keep the values and controls from opening
 * to OK.
 */
#pragma once

#include "afx/common_controls.h"
#include "kstx/color_boxes.h"
#include "kstx/dialog.h"
#include "options/pages/effect_previews.h"

// How selection looks. What is confirmed here holds at once.
class CEffectSettingDlg : public CKxUiDialog {
 public:
  CEffectSettingDlg();

 protected:
  BOOL OnInitDialog() override;
  void DoDataExchange(CDataExchange* exchange) override;
  void OnOK() override;
  BOOL OnEffect();
  BOOL OnAreaChanged();
  BOOL OnOpacityLeft();
  BOOL OnFilter();
  void OnHScroll(UINT, UINT, CScrollBar*);

  DECLARE_MESSAGE_MAP()

 private:
  void showArea();

  // Place of the selected radio button, from 0, or -1 for none.
  int effect_;
  // An int because DDX_Check works on one.
  int isShaded_;
  // In percent, shared by the slider and the text field.
  int opacity_;
  CKxUiColorComboBox windowColor_;
  CKxUiColorComboBox crossingColor_;
  CSliderCtrl opacitySlider_;
  CSelectPreviewCtrl objectPreview_;
  CAreaSelectCtrl areaPreview_;
};
