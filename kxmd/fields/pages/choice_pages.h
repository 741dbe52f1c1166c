#pragma once

#include "fields/field_catalogue.h"
#include "fields/field_page.h"
#include "fields/pages/format_list.h"

// Fields whose only choice is one of a few formats.
class FormatChoicePage : public FieldPage {
 public:
  void refreshPreview() override;
  void saveSettings() override;

 protected:
  struct Kind {
    unsigned pageKind;
    std::span<const FormatChoice> choices;
    const wchar_t* token;  // that tells the choices apart; null where it takes the whole format
    const wchar_t* setting;
  };

  FormatChoicePage(CVrFdUiFieldDialog& fieldDialog, const Kind& kind) : FieldPage(fieldDialog), kind_(kind) {}

  BOOL OnInitDialog() override;
  virtual bool isExisting() const;
  // What the code names before its format.
  virtual KxString propertyName() const { return {}; }
  virtual KxString evaluatorSuffix(const KxString& /*format*/) const { return {}; }

  DECLARE_MESSAGE_MAP()

 private:
  const Kind kind_;
  FormatList formats_;
};

class CVrFdUiFieldScaleDialog : public FormatChoicePage {
 public:
  explicit CVrFdUiFieldScaleDialog(CVrFdUiFieldDialog& fieldDialog)
      : FormatChoicePage(fieldDialog, {kScalePage, kScaleFormats, nullptr, L"Scale"}) {}

 protected:
  KxString evaluatorSuffix(const KxString& format) const override { return evaluatorSuffixFor(format); }
};

class CVrFdUiFieldBytesDialog : public FormatChoicePage {
 public:
  explicit CVrFdUiFieldBytesDialog(CVrFdUiFieldDialog& fieldDialog)
      : FormatChoicePage(fieldDialog, {kFileSizePage, kFileSizeFormats, L"%by", L"Bytes"}) {}
};

// Texts; for two kinds of them also the name of a property that the user has added to a sheet or its set.
class CVrFdUiFieldStringDialog : public FormatChoicePage {
 public:
  explicit CVrFdUiFieldStringDialog(CVrFdUiFieldDialog& fieldDialog)
      : FormatChoicePage(fieldDialog, {kTextPage, kTextCases, L"%tc", L"String"}) {}

  void prepareFor(unsigned pageKind) override;
  bool validateAndApply() override;

 protected:
  BOOL OnInitDialog() override;
  bool isExisting() const override;
  KxString propertyName() const override;

  DECLARE_MESSAGE_MAP()

 private:
  void fillCustomPropertyCombo();

  unsigned pageKind_ = 0;
  std::map<unsigned, KxString> names_;  // as they were left, for each kind of page
  CComboBox nameBox_;
};
