#pragma once

#include "afx/controls.h"
#include "fields/pages/format_page.h"

// What pages for numbers leave out: a factor, texts around the value, separators and zeros.
class CVrFdUiFieldSysFrmOtherWnd : public CKxUiDialog {
 public:
  enum ValueType { kReal, kPoint, kAngle };

  // Starts from what the page has, and shows the value in the page's own format with it.
  CVrFdUiFieldSysFrmOtherWnd(CVrFdUiFieldFrmBaseWnd& page, ValueType valueType, const KxString& pageFormat,
                             const KxString& startFormat);

  KxString result;  // once the window was left with OK

 protected:
  BOOL OnInitDialog() override;
  void OnOK() override;
  void OnHelp();
  LRESULT OnHelpInfo(WPARAM, LPARAM);
  void updatePreview();
  void OnDecimalSeparator();
  void OnThousandsSeparator();

  DECLARE_MESSAGE_MAP()

 private:
  void showStartFormat();
  void enableZeros();
  // False for a factor that is no number.
  bool buildAdditionalFormat(KxString& format) const;
  std::optional<double> factor() const;
  int zeros() const;

  CVrFdUiFieldFrmBaseWnd& page_;
  const ValueType valueType_;
  const KxString pageFormat_;
  const KxString startFormat_;
  CComboBox decimals_;
  CComboBox thousands_;
};
