#pragma once

#include "fields/pages/object_page.h"

// What each reference of a block will say about itself, for a text in that block.
class CVrFdUiFieldFormatBlockPHDialog : public CVrFdUiFieldFormatObjPropDialog {
 public:
  using CVrFdUiFieldFormatObjPropDialog::CVrFdUiFieldFormatObjPropDialog;

 protected:
  BOOL OnInitDialog() override;
  unsigned pageKind() const override { return kBlockPlaceholderPage; }
  void loadFirstObject() override;
  FieldProperties collectProperties(KxDbObjectId block) const override {
    return fieldPropertiesOfReferences(block);
  }
  KxString propertyExpression(const KxString& name, KxDbObjectId block) const override;
  KxString evaluatorSuffix(const KxString&) const override { return L".16.2"; }
};
