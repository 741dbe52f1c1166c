#include "kxdb/field.h"

#include <algorithm>

#include "host/host.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/fields/field_code.h"
#include "host/kxdb/fields/field_evaluators.h"
#include "host/kxdb/fields/field_following.h"
#include "host/kxdb/fields/field_references.h"
#include "host/kxdb/fields/formula_fields.h"
#include "host/kxdb/fields/living_fields.h"
#include "host/kxdb/fields/lost_results.h"
#include "host/kxdb/fields/text_field.h"
#include "host/kxdb/number_signs.h"
#include "kxdb/database.h"
#include "kxdb/dimension.h"
#include "kxdb/leader.h"
#include "kxdb/mtext.h"
#include "kxdb/table.h"
#include "kxdb/text.h"

KxDbField::KxDbField() { addLivingField(*this); }
KxDbField::~KxDbField() { removeLivingField(*this); }

KxDbField* KxDbField::clone() const { return static_cast<KxDbField*>(KxDbObject::clone()); }

KxString KxDbField::getFieldCode(int flags) const {
  if (!(flags & kEvaluatedText)) return withReferences(code_, references_);
  return isText_ ? withFieldValues(*this) : value_;
}

Kstx::ErrorStatus KxDbField::setFieldCode(const KxString& code, int flags,
                                          const KxArray<KxDbField*>* children) {
  if (children && !database()) return Kstx::eNotInDatabase;
  const Kstx::ErrorStatus status = beginChange();
  if (status != Kstx::eOk) return status;
  if (!(getFieldCode() == code)) result_ = {};
  code_ = takeReferences(code, references_);
  state_ &= ~kEvaluated;
  isText_ = flags & kTextField;
  if (!children) return status;
  const KxArray<KxDbObjectId> earlier = childIds(), now = asChildrenOf(*this, *children);
  children_.removeAll();
  for (const KxDbObjectId& child : now) children_.append(child);
  dropFields(earlier);
  return status;
}

Kstx::ErrorStatus KxDbField::rewriteCode(const KxString& code) {
  const Kstx::ErrorStatus status = beginChange();
  if (status == Kstx::eOk) code_ = takeReferences(code, references_);
  return status;
}

void KxDbField::meanSameObjects(const KxDbField& source) {
  const Drawings& drawings = Host::current().drawings;
  const auto mean = [&](KxDbFieldReference& now, const KxDbFieldReference& before) {
    if (!now.id.isNull()) return;
    if (!before.id.isNull()) now.remembered = drawings.remembered(before.id);
    const KxDbObjectId meant = drawings.meant(now.remembered);
    if (meant.database() == database()) now = {meant};
  };
  for (auto list : {&KxDbField::references_, &KxDbField::objectIds_})
    for (int i = 0; i < (this->*list).length() && i < (source.*list).length(); ++i)
      mean((this->*list)[i], (source.*list)[i]);
}

Kstx::ErrorStatus KxDbField::nameInstead(KxDbObjectId before, KxDbObjectId now) {
  const Kstx::ErrorStatus status = beginChange();
  if (status != Kstx::eOk) return status;
  for (auto* list : {&references_, &objectIds_})
    for (KxDbFieldReference& reference : *list)
      if (reference.id == before) reference = {now};
  for (KxDbFieldData& data : data_)
    if (const auto* id = data.value.get<KxDbSoftPointerId>(); id && *id == before)
      data.value = KxDbSoftPointerId(now);
  return status;
}

KxString KxDbField::getFormat() const { return FieldCode(code_.view()).format(); }

Kstx::ErrorStatus KxDbField::setFormat(const KxString& format) {
  const Kstx::ErrorStatus status = beginChange();
  if (status != Kstx::eOk) return status;
  const FieldCode parts(code_.view());
  std::wstring code(code_.view());
  const std::wstring clause = format.isEmpty() ? L"" : text::format(L" \\f \"%s\"", format);
  code.replace(parts.clausePlace, parts.clause.size(), clause);
  code_ = code;
  return status;
}

