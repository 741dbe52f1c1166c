/*
 * Declares a page that pairs a list of variables with format pages, and its two concrete forms.
 * The base class owns the list and the flow of a refresh; a derived class owns its format pages
 * and answers through three virtual functions which names, which page and which version suffix
 * apply.
 */
#pragma once

#include "fields/pages/list_format_pages.h"
#include "fields/pages/number_format_pages.h"

// A list of variables, and beside it how the value of the chosen one is shown.
class VariablePage : public CVrFdUiFieldFormatBaseDialog {
 public:
  void refreshPreview() override;
  void saveSettings() override;
  void layoutPages() override { formatPages_.layout(); }

 protected:
  struct Kind {
    unsigned pageKind;
    // Names the stored setting that keeps the index of the chosen variable.
    const wchar_t* setting;
    const wchar_t* prefix;  // of the names, in codes
  };

  VariablePage(CVrFdUiFieldDialog& fieldDialog, const Kind& kind,
               std::vector<CVrFdUiFieldFrmBaseWnd*> formatPages);

  BOOL OnInitDialog() override;
  void OnVariableChanged();

  virtual void fill(CKdUiListBox& variables) = 0;
  // May return null, and then the value is shown without a format page.
  virtual CVrFdUiFieldFrmBaseWnd* formatPageFor(const KxString& name) = 0;
  virtual KxString evaluatorSuffix(const KxString& format) const = 0;

  DECLARE_MESSAGE_MAP()

 private:
  void selectExisting();

  const Kind kind_;
  FormatPages formatPages_;
  CKdUiListBox variables_;
};

class CVrFdUiFieldFormatSysvarDialog : public VariablePage {
 public:
  explicit CVrFdUiFieldFormatSysvarDialog(CVrFdUiFieldDialog& fieldDialog);

 protected:
  void fill(CKdUiListBox& variables) override;
  CVrFdUiFieldFrmBaseWnd* formatPageFor(const KxString& name) override;
  KxString evaluatorSuffix(const KxString& format) const override;

 private:
  // The base constructor receives the addresses of these members before they are constructed, so
  // it may keep the pointers but not use the pages yet.
  CVrFdUiFieldFrmShortWnd integerPage_{*this};
  CVrFdUiFieldFrmStringWnd textPage_{*this};
  CVrFdUiFieldFrmRealWnd realPage_{*this};
  CVrFdUiFieldFrmAngleDialog anglePage_{*this};
  CVrFdUiFieldFrmDateWnd datePage_{*this};
  CVrFdUiFieldFrmPointWnd pointPage_{*this};
};

// Those that programs in the drawing start with.
class CVrFdUiFieldFormatLspvarDialog : public VariablePage {
 public:
  explicit CVrFdUiFieldFormatLspvarDialog(CVrFdUiFieldDialog& fieldDialog);

 protected:
  BOOL OnInitDialog() override;
  void fill(CKdUiListBox& variables) override;
  CVrFdUiFieldFrmBaseWnd* formatPageFor(const KxString& name) override;
  // The same for every format, unlike that of system variables.
  KxString evaluatorSuffix(const KxString&) const override { return L".17.0"; }

 private:
  CVrFdUiFieldFrmShortWnd integerPage_{*this};
  CVrFdUiFieldLspFrmRealWnd realPage_{*this};
  CVrFdUiFieldFrmStringWnd textPage_{*this};
};
