#include "text/commands/text_fields.h"

SavedFields::SavedFields(const KxDbObject& text) {
  KxDbObjectId id;
  if (text.getField(L"TEXT", id) != Kstx::eOk) return;
  const KxDbObjectPointer<KxDbField> field(id);
  if (!field) return;
  code_ = kxdbGetTextFieldRawCode(field.get());
  for (const KxDbObjectId childId : field->childIds())
    if (const KxDbObjectPointer<KxDbField> child(childId); child)
      fields_.emplace_back(kxdbConvertField(child.get()));
  if (fields_.empty()) fields_.emplace_back(kxdbConvertField(field.get()));
}

SavedFields::~SavedFields() {
  for (const KxDbObjectPointer<KxDbField>& field : fields_) field->erase();
}

void SavedFields::giveTo(KxDbObject& text) {
  KxArray<KxDbField*> all;
  for (KxDbObjectPointer<KxDbField>& field : fields_) all.append(field.release());
  fields_.clear();
  kxdbSetContentsWithFields(&text, code_, all);
}

bool moveFields(const KxDbObject& from, KxDbObjectId to) {
  SavedFields fields(from);
  const KxDbObjectPointer<KxDbObject> text(to, KxDb::kForWrite);
  if (fields.isEmpty() || !text) return false;
  fields.giveTo(*text);
  return true;
}
