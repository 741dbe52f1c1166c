#pragma once

#include "afx/common_controls.h"
#include "fields/field_page.h"

// A text with the address that it leads to.
class CVrFdUiFieldHyplnkDialog : public FieldPage {
 public:
  using FieldPage::FieldPage;
  void refreshPreview() override;
  bool validateAndApply() override;
  bool isTextChanged() const override;

 protected:
  BOOL PreTranslateMessage(MSG* message) override;
  BOOL OnInitDialog() override;
  void OnEditHyperlink();

  DECLARE_MESSAGE_MAP()

 private:
  KxString url() const;
  KxString displayText() const;
  // Empty without an address.
  KxString buildHyperlinkCode() const;
  void explainLongTexts();

  KxString urlBefore_;
  KxString textBefore_;
  CToolTipCtrl toolTip_;
};

// An expression in the language of the status line.
class CVrFdUiFieldDieselDialog : public FieldPage {
 public:
  using FieldPage::FieldPage;
  void refreshPreview() override;
  // Refuses what says nothing but itself.
  bool validateAndApply() override;
  bool isTextChanged() const override { return expression() != before_; }

 protected:
  BOOL OnInitDialog() override;

  DECLARE_MESSAGE_MAP()

 private:
  KxString expression() const;

  KxString before_;
};
