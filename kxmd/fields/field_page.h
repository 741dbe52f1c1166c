#pragma once

#include "kstx/dialog.h"

class CVrFdUiFieldDialog;

// The dialog for fields and the dialogs within it.
class CVrFdUiFieldBaseDialog : public CKxUiDialog {
 public:
  using CKxUiDialog::CKxUiDialog;

  // Fits the dialogs within this one into their frame.
  virtual void layoutPages() {}

 protected:
  void OnSize(UINT type, int width, int height);

  DECLARE_MESSAGE_MAP()
};

// What the dialog for fields shows for some of its rows. A page is made when the first of these is chosen,
// and stays as the user left it.
class FieldPage : public CVrFdUiFieldBaseDialog {
 public:
  explicit FieldPage(CVrFdUiFieldDialog& fieldDialog) : fieldDialog_(fieldDialog) {}

  CVrFdUiFieldDialog& hostFieldDialog() const { return fieldDialog_; }

  // Comes before each showing, for pages that serve rows of several kinds.
  virtual void prepareFor(unsigned /*pageKind*/) {}
  // Builds the code from what stands on the page, and shows its value. Also called at each showing.
  virtual void refreshPreview() = 0;

  // At OK, for the page that is shown; false refuses the code. What only counts as entered now goes into the
  // field.
  virtual bool validateAndApply() { return true; }
  // At OK and at Cancel.
  virtual void saveSettings() {}
  // Whether a text that only counts at OK has become another one since the page was made.
  virtual bool isTextChanged() const { return false; }

 protected:
  // Esc within a page leaves the whole dialog.
  void OnCancel() override;
  void OnOK() override;

 private:
  CVrFdUiFieldDialog& fieldDialog_;
};

// A page that holds format pages, which ask it for what they show.
class CVrFdUiFieldFormatBaseDialog : public FieldPage {
 public:
  using FieldPage::FieldPage;

  // The value without a format.
  virtual KxString valueText(const KxString& expression);
  // The value as a field with this format would show it.
  virtual KxString formattedPreview(const KxString& expression, const KxString& formatClause);
};
