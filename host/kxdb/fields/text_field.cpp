/*
 * Looks after the fields within texts. An object has one outer field under TEXT, whose code names
 * its children by number in placeholders such as %<\_FldIdx 0>%. Fields in the scratch database
 * are copied when they are to belong to a drawing. Putting new fields in place and dropping the
 * earlier ones are separate steps, in that order, because dropping passes over whatever is open or
 * still held by a living parent.
 */
#include "host/kxdb/fields/text_field.h"

#include <algorithm>
#include <set>

#include "host/host.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/fields/placeholders.h"
#include "host/kxdb/file/object_record.h"
#include "host/text/escaped_text.h"
#include "kxdb/database.h"

bool isScratch(const KxDbObjectId& id) { return id.database() == &Host::current().drawings.scratch(); }

namespace {

// Drops fields with all that is below them. The children of the owner last asked about are kept,
// so a row of siblings needs one look at it.
class FieldDropping {
 public:
  void drop(KxDbObjectId id) {
    const auto* field = liveObject<KxDbField>(id);
    if (!field || findSlot(id)->isOpen() || isHeld(*field)) return;
    // Read before the field goes, as it may be destroyed below. The children follow after their
    // parent, since isHeld would keep them while it lives.
    const KxArray<KxDbObjectId> children = field->childIds();
    if (isScratch(id)) {
      // A scratch field leaves the list of objects and is then discarded for good; one in a
      // drawing is only erased.
      id.database()->state().objects.erase(id.handle());
      discardObject(id);
    } else {
      KxDbObjectPointer<KxDbField>(id, KxDb::kForWrite)->erase();
    }
    for (const KxDbObjectId& child : children) drop(child);
  }

 private:
  // Fields that go together mostly have the same owner.
  bool isHeld(const KxDbField& field) {
    const auto* owner = liveObject<KxDbField>(field.ownerId());
    if (!owner) return false;
    if (owner_ != field.ownerId()) {
      const KxArray<KxDbObjectId> children = owner->childIds();
      owner_ = field.ownerId();
      held_ = {children.begin(), children.end()};
    }
    return held_.contains(field.objectId());
  }

  KxDbObjectId owner_;
  std::set<KxDbObjectId> held_;
};

}  // namespace

KxDbObjectPointer<KxDbField> copyField(const KxDbField& source, KxDbDatabase* database, KxDbObjectId owner) {
  KxDbObjectPointer<KxDbField> copy(new KxDbField);
  // The copy needs an id before its children are copied, because they take it as their owner.
  makeResident(database, copy.get(), owner);
  ObjectRecord fields(source);
  fields.translate([&](const StoredId& reference) -> KxDbObjectId {
    // Only fields that the source owns are copied, at any depth. Other references keep their ids,
    // and an owned one that is no live field becomes null.
    if (reference.kind != KxDbReference::HardOwner) return reference.id;
    const auto* child = liveObject<KxDbField>(reference.id);
    return child ? copyField(*child, database, copy->objectId())->objectId() : KxDbObjectId();
  });
  fields.writeTo(*copy);
  // The record written above brings the source's owner along, so the new owner is set after it.
  copy->setOwnerId(owner);
  return copy;
}

KxString withFieldValues(const KxDbField& field, std::wstring (*spelling)(std::wstring_view)) {
  const KxString code = field.getFieldCode();
  const KxArray<KxDbObjectId> children = field.childIds();
  std::wstring text;
  std::size_t inserted = 0;
  for (std::wstring_view rest = code.view(); !rest.empty();) {
    const FieldPlaceholder place = leadingPlaceholder(rest);
    const auto* child = place.length > 0 && place.child < children.length()
                            ? liveObject<KxDbField>(children[place.child])
                            : nullptr;
    // With 25 as the value of child 0, "Area %<\_FldIdx 0>% m" becomes "Area 25 m". A placeholder
    // without a live child stays in the text, character by character. The limit is tested before
    // each value, so the one that crosses it is still whole, and later ones are left out.
    if (!child) {
      text += rest[0];
    } else if (inserted <= kMostFieldValues) {
      const KxString value = child->getFieldCode(KxDbField::kEvaluatedText);
      inserted += value.view().size();
      text += spelling ? spelling(value.view()) : std::wstring(value.view());
    }
    rest.remove_prefix(child ? place.length : 1);
  }
  return text;
}

