#include <algorithm>
#include <utility>

#include "host/host.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/fields/field_evaluators.h"
#include "host/kxdb/fields/formula_fields.h"
#include "host/kxdb/fields/object_fields.h"
#include "host/kxdb/fields/text_field.h"
#include "host/kxdb/settings.h"
#include "kxdb/database.h"
#include "kxdb/table.h"

namespace {

constexpr int kOnDemand = 32;
constexpr int kMostSteps = 100;

// Whether it follows from what other texts and cells show.
bool takesUpOthers(KxDbObjectId id) {
  const auto* field = liveObject<KxDbField>(id);
  if (!field) return false;
  const KxArray<KxDbObjectId> children = field->childIds();
  return readsTexts(*field) || std::any_of(children.begin(), children.end(), takesUpOthers);
}

// Leaves a field alone that still says the same, so that looking doesn't change the drawing. Answers
// whether anything did change.
bool update(KxDbObjectId id, int occasion) {
  const auto* field = liveObject<KxDbField>(id);
  if (!field) return false;
  bool changed = false;
  for (const KxDbObjectId& child : field->childIds()) changed |= update(child, occasion);
  const bool isTextAroundFields = field->evaluatorId().isEmpty();  // which follows them by itself
  if (isTextAroundFields || !(field->evaluationOption() & occasion)) return changed;
  const KxValue value = Host::current().fieldEvaluators.evaluate(*field).value;
  if (field->state() & KxDbField::kEvaluated &&
      field->getFieldCode(KxDbField::kEvaluatedText) == value.format())
    return changed;
  const KxDbObjectPointer<KxDbField> open(id, KxDb::kForWrite);
  if (open) open->evaluate();
  return changed || open;
}

// Keeps the text open whose fields are worked out one after the other, so that it follows them once.
class FollowingText {
 public:
  void isWith(KxDbObjectId field) {
    const auto* found = liveObject<KxDbField>(field);
    const KxDbObjectId owner = found ? found->ownerId() : KxDbObjectId();
    if (std::exchange(owner_, owner) == owner) return;
    open_.close();
    if (liveObject<KxDbField>(owner)) open_ = KxDbObjectPointer<KxDbField>(owner, KxDb::kForWrite);
  }

 private:
  KxDbObjectId owner_;
  KxDbObjectPointer<KxDbField> open_;
};

// Answers whether anything changed.
bool updateAll(const std::vector<KxDbObjectId>& fields, int occasion) {
  FollowingText text;
  bool changed = false;
  for (const KxDbObjectId& field : fields) {
    text.isWith(field);
    changed |= update(field, occasion);
  }
  return changed;
}

// The fields of its text, or of its cells.
KxArray<KxDbObjectId> fieldsOf(const KxDbObject& object) {
  KxArray<KxDbObjectId> fields;
  if (const KxDbField* text = textFieldOf(object)) fields = text->childIds();
  if (object.isKindOf(KxDbTable::desc()))
    for (const KxDbTableCell& cell : static_cast<const KxDbTable&>(object).cells())
      for (const KxDbCellContent& content : cell.contents) fields.append(content.field);
  return fields;
}

// They may follow from one another in any order, or in a ring that never rests.
void updateInOrder(const KxArray<KxDbObjectId>& fields, int occasion) {
  std::vector<KxDbObjectId> first, followers;
  for (const KxDbObjectId& field : fields) (takesUpOthers(field) ? followers : first).push_back(field);
  updateAll(first, occasion);
  for (int times = 0; times < kMostSteps && updateAll(followers, occasion); ++times)
    std::reverse(followers.begin(), followers.end());
}

}  // namespace

Kstx::ErrorStatus vrdbEvaluateFields(KxDbDatabase* database, int occasion, bool) {
  if (!database) return Kstx::eNoDatabase;
  if (occasion != kOnDemand && !(integerSetting(L"FIELDEVAL") & occasion)) return Kstx::eOk;
  KxArray<KxDbObjectId> fields;
  for (const auto& [handle, id] : database->state().objects)
    if (const auto* object = liveObject<KxDbObject>(id)) fields.append(fieldsOf(*object));
  updateInOrder(fields, occasion);
  return Kstx::eOk;
}

void kxdbEvaluateFieldWidthSub(KxDbObjectId field) { update(field, kOnDemand); }

void kxdbEvaluateTableFields(const KxDbTable& table) { updateInOrder(fieldsOf(table), kOnDemand); }
