#include "host/kxdb/kept_parts.h"

#include <algorithm>
#include <memory>

#include "host/kxdb/drawings.h"
#include "host/kxdb/fields/text_field.h"
#include "host/kxdb/file/object_record.h"
#include "host/kxdb/id_set.h"
#include "kxdb/block.h"
#include "kxdb/block_reference.h"
#include "kxdb/database.h"

namespace {

const KxDbBlockTableRecord* blockOf(const KxDbObject& part) {
  const auto* reference = liveObject<KxDbBlockReference>(part.objectId());
  return reference ? liveObject<KxDbBlockTableRecord>(reference->blockTableRecord()) : nullptr;
}

// Names that the system has given differ in each drawing.
KxString shownBlock(const KxDbObject& part) {
  const auto* block = blockOf(part);
  return block && !block->getName().view().starts_with(L'*') ? block->getName() : KxString();
}

// Of a copy, since what follows a part doesn't belong to its looks. Ids differ in each drawing.
std::vector<StoredValue> looksOf(const KxDbObject& part) {
  const std::unique_ptr<KxDbObject> copy(part.clone());
  if (!copy) return {};
  std::vector<StoredValue> values = ObjectRecord(*copy).values;
  std::erase_if(values, [](const StoredValue& value) { return std::holds_alternative<StoredId>(value); });
  return values;
}

std::wstring codesOf(const KxDbField& field) {
  std::wstring codes(field.getFieldCode().view());
  for (const KxDbObjectId& id : field.childIds())
    if (const auto* child = liveObject<KxDbField>(id)) codes += codesOf(*child);
  return codes;
}

// With what the fields of its text ask for in place of what they found out where they stand.
std::vector<StoredValue> looksAnywhere(const KxDbObject& part) {
  std::vector<StoredValue> values = looksOf(part);
  const KxDbField* field = textFieldOf(part);
  if (!field) return values;
  for (StoredValue& value : values)
    if (const auto* text = std::get_if<KxString>(&value);
        text && (*text == shownText(*field) || *text == withFieldValues(*field, fieldValueInContents)))
      value = KxString(codesOf(*field));
  return values;
}

bool looksLike(const KxDbObject& one, const KxDbObject& other) {
  return one.isA() == other.isA() && shownBlock(one).compareNoCase(shownBlock(other).view()) == 0 &&
         (looksOf(one) == looksOf(other) || looksAnywhere(one) == looksAnywhere(other));
}

// Whether one may have become the other by being moved or stretched.
bool isLikeBuilt(const KxDbObject& one, const KxDbObject& other) {
  if (one.isA() != other.isA() || shownBlock(one).compareNoCase(shownBlock(other).view()) != 0) return false;
  const std::vector<StoredValue> values = looksOf(one), others = looksOf(other);
  return std::equal(values.begin(), values.end(), others.begin(), others.end(),
                    [](const StoredValue& a, const StoredValue& b) { return a.index() == b.index(); });
}

// Two states of one block, of which either may have got further parts. Others only have its name.
bool areStatesOfOne(const KxArray<KxDbObjectId>& parts, const KxArray<KxDbObjectId>& others) {
  return std::equal(parts.begin(), parts.begin() + std::min(parts.length(), others.length()), others.begin(),
                    [](KxDbObjectId part, KxDbObjectId other) {
                      return isLikeBuilt(*liveObject<KxDbEntity>(part), *liveObject<KxDbEntity>(other));
                    });
}

class BlockComparison {
 public:
  bool areSame(const KxDbBlockTableRecord& one, const KxDbBlockTableRecord& other) {
    if (!seen_.insert(one.objectId()).second) return true;
    return one.origin() == other.origin() && areSame(one.entityIds(), other.entityIds());
  }

 private:
  bool areSame(const KxArray<KxDbObjectId>& parts, const KxArray<KxDbObjectId>& others) {
    return std::equal(parts.begin(), parts.end(), others.begin(), others.end(),
                      [this](KxDbObjectId part, KxDbObjectId other) {
                        return areSame(*liveObject<KxDbEntity>(part), *liveObject<KxDbEntity>(other));
                      });
  }
  bool areSame(const KxDbEntity& part, const KxDbEntity& other) {
    if (!looksLike(part, other)) return false;
    const KxDbBlockTableRecord *block = blockOf(part), *otherBlock = blockOf(other);
    if (!block || !otherBlock) return !block && !otherBlock;
    return areSame(*block, *otherBlock) &&
           areSame(static_cast<const KxDbBlockReference&>(part).attributeIds(),
                   static_cast<const KxDbBlockReference&>(other).attributeIds());
  }

  IdSet seen_;
};

}  // namespace

bool showTheSame(const KxDbBlockTableRecord& one, const KxDbBlockTableRecord& other) {
  return BlockComparison().areSame(one, other);
}

KxDbObjectId samePartIn(const KxDbDatabase& other, KxDbObjectId id) {
  const auto* part = liveObject<KxDbEntity>(id);
  const auto* block = part ? liveObject<KxDbBlockTableRecord>(part->ownerId()) : nullptr;
  // A space, or a block that the system has named, is another one in each drawing.
  if (!block || block->getName().view().starts_with(L'*')) return {};
  const auto* blocks = liveObject<KxDbBlockTable>(other.symbolTableId(KxDbBlockTable::desc()));
  KxDbObjectId namesakeId;
  if (!blocks || blocks->getIdAt(block->getName(), namesakeId) != Kstx::eOk) return {};
  const auto* namesake = liveObject<KxDbBlockTableRecord>(namesakeId);
  const int place = block->entityIds().find(id);
  if (!namesake || place < 0 || place >= namesake->entityIds().length()) return {};
  const KxDbObjectId found = namesake->entityIds()[place];
  const auto* candidate = liveObject<KxDbEntity>(found);
  const bool isSame = candidate && (looksLike(*part, *candidate) ||
                                    areStatesOfOne(block->entityIds(), namesake->entityIds()));
  return isSame ? found : KxDbObjectId();
}