KxString shownText(const KxDbField& field) {
  return withFieldValues(field, [](std::wstring_view value) {
    return value.empty() ? std::wstring(kEmptyField) : std::wstring(value);
  });
}

std::wstring fieldValueInContents(std::wstring_view value) {
  return value.empty() ? kEmptyField : escapedForContents(value);
}

const KxDbField* outermostField(const KxDbField& field) {
  constexpr int kDeepest = 100'000;  // a damaged drawing may lead back to where it began
  const KxDbField* outermost = &field;
  for (int i = 0; i < kDeepest; ++i) {
    const auto* above = liveObject<KxDbField>(outermost->ownerId());
    if (!above) return outermost;
    outermost = above;
  }
  return nullptr;
}

KxDbObjectId objectWithField(const KxDbField& field) {
  const KxDbField* outermost = outermostField(field);
  return outermost ? outermost->ownerId() : KxDbObjectId();
}

namespace {

// Whether both are the same but for their place, with all that they hold.
bool isAlike(const KxDbField& one, const KxDbField& other) {
  const std::vector<StoredValue> values = ObjectRecord(one).values, others = ObjectRecord(other).values;
  return std::equal(values.begin(), values.end(), others.begin(), others.end(),
                    [&](const StoredValue& a, const StoredValue& b) {
                      const auto* id = std::get_if<StoredId>(&a);
                      const auto* otherId = std::get_if<StoredId>(&b);
                      if (a == b || !id || !otherId) return a == b;
                      // Owners may differ, as each field stands under its own parent. Owned
                      // children are compared by what they hold, since their ids differ too.
                      if (id->id == one.ownerId() && otherId->id == other.ownerId()) return true;
                      const auto* child = liveObject<KxDbField>(id->id);
                      const auto* otherChild = liveObject<KxDbField>(otherId->id);
                      return id->kind == KxDbReference::HardOwner && otherId->kind == id->kind && child &&
                             otherChild && isAlike(*child, *otherChild);
                    });
}

KxDbObjectId asChildOf(const KxDbField& parent, KxDbField& field) {
  KxDbDatabase* database = parent.database();
  const KxDbObjectId owner = parent.objectId();
  // If makeResident takes the field in, nothing more is needed. Otherwise it is moved when it is
  // free and in the same database, and copied when not.
  if (makeResident(database, &field, owner) == Kstx::eOk) return field.objectId();
  // Free means open for writing and owned by this parent or by something erased; a field that
  // another owner still has is not taken from it.
  const bool isFree = field.isWriteEnabled() && (field.ownerId() == owner || field.ownerId().isErased());
  if (isFree && field.database() == database) {
    field.setOwnerId(owner);
    return field.objectId();
  }
  const KxDbObjectId copy = copyField(field, database, owner)->objectId();
  if (isFree && !isScratch(field.objectId())) field.erase();
  return copy;
}

}  // namespace

KxArray<KxDbObjectId> asChildrenOf(const KxDbField& parent, const KxArray<KxDbField*>& fields) {
  const bool isEdited = isScratch(parent.objectId());
  const KxArray<KxDbObjectId> present = parent.childIds();
  const int shorter = std::min(present.length(), fields.length()), more = present.length() - fields.length();
  // A scratch field that holds the same as the present child counts as unchanged, so that child
  // keeps its id.
  const auto stays = [&](int i, int place) {
    const auto* child = liveObject<KxDbField>(present[place]);
    return child && (child == fields[i] || (isScratch(fields[i]->objectId()) && isAlike(*child, *fields[i])));
  };
  // Unchanged children at both ends are kept. If the third of five is taken out, more is 1 and
  // both first and last stop at 2, so the result is present 0, 1, 3 and 4. The test of last + more
  // against first keeps both ends from claiming the same child.
  int first = 0, last = fields.length();
  // While a text is edited, each of its fields is the one that the editor has open.
  while (!isEdited && first < shorter && stays(first, first)) ++first;
  while (!isEdited && last > first && last + more > first && stays(last - 1, last - 1 + more)) --last;
  KxArray<KxDbObjectId> children;
  for (int i = 0; i < fields.length(); ++i)
    children.append(i < first ? present[i] : i >= last ? present[i + more] : asChildOf(parent, *fields[i]));
  return children;
}