KxString KxDbField::evaluatorId() const {
  return isText_ ? std::wstring_view() : FieldCode(code_.view()).evaluator;
}

namespace {

// A sum of prices or parts stays one in a drawing of feet and inches, whatever is typed beside it.
KxString formatOfText(const KxDbField& field, const KxValue& value) {
  const bool isPlain =
      value.get<double>() && value.unitType() == KxValue::kNoUnit && field.evaluatorId() == kFormulaEvaluator;
  const bool isInTable = isPlain && tableOfFormula(field).objectClass() == KxDbTable::desc();
  return isInTable ? formatOr(L"%lu2", value) : value.getFormat();
}

}  // namespace

bool KxDbField::takeResult(const KxValue& value) {
  const KxString text = value.format(formatOfText(*this, value));
  if (state_ & kEvaluated && result_ == value && value_ == text) return false;
  result_ = value;
  value_ = text;
  state_ |= kEvaluated;
  if (database()) {
    ++database()->state().fieldLooks;
    noteResult(*this);
  }
  return true;
}

// The next update also looks at whoever reads a field that it works out.
Kstx::ErrorStatus KxDbField::evaluate(int context, KxDbDatabase* drawing) {
  const Kstx::ErrorStatus status = [&] {
    const ResultsKept kept(database());
    return beginChange();
  }();
  if (status != Kstx::eOk) return status;
  for (const KxDbObjectId& id : children_)
    if (const KxDbObjectPointer<KxDbField> child(id, KxDb::kForWrite); child)
      child->evaluate(context, drawing);
  if (isText_) return status;
  const bool isDue = !database() || database()->state().results.isDue(*this);
  const FieldResult found = Host::current().fieldEvaluators.evaluate(*this, drawing);
  if (takeResult(found.value) && !isDue) database()->state().results.noteChange(*this);
  return found.status;
}

Kstx::ErrorStatus KxDbField::postInDatabase(KxDbDatabase* database) {
  return database ? makeResident(database, this, {}) : Kstx::eNullPtr;
}

Kstx::ErrorStatus KxDbField::setInObject(KxDbObject* object, const KxString& key) {
  if (!object) return Kstx::eNullPtr;
  if (!(key == L"TEXT")) return Kstx::eInvalidKey;
  KxDbDatabase* home = object->database() ? object->database() : &Host::current().drawings.scratch();
  if (objectId().isNull()) makeResident(home, this, object->objectId());
  if (database() != home) return Kstx::eWrongDatabase;
  if (!object->isWriteEnabled()) return Kstx::eNotOpenForWrite;
  setOwnerId(object->objectId());
  dropFields({exchangeTextField(*object, objectId())});
  return Kstx::eOk;
}

std::optional<KxValue> KxDbField::getData(const KxString& name) const {
  if (const auto said = dataInCode(getFieldCode().view(), name)) return said;
  const auto found =
      std::find_if(data_.begin(), data_.end(), [&](const KxDbFieldData& data) { return data.name == name; });
  if (found == data_.end()) return std::nullopt;
  // The code of a copy goes on naming an object that didn't come along.
  const auto* id = found->value.get<KxDbSoftPointerId>();
  const bool isNamed = id && id->isNull() && !references_.isEmpty() && references_[0].id.isValid();
  return isNamed ? KxValue(references_[0].id) : found->value;
}

Kstx::ErrorStatus KxDbField::setData(const KxString& name, const KxValue& value) {
  const Kstx::ErrorStatus status = beginChange();
  if (status != Kstx::eOk) return status;
  for (KxDbFieldData& data : data_) {
    if (!(data.name == name)) continue;
    data.value = value;
    return Kstx::eOk;
  }
  data_.append({name, value});
  return Kstx::eOk;
}

Kstx::ErrorStatus KxDbField::getChild(int index, KxDbField*& child, KxDb::OpenMode mode) const {
  child = nullptr;
  if (index < 0 || index >= children_.length()) return Kstx::eOutOfRange;
  return kxdbOpenObject(child, children_[index], mode);
}

