#pragma once

#include <optional>

#include "fields/field_page.h"
#include "fields/pages/format_list.h"

class SMComponent;

// A dialog within the page for sheet sets, on which the user chooses a property of what is selected there,
// and its upper and lower case.
class CVrFdUiFieldFrmSheetSetWnd : public CKxUiDialog {
 public:
  enum PropertyKind { kOfSheetSet, kOfSheet, kOfView };

  explicit CVrFdUiFieldFrmSheetSetWnd(CVrFdUiFieldFormatBaseDialog& owner) : owner_(owner) {}

  BOOL create();

  // Empty for something that has no value.
  void fillCaseList(bool clearOnly);
  void selectCase(const KxString& format);
  // None without a selection.
  std::optional<KxString> caseFormat() const;

  // Empty.
  void showPropertyList(bool show);
  // With the properties that the user has added to the component.
  void fillPropertyList(PropertyKind kind, const SMComponent* component);
  // Of the kind that the list has now. Without such a property the selection stays.
  void selectProperty(const KxString& name);
  // As codes name it.
  std::optional<KxString> selectedPropertyName() const;

  // The name of the selected property when none is given.
  void setValue(const KxString& value, const KxString& caption = {});

 protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  // Esc and Enter mean the whole dialog.
  void OnCancel() override;
  void OnOK() override;
  void onCaseChanged();
  void onPropertyChanged();

  DECLARE_MESSAGE_MAP()

 private:
  void addCustomProperties(const SMComponent* component);
  void saveProperty() const;

  CVrFdUiFieldFormatBaseDialog& owner_;
  FormatList caseList_;
  CKdUiListBox propertyList_;
  PropertyKind kind_ = kOfSheetSet;
  std::vector<KxString> names_;  // of the list's properties
};
