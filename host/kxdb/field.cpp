/*
 * Holds a field's code, its children and its last result, and connects fields with the texts that
 * show them. A text field has no value of its own: its text is put together from its children,
 * while other fields get theirs from an evaluator in the host. Changing the code clears the result
 * until evaluate runs again. Children and owners are linked by object id, so fields must be
 * resident in a database before they are linked. A field that gets replaced is handed to
 * dropFields.
 */
#include "kxdb/field.h"

#include <algorithm>

#include "host/host.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/field_references.h"
#include "host/kxdb/text_field.h"
#include "kxdb/dimension.h"
#include "kxdb/mtext.h"
#include "kxdb/text.h"

// References are kept apart from the code and are put back in here. With kEvaluatedText the caller
// gets the shown text instead.
KxString KxDbField::getFieldCode(int flags) const {
  if (!(flags & kEvaluatedText)) return withReferences(code_, references_);
  return isText_ ? withFieldValues(*this) : value_;
}

Kstx::ErrorStatus KxDbField::setFieldCode(const KxString& code, int flags,
                                          const KxArray<KxDbField*>* children) {
  // Tested before beginChange, so that a refused call leaves the field as it was.
  if (children && !database()) return Kstx::eNotInDatabase;
  const Kstx::ErrorStatus status = beginChange();
  if (status != Kstx::eOk) return status;
  code_ = takeReferences(code, references_);
  value_ = {};
  result_ = {};
  isText_ = flags & kTextField;
  // Null leaves the children alone, whereas an empty list removes them all.
  if (!children) return status;
  // The ids are copied before the list is cleared, since dropFields still needs them afterwards.
  const KxArray<KxDbObjectId> earlier = childIds();
  children_.removeAll();
  for (KxDbField* child : *children) children_.append(asChildOf(*this, *child));
  dropFields(earlier);
  return status;
}

KxString KxDbField::getFormat() const {
  std::wstring_view clause = formatClauseOf(code_.view());
  if (clause.empty()) return {};
  // Cuts away all up to the first quote and then the last character, the closing quote: a clause
  // ending in "abc" leaves abc.
  clause.remove_prefix(clause.find(L'"') + 1);
  clause.remove_suffix(1);
  return clause;
}

Kstx::ErrorStatus KxDbField::evaluate(int, KxDbDatabase*) {
  const Kstx::ErrorStatus status = beginChange();
  if (status != Kstx::eOk) return status;
  // Children come first, because the value of this field may be built on theirs. One that cannot
  // be opened is skipped, and the status of a child does not stop the others.
  for (const KxDbObjectId& id : children_)
    if (const KxDbObjectPointer<KxDbField> child(id, KxDb::kForWrite); child) child->evaluate();
  if (isText_) return status;
  const FieldResult found = Host::current().fieldEvaluators.evaluate(*this);
  // Result and text are replaced even when the evaluator reports an error, and its status is
  // passed on.
  result_ = found.value;
  value_ = result_.format();
  return found.status;
}

Kstx::ErrorStatus KxDbField::postInDatabase(KxDbDatabase* database) {
  return database ? makeResident(database, this, {}) : Kstx::eNullPtr;
}

Kstx::ErrorStatus KxDbField::setInObject(KxDbObject* object, const KxString& key) {
  if (!object) return Kstx::eNullPtr;
  if (!(key == L"TEXT")) return Kstx::eInvalidKey;
  // A text outside any database gets its field in the scratch drawing. A field that already lives
  // elsewhere is refused below, since the two are linked by id.
  KxDbDatabase* home = object->database() ? object->database() : &Host::current().drawings.scratch();
  if (objectId().isNull()) makeResident(home, this, object->objectId());
  if (database() != home) return Kstx::eWrongDatabase;
  if (!object->isWriteEnabled()) return Kstx::eNotOpenForWrite;
  setOwnerId(object->objectId());
  // The exchange puts this field in place and returns the id of the earlier one, which is then
  // dropped.
  dropFields({exchangeTextField(*object, objectId())});
  return Kstx::eOk;
}

// An unknown name gives an empty optional, which differs from a stored value that is empty.
std::optional<KxValue> KxDbField::getData(const KxString& name) const {
  const auto found =
      std::find_if(data_.begin(), data_.end(), [&](const KxDbFieldData& data) { return data.name == name; });
  return found == data_.end() ? std::nullopt : std::optional(found->value);
}

Kstx::ErrorStatus KxDbField::setData(const KxString& name, const KxValue& value) {
  const Kstx::ErrorStatus status = beginChange();
  if (status != Kstx::eOk) return status;
  // An entry of the same name is overwritten, so each name added here occurs once.
  for (KxDbFieldData& data : data_) {
    if (!(data.name == name)) continue;
    data.value = value;
    return Kstx::eOk;
  }
  data_.append({name, value});
  return Kstx::eOk;
}

Kstx::ErrorStatus KxDbField::getChild(int index, KxDbField*& child, KxDb::OpenMode mode) const {
  // Cleared first, so that a bad index does not leave an old pointer with the caller. On success
  // the child comes open in the given mode.
  child = nullptr;
  if (index < 0 || index >= children_.length()) return Kstx::eOutOfRange;
  return kxdbOpenObject(child, children_[index], mode);
}

Kstx::ErrorStatus KxDbField::addChild(KxDbField* child) {
  if (!child) return Kstx::eNullPtr;
  if (!database()) return Kstx::eNotInDatabase;
  Kstx::ErrorStatus status = beginChange();
  // The child must be resident before it is appended, because the list keeps its object id. Code
  // and result of this field stay untouched.
  if (status == Kstx::eOk) status = makeResident(database(), child, objectId());
  if (status == Kstx::eOk) children_.append(child->objectId());
  return status;
}

KxArray<KxDbObjectId> KxDbField::childIds() const {
  KxArray<KxDbObjectId> ids;
  for (const KxDbObjectId& id : children_) ids.append(id);
  return ids;
}

KxString kxdbGetTextFieldRawCode(const KxDbField* textField) {
  return textField ? textField->getFieldCode() : KxString();
}

KxDbField* kxdbConvertField(const KxDbField* field) {
  // The copy is made for the scratch drawing, and release hands it to the caller as a plain
  // pointer.
  return field ? copyField(*field, &Host::current().drawings.scratch(), {}).release() : nullptr;
}

Kstx::ErrorStatus kxdbSetContentsWithFields(KxDbObject* text, const KxString& contents,
                                            const KxArray<KxDbField*>& fields) {
  // Multiline text handles its own fields; the other kinds are served here.
  if (KxDbMText* mtext = KxDbMText::cast(text)) return mtext->setContents(contents, fields);
  if (KxDbDimension* dimension = KxDbDimension::cast(text); dimension && dimension->isWriteEnabled()) {
    dropFields(setTextFields(*dimension, contents, fields));
    return dimension->setDimensionText(withFieldValues(*textFieldOf(*dimension)));
  }
  KxDbText* line = KxDbText::cast(text);
  const Kstx::ErrorStatus status = !line                    ? Kstx::eNotThatKindOfClass
                                   : line->isWriteEnabled() ? Kstx::eOk
                                                            : Kstx::eNotOpenForWrite;
  if (status != Kstx::eOk) {
    // The fields passed in are closed on this way out too, so the caller must not go on using them
    // as open.
    closeFields(fields);
    return status;
  }
  // The fields go in before the string is set, because the string is made from their values. The
  // earlier fields, which setTextFields returns, are dropped.
  dropFields(setTextFields(*line, contents, fields));
  return line->setTextString(withFieldValues(*textFieldOf(*line)));
}