Kstx::ErrorStatus KxDbField::addChild(KxDbField* child) {
  if (!child) return Kstx::eNullPtr;
  if (!database()) return Kstx::eNotInDatabase;
  Kstx::ErrorStatus status = beginChange();
  if (status == Kstx::eOk) status = makeResident(database(), child, objectId());
  if (status == Kstx::eOk) children_.append(child->objectId());
  return status;
}

KxArray<KxDbObjectId> KxDbField::childIds() const {
  KxArray<KxDbObjectId> ids;
  for (const KxDbObjectId& id : children_) ids.append(id);
  return ids;
}

Kstx::ErrorStatus kxdbSetFieldState(KxDbField* field, int state) {
  if (!field) return Kstx::eNullPtr;
  const ResultsKept kept(field->database());
  return field->change(field->state_, state);
}

Kstx::ErrorStatus kxdbClearFieldData(KxDbField* field) {
  const Kstx::ErrorStatus status = kxdbSetFieldObjectIds(field, KxArray<KxDbObjectId>());
  if (status == Kstx::eOk) field->data_.removeAll();
  return status;
}

Kstx::ErrorStatus kxdbSetFieldObjectIds(KxDbField* field, const KxArray<KxDbObjectId>& ids) {
  if (!field) return Kstx::eNullPtr;
  const Kstx::ErrorStatus status = field->beginChange();
  if (status != Kstx::eOk) return status;
  field->objectIds_.removeAll();
  for (const KxDbObjectId& id : ids) field->objectIds_.append({id});
  return status;
}

KxArray<KxDbObjectId> kxdbGetFieldObjectIds(const KxDbField* field) {
  KxArray<KxDbObjectId> ids;
  if (!field) return ids;
  for (const auto* list : {&field->objectIds_, &field->references_})
    for (const KxDbFieldReference& reference : *list)
      if (!ids.contains(reference.id)) ids.append(reference.id);
  return ids;
}

bool getPairIndexInCode(const KxString& text, int& start, int& end, int from) {
  constexpr std::wstring_view kPlaceholders[] = {L"%<\\_FldPtr", L"%<\\_FldIdx", L"%<\\_ObjId"};
  const std::wstring_view code = text.view();
  std::vector<std::size_t> open;
  for (std::size_t i = static_cast<std::size_t>(std::max(from, 0)); i + 1 < code.size(); ++i) {
    if (code.substr(i).starts_with(L"%<")) {
      open.push_back(i++);
    } else if (code.substr(i).starts_with(L">%") && !open.empty()) {
      const std::size_t first = open.back();
      open.pop_back();
      ++i;
      const auto leads = [&](std::wstring_view word) { return code.substr(first).starts_with(word); };
      if (std::any_of(std::begin(kPlaceholders), std::end(kPlaceholders), leads)) continue;
      start = static_cast<int>(first);
      end = static_cast<int>(i);
      return true;
    }
  }
  return false;
}

KxString kxdbGetTextFieldRawCode(const KxDbField* textField) {
  return textField ? textField->getFieldCode() : KxString();
}

KxDbField* kxdbConvertField(const KxDbField* field) {
  return field ? copyField(*field, &Host::current().drawings.scratch(), {}).release() : nullptr;
}

Kstx::ErrorStatus kxdbSetContentsWithFields(KxDbObject* text, const KxString& contents,
                                            const KxArray<KxDbField*>& fields) {
  if (KxDbMText* mtext = KxDbMText::cast(text)) return mtext->setContents(contents, fields);
  const bool isText = text && (text->isKindOf(KxDbText::desc()) || text->isKindOf(KxDbDimension::desc()) ||
                               text->isKindOf(KxDbMLeader::desc()));
  const Kstx::ErrorStatus status = !isText                  ? Kstx::eNotThatKindOfClass
                                   : text->isWriteEnabled() ? Kstx::eOk
                                                            : Kstx::eNotOpenForWrite;
  if (status != Kstx::eOk) {
    closeFields(fields);
    return status;
  }
  dropFields(setTextFields(*text, contents, fields));
  return copyFieldValues(*text);
}
