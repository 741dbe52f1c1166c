#include "text/commands/text_fields.h"

#include "text/editor/visible_text.h"

SavedFields::SavedFields(const KxDbEntity& text) : taken_(takeContents(text, rawContents(text))) {}

SavedFields::~SavedFields() {
  for (KxDbField* field : taken_.fields) {
    field->erase();
    field->close();
  }
}

void SavedFields::giveTo(KxDbObject& text) {
  kxdbSetContentsWithFields(&text, taken_.contents, taken_.fields);
  taken_.fields.removeAll();
}

bool moveFields(const KxDbEntity& from, KxDbObjectId to) {
  SavedFields fields(from);
  const KxDbObjectPointer<KxDbObject> text(to, KxDb::kForWrite);
  if (fields.isEmpty() || !text) return false;
  fields.giveTo(*text);
  return true;
}
