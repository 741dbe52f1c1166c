#include "kstx/attribute_edit.h"

#include "kxdb/attribute.h"

void CKxAttrEditCtrl::innerUpdate(int store) {
  if (!store) {
    const KxDbObjectPointer<KxDbAttributeDefinition> definition(id_);
    if (definition) SetWindowText(definition->textString());
    GetWindowText(shown_);
    return;
  }
  CString typed;
  GetWindowText(typed);
  const KxDbObjectPointer<KxDbAttributeDefinition> definition(id_, KxDb::kForWrite);
  if (!definition || typed == shown_ || definition->isMTextAttributeDefinition()) return;
  if (definition->hasFields()) definition->removeField(L"TEXT");
  definition->setTextString(static_cast<LPCWSTR>(typed));
}

void CKxAttrEditCtrlUtil::setFieldsInEnt(const KxArray<KxDbField*>& fields, const KxString& code,
                                         KxDbObjectId id) {
  const KxDbObjectPointer<KxDbObject> text(id, KxDb::kForWrite);
  kxdbSetContentsWithFields(text.get(), code, fields);
}
