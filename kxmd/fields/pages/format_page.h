#pragma once

#include <initializer_list>
#include <vector>

#include "fields/field_page.h"

// A dialog within a page, on which the user chooses how the value is shown.
class CVrFdUiFieldFrmBaseWnd : public CKxUiDialog {
 public:
  enum Layout { kCompact, kFull, kWithSample };  // the first is for pages with little room

  CVrFdUiFieldFrmBaseWnd(CVrFdUiFieldFormatBaseDialog& owner, Layout layout)
      : owner_(owner), layout_(layout) {}

  // In its page.
  BOOL create();
  // Without quotes; empty when the value is to be shown as it is.
  virtual KxString buildFormat() const { return {}; }
  virtual void saveSettings() const {}
  // Keeps what the page itself doesn't show of the format of an existing field.
  virtual void readAdditionalFormat(const KxString& format);
  // The name of the value, and the value.
  virtual void setPageTexts(const KxString& caption, const KxString& text);

  KxString valueText() { return owner_.valueText(expression); }
  KxString formattedPreview(const KxString& format);

  KxString additionalFormat;
  KxString expression;  // that has the value

 protected:
  BOOL OnInitDialog() override;
  // Esc and Enter mean the whole dialog.
  void OnCancel() override;
  void OnOK() override;
  virtual void OnChanged() { owner_.refreshPreview(); }

  // Null for a new field.
  const KxString* existingFormat() const;
  int listControl() const;
  int valueControl() const;
  void show(std::initializer_list<int> controls);

  DECLARE_MESSAGE_MAP()

 private:
  CVrFdUiFieldFormatBaseDialog& owner_;
  const Layout layout_;
};

// The format pages of a page, one of which is shown in its frame.
class FormatPages {
 public:
  FormatPages(CVrFdUiFieldFormatBaseDialog& owner, int frame, std::vector<CVrFdUiFieldFrmBaseWnd*> pages)
      : owner_(owner), frame_(frame), pages_(std::move(pages)) {}

  void create();
  void layout();
  // Null for none. Answers the format that is chosen for the value of the expression.
  KxString show(CVrFdUiFieldFrmBaseWnd* page, const KxString& expression);
  void saveSettings() const;

  void readAdditionalFormat(const KxString& format);
  // To be called when the value has become another one.
  void removeConversion();

 private:
  CVrFdUiFieldFormatBaseDialog& owner_;
  const int frame_;
  const std::vector<CVrFdUiFieldFrmBaseWnd*> pages_;
};