KxDbObjectId exchangeTextField(KxDbObject& object, KxDbObjectId field) {
  KxDbObjectId earlier;
  object.getField(L"TEXT", earlier);
  // The earlier field is only detached; dropping it is left to the caller, who gets its id.
  if (earlier != field) ObjectAccess::setTextField(object, field);
  return earlier;
}

const KxDbField* textFieldOf(const KxDbObject& object) {
  KxDbObjectId id;
  return object.getField(L"TEXT", id) == Kstx::eOk ? liveObject<KxDbField>(id) : nullptr;
}

std::vector<std::wstring> fieldValuesOf(const KxDbObject& object) {
  std::vector<std::wstring> values;
  const KxDbField* text = textFieldOf(object);
  if (!text) return values;
  for (const KxDbObjectId& id : text->childIds()) {
    const auto* child = liveObject<KxDbField>(id);
    // A missing child gives an empty value, so that places in the list go on matching the numbers
    // in placeholders.
    values.emplace_back(child ? child->getFieldCode(KxDbField::kEvaluatedText).view() : std::wstring_view());
  }
  return values;
}

void closeFields(const KxArray<KxDbField*>& fields) {
  // The set sees to it that a field given twice is closed once.
  for (KxDbField* field : std::set(fields.begin(), fields.end())) KxDbObjectPointer<KxDbField>(field).close();
}

KxArray<KxDbObjectId> setTextFields(KxDbObject& object, const KxString& text,
                                    const KxArray<KxDbField*>& fields) {
  KxArray<KxDbObjectId> earlier;
  KxDbObjectId id;
  KxDbObjectPointer<KxDbField> field;
  if (object.getField(L"TEXT", id) == Kstx::eOk) field = KxDbObjectPointer<KxDbField>(id, KxDb::kForWrite);
  if (field) {
    earlier = field->childIds();
  } else {
    field = KxDbObjectPointer<KxDbField>(new KxDbField);
    field->setInObject(&object, L"TEXT");
  }
  field->setFieldCode(text, KxDbField::kFieldCode | KxDbField::kTextField, &fields);
  // The given fields are listed too, as one that was not taken in itself may be left over. The
  // list can go to dropFields whole, which passes over those that are held.
  for (const KxDbField* given : fields) earlier.append(given->objectId());
  closeFields(fields);
  return earlier;
}

void copyTextFields(const KxDbObject& from, KxDbObject& to) {
  const KxDbField* field = textFieldOf(from);
  if (!field) return;
  KxArray<KxDbField*> copies;
  for (const KxDbObjectId& id : field->childIds()) {
    const auto* child = liveObject<KxDbField>(id);
    // A new field fills the place of a missing child, so the numbers in the code still fit.
    copies.append(child ? kxdbConvertField(child) : new KxDbField);
  }
  kxdbSetContentsWithFields(&to, kxdbGetTextFieldRawCode(field), copies);
  if (const KxDbField* copy = textFieldOf(to); copy && !isScratch(copy->objectId()))
    KxDbObjectPointer<KxDbField>(copy->objectId(), KxDb::kForWrite)->evaluate();
}

void dropFields(const KxArray<KxDbObjectId>& ids) {
  FieldDropping dropping;
  for (const KxDbObjectId& id : ids) dropping.drop(id);
}

void dropOwnFields(KxDbObjectId textField) {
  if (textField.database() && isScratch(textField)) dropFields({textField});
}

void bringTextField(KxDbObject& object) {
  KxDbObjectId id;
  if (object.getField(L"TEXT", id) != Kstx::eOk || id.database() == object.database()) return;
  const auto& field = *liveObject<KxDbField>(id);
  // The copy is made and put in place before the earlier field is dropped, since it is made from
  // that one.
  dropFields({exchangeTextField(object, copyField(field, object.database(), object.objectId())->objectId())});
}
