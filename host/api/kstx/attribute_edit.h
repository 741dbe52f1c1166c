#pragma once

#include "afx/controls.h"
#include "kxbase/array.h"
#include "kxdb/field.h"

// Edits what an attribute definition proposes, with the values of its fields in their places.
class CKxAttrEditCtrl : public CEdit {
 public:
  void setAttributeId(KxDbObjectId id) { id_ = id; }
  // From the definition to the control, or back.
  void innerUpdate(int store);

 private:
  KxDbObjectId id_;
  CString shown_;
};

class CKxAttrEditCtrlUtil {
 public:
  // The copy belongs to no text yet.
  static KxDbField* copyFieldWithSubField(const KxDbField* field) { return kxdbConvertField(field); }
  // Gives an attribute or a definition its fields, with the text that stands around them.
  static void setFieldsInEnt(const KxArray<KxDbField*>& fields, const KxString& code, KxDbObjectId id);
};
