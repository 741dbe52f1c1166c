#pragma once

#include "fields/pages/format_list.h"
#include "fields/pages/format_page.h"

// Numbers that are shown as they are.
class CVrFdUiFieldFrmShortWnd : public CVrFdUiFieldFrmBaseWnd {
 public:
  explicit CVrFdUiFieldFrmShortWnd(CVrFdUiFieldFormatBaseDialog& owner, Layout layout = kFull)
      : CVrFdUiFieldFrmBaseWnd(owner, layout) {}
};

// One list of formats.
class ListFormatPage : public CVrFdUiFieldFrmBaseWnd {
 public:
  KxString buildFormat() const override { return list_.format(); }
  void saveSettings() const override;

 protected:
  struct Kind {
    std::span<const FormatChoice> choices;  // none for dates
    const wchar_t* token;    // that tells the choices apart; null where it takes the whole format
    const wchar_t* setting;  // null where the choice isn't kept
  };

  ListFormatPage(CVrFdUiFieldFormatBaseDialog& owner, Layout layout, const Kind& kind)
      : CVrFdUiFieldFrmBaseWnd(owner, layout), kind_(kind) {}

  BOOL OnInitDialog() override;
  void selectFirst() { list_.SetCurSel(0); }

 private:
  const Kind kind_;
  FormatList list_;
};

// Upper and lower case.
class CVrFdUiFieldFrmStringWnd : public ListFormatPage {
 public:
  explicit CVrFdUiFieldFrmStringWnd(CVrFdUiFieldFormatBaseDialog& owner, const wchar_t* setting = L"String")
      : ListFormatPage(owner, kFull, {kTextCases, L"%tc", setting}) {}
  // The expression tells whether a number means yes or no.
  KxString buildFormat() const override;
};

// The same for what objects say about themselves, also by a yes, a no or a name.
class CVrFdUiFieldFrmStringWndEx : public CVrFdUiFieldFrmStringWnd {
 public:
  explicit CVrFdUiFieldFrmStringWndEx(CVrFdUiFieldFormatBaseDialog& owner)
      : CVrFdUiFieldFrmStringWnd(owner, nullptr) {}
  KxString buildFormat() const override;

  // 0 for texts, 1 to 5 for styles of yes and no, 6 to 12 for styles of names. With a new kind the
  // first entry can be selected.
  void setValueKind(int kind, bool reselect);

 private:
  int valueKind_ = 0;
  KxString valueToken_;
};

class CVrFdUiFieldFrmLWeightWnd : public ListFormatPage {
 public:
  explicit CVrFdUiFieldFrmLWeightWnd(CVrFdUiFieldFormatBaseDialog& owner)
      : ListFormatPage(owner, kFull, {kLineweightFormats, L"%lw", L"LWeightUnits"}) {}
};

class CVrFdUiFieldFrmDateWnd : public ListFormatPage {
 public:
  explicit CVrFdUiFieldFrmDateWnd(CVrFdUiFieldFormatBaseDialog& owner)
      : ListFormatPage(owner, kWithSample, {{}, nullptr, L"Date"}) {}
  // Shows the picture, for the dates themselves stand in the list.
  void setPageTexts(const KxString& caption, const KxString& text) override;

 protected:
  BOOL OnInitDialog() override;
};

class CVrFdUiFieldFrmScaleWnd : public ListFormatPage {
 public:
  explicit CVrFdUiFieldFrmScaleWnd(CVrFdUiFieldFormatBaseDialog& owner)
      : ListFormatPage(owner, kWithSample, {kScaleFormats, nullptr, L"Scale"}) {}
};
