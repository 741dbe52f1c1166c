#pragma once

#include "fields/field_catalogue.h"
#include "fields/object_properties.h"
#include "fields/pages/list_format_pages.h"
#include "fields/pages/number_format_pages.h"
#include "kstx/select_button.h"

// What an object that the user picks says about itself.
class CVrFdUiFieldFormatObjPropDialog : public CVrFdUiFieldFormatBaseDialog {
 public:
  explicit CVrFdUiFieldFormatObjPropDialog(CVrFdUiFieldDialog& fieldDialog);

  void layoutPages() override { formatPages_.layout(); }
  void refreshPreview() override;
  KxString valueText(const KxString& expression) override;
  KxString formattedPreview(const KxString& expression, const KxString& formatClause) override;
  bool validateAndApply() override;
  void saveSettings() override;

 protected:
  BOOL OnInitDialog() override;
  void OnSelectObject();
  void OnPropertyChanged();

  // Of the fields that the page can show again.
  virtual unsigned pageKind() const { return kObjectPage; }
  // Shows the object of the field that is edited.
  virtual void loadFirstObject();
  virtual FieldProperties collectProperties(KxDbObjectId object) const { return fieldPropertiesOf(object); }
  virtual KxString propertyExpression(const KxString& name, KxDbObjectId object) const;
  virtual KxString evaluatorSuffix(const KxString& format) const { return evaluatorSuffixFor(format); }

  void loadObjectProperties(KxDbObjectId object, const KxString& selectedName);

  CKdUiListBox propertyList_;  // in the order of the properties

  DECLARE_MESSAGE_MAP()

 private:
  const FieldProperty* selectedProperty() const;
  void selectProperty(const KxString& name, KxDbObjectId attribute);
  // Null for a kind without one.
  CVrFdUiFieldFrmBaseWnd* formatPageFor(unsigned kind);
  KxDbObjectId objectOf(const FieldProperty& property) const;
  bool showsBlockValue() const;

  CKxUiSelectButton selectButton_;
  std::vector<FieldProperty> properties_;
  KxDbObjectId pickedObject_;
  bool isShown_ = false;  // one of the properties has been
  CVrFdUiFieldFrmShortWnd integerPage_{*this};
  CVrFdUiFieldFrmRealWnd realPage_{*this};
  CVrFdUiFieldFrmAreaWnd areaPage_{*this};
  CVrFdUiFieldFrmAngleDialog anglePage_{*this};
  CVrFdUiFieldFrmDateWnd datePage_{*this};
  CVrFdUiFieldFrmPointWnd pointPage_{*this};
  CVrFdUiFieldFrmLWeightWnd lineweightPage_{*this};
  CVrFdUiFieldFrmScaleWnd scalePage_{*this};
  CVrFdUiFieldFrmStringWndEx textPage_{*this};
  FormatPages formatPages_;
};
