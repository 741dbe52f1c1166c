/*
 * Declares the pages on which the format of a number, area, point or angle is put together. The
 * base page holds the unit and precision controls and is configured by a Kind, while derived pages
 * override the virtual methods where their tokens differ. buildFormat gives the complete format;
 * parseFormat and unitIn work the other way and set the controls from a format.
 */
#pragma once

#include "afx/controls.h"
#include "fields/pages/additional_format_window.h"
#include "fields/pages/format_page.h"
#include "fields/pages/unit_choices.h"
#include "kstx/controls.h"

// A list of units, and the precision that goes with the chosen one.
class UnitFormatPage : public CVrFdUiFieldFrmBaseWnd {
 public:
  KxString buildFormat() const override { return pageFormat() + additionalTokens().view(); }
  void saveSettings() const override;

 protected:
  // The strings and the unit array are only referred to, so they must outlive the page; the pages
  // here pass literals and constant arrays.
  struct Kind {
    const wchar_t* token;  // of the unit
    std::span<const UnitChoice> units;
    const wchar_t* unitSetting;
    const wchar_t* precisionSetting;
    // A position in units, not a unit code.
    int defaultUnit;
    CVrFdUiFieldSysFrmOtherWnd::ValueType valueType;
  };

  UnitFormatPage(CVrFdUiFieldFormatBaseDialog& owner, const Kind& kind, Layout layout = kFull)
      : CVrFdUiFieldFrmBaseWnd(owner, layout), kind_(kind) {}

  BOOL OnInitDialog() override;
  void OnChanged() override;
  void OnPrecisionChanged();
  void OnAdditionalFormat();

  // What the page itself offers.
  virtual KxString pageFormat() const { return unitToken() + precisionToken().view(); }
  // An override of this and of setAdditionalTokens must fit together: what one adds for a unit,
  // the other has to take out again.
  virtual KxString additionalTokens() const { return additionalFormat; }
  virtual void setAdditionalTokens(const KxString& tokens) { additionalFormat = tokens; }
  // Returns a position in the unit list, ready for SetCurSel.
  virtual int unitIn(const KxString& format) const;
  virtual void parseFormat(const KxString& format);

  // -1 while nothing is selected; unitToken and precisions need a selection.
  int unit() const { return unitList_.GetCurSel(); }
  KxString unitToken() const;
  KxString precisionToken() const;

  DECLARE_MESSAGE_MAP()

 private:
  const PrecisionChoices& precisions() const;
  void fillPrecisionList();

  const Kind kind_;
  CKdUiListBox unitList_;
  CComboBox precisionBox_;
  // Reading a format selects an entry in the box without storing it here.
  int precisionIndex_ = 0;  // as the user chose it, for all units
};

class CVrFdUiFieldFrmRealWnd : public UnitFormatPage {
 public:
  explicit CVrFdUiFieldFrmRealWnd(CVrFdUiFieldFormatBaseDialog& owner, Layout layout = kFull,
                                  int defaultUnit = 1);
};

// Without a unit at first.
class CVrFdUiFieldLspFrmRealWnd : public CVrFdUiFieldFrmRealWnd {
 public:
  explicit CVrFdUiFieldLspFrmRealWnd(CVrFdUiFieldFormatBaseDialog& owner)
      : CVrFdUiFieldFrmRealWnd(owner, kFull, 0) {}
  void saveSettings() const override;
};

// Where the units are feet and inches, an area is given in square feet.
class CVrFdUiFieldFrmAreaWnd : public UnitFormatPage {
 public:
  explicit CVrFdUiFieldFrmAreaWnd(CVrFdUiFieldFormatBaseDialog& owner);
  void readAdditionalFormat(const KxString& format) override;

 protected:
  KxString additionalTokens() const override;
  void setAdditionalTokens(const KxString& tokens) override;
  int unitIn(const KxString& format) const override;

 private:
  bool isInFeet() const;
};

class CVrFdUiFieldFrmPointWnd : public UnitFormatPage {
 public:
  explicit CVrFdUiFieldFrmPointWnd(CVrFdUiFieldFormatBaseDialog& owner);
  void saveSettings() const override;

 protected:
  BOOL OnInitDialog() override;
  void OnComponentToggled(UINT id);
  void OnSeparatorChanged() { OnChanged(); }
  KxString pageFormat() const override;
  void parseFormat(const KxString& format) override;

  DECLARE_MESSAGE_MAP()

 private:
  // From 0 to 7, with one bit for each checked box.
  int components() const;

  CComboBox separatorBox_;
};

class CVrFdUiFieldFrmAngleDialog : public UnitFormatPage {
 public:
  explicit CVrFdUiFieldFrmAngleDialog(CVrFdUiFieldFormatBaseDialog& owner);
};
