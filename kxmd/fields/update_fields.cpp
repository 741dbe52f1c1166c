/*
 * Updates the fields in a set of objects and reports how many were found and updated. For each
 * object, FieldUpdate collects the text fields, including those in tables, attributes and nested
 * blocks, and evaluates their children at once. Children that depend on other texts are put aside;
 * finish evaluates them when all objects are through, and then recomputes the tables. So finish
 * must be called once, after the last update, and the count is complete only then.
 */
#include "fields/update_fields.h"

#include <algorithm>
#include <set>
#include <vector>

#include "access/complain.h"
#include "access/local_message.h"
#include "access/owned.h"
#include "access/selected_objects.h"
#include "kxbase/status.h"
#include "kxcore/print.h"
#include "kxcore/regeneration.h"
#include "kxdb/attribute.h"
#include "kxdb/block_reference.h"
#include "kxdb/field.h"
#include "kxdb/leader.h"
#include "kxdb/table.h"

namespace {

enum RegenerationKind { kLeaderStyles = 9, kBlocks = 11 };

FieldCount& operator+=(FieldCount& count, const FieldCount& more) {
  count.found += more.found;
  count.updated += more.updated;
  return count;
}

// The innermost first.
FieldCount updateFieldTree(KxDbField& field) {
  // Children are evaluated before their parent, whose result may use theirs. Each level counts
  // itself, so a field with two plain children adds 3 to found, and to updated only those that
  // evaluate without an error.
  FieldCount count;
  for (int i = 0; i < field.childCount(); ++i) {
    KxDbField* child = nullptr;
    field.getChild(i, child, KxDb::kForWrite);
    if (const KxDbObjectPointer<KxDbField> opened(child); opened) count += updateFieldTree(*opened);
  }
  // Clears just this one flag before evaluating, so that the field no longer counts as evaluated;
  // the other state bits stay.
  kxdbSetFieldState(&field, field.state() & ~KxDbField::kEvaluated);
  ++count.found;
  if (field.evaluate() == Kstx::eOk) ++count.updated;
  return count;
}

// Whether it follows from what other texts and cells show.
bool takesUpOthers(const KxDbField& field) {
  // One such field anywhere in the tree is enough to hold back the whole tree.
  if (field.getFieldCode().find(L").TextString") >= 0 || field.evaluatorId() == L"AcExpr") return true;
  for (int i = 0; i < field.childCount(); ++i) {
    KxDbField* child = nullptr;
    field.getChild(i, child);
    if (const KxDbObjectPointer<KxDbField> opened(child); opened && takesUpOthers(*opened)) return true;
  }
  return false;
}

class FieldUpdate {
 public:
  void update(KxDbObjectId object) {
    // Only this list starts afresh for each object. Followers, tables and visited blocks carry on
    // over the whole run.
    textFields_.clear();
    collectTextFields(object, true);
    for (const KxDbObjectId& id : textFields_) updateChildren(id);
    if (const KxDbObjectPointer<KxDbMLeader> leader(object); leader) {
      shownBy_.append(leader->mleaderStyle());
      kxedPostRegen(kLeaderStyles, shownBy_);
      shownBy_.removeAll();
    }
  }

  void finish() {
    // Followers go before the tables, so that recomputing a table already meets their final texts.
    count += updateFollowers();
    for (const KxDbObjectId& id : tables_)
      if (const KxDbObjectPointer<KxDbTable> table(id, KxDb::kForWrite); table) table->recompute(true);
    if (!shownBy_.isEmpty()) kxedPostRegen(kBlocks, shownBy_);
  }

  FieldCount count;

 private:
  // They may follow from one another in any order, or in a ring that never rests.
  FieldCount updateFollowers() {
    constexpr int kMostSteps = 100;
    FieldCount last;
    bool changed = !followers_.empty();
    for (int times = 0; changed && times < kMostSteps; ++times) {
      // Only the last pass is counted, or each repetition would count the same fields again: three
      // followers without children count as 3, however many passes they need.
      last = {};
      changed = false;
      for (const KxDbObjectId& id : followers_) {
        const KxDbObjectPointer<KxDbField> field(id, KxDb::kForWrite);
        if (!field) continue;
        const KxString before = field->getFieldCode(KxDbField::kEvaluatedText);
        last += updateFieldTree(*field);
        // A pass that leaves every text as it was ends the loop.
        changed = changed || !(field->getFieldCode(KxDbField::kEvaluatedText) == before);
      }
      // Going back and forth settles chains in either direction quickly. If A shows B and B shows
      // C, the first pass in the order A, B, C brings only C up to date; the second, C, B, A,
      // settles all, and the third finds no change.
      std::reverse(followers_.begin(), followers_.end());
    }
    return last;
  }

  // The text field itself is neither evaluated nor counted here; it serves as the container of the
  // children.
  void updateChildren(KxDbObjectId textField) {
    const KxDbObjectPointer<KxDbField> field(textField, KxDb::kForWrite);
    for (int i = 0; field && i < field->childCount(); ++i) {
      KxDbField* child = nullptr;
      field->getChild(i, child, KxDb::kForWrite);
      const KxDbObjectPointer<KxDbField> opened(child);
      if (!opened) continue;
      if (takesUpOthers(*opened))
        followers_.push_back(opened->objectId());
      else
        count += updateFieldTree(*opened);
    }
  }

  void collectTextFields(KxDbObjectId id, bool isSelected) {
    const KxDbObjectPointer<KxDbObject> object(id);
    if (!object) return;
    KxDbObjectId own;
    if (object->getField(L"TEXT", own) == Kstx::eOk) append(own);
    if (const KxDbTable* table = KxDbTable::cast(object.get()))
      collectCells(*table);
    else if (const KxDbBlockReference* reference = KxDbBlockReference::cast(object.get()))
      collectBlock(*reference, isSelected);
  }

  void collectCells(const KxDbTable& table) {
    // Noted even if no cell holds a field, so each table reached is recomputed at the end.
    tables_.push_back(table.objectId());
    for (int row = 0; row < table.numRows(); ++row)
      for (int column = 0; column < table.numColumns(); ++column)
        for (int content = 0; content < table.numContents(row, column); ++content)
          if (table.contentType(row, column, content) == KxDb::kCellContentField)
            append(table.fieldId(row, column, content));
  }

  void collectBlock(const KxDbBlockReference& reference, bool isSelected) {
    const std::size_t before = textFields_.size();
    const KxDbObjectId block = reference.blockTableRecord();
    // Each block is entered once per run. This keeps its fields from being counted again for a
    // second reference.
    if (visitedBlocks_.insert(block).second)
      if (const KxDbObjectPointer<KxDbBlockTableRecord> record(block); record)
        for (const KxDbObjectId& entity : record->entityIds()) collectTextFields(entity, false);
    // Only a reference that was passed to update names its block here. Nested ones add to
    // textFields_, so their fields make the outer block qualify.
    if (isSelected && textFields_.size() > before) shownBy_.append(block);
    // Attributes belong to the single reference and not to the block, so they are read even when
    // the block was visited before.
    for (const KxDbObjectId& id : reference.attributeIds()) {
      const KxDbObjectPointer<KxDbAttribute> attribute(id);
      KxDbObjectId field;
      if (attribute && attribute->getField(L"TEXT", field) == Kstx::eOk) append(field);
    }
  }

  void append(KxDbObjectId field) {
    if (!field.isNull() && !field.isErased()) textFields_.push_back(field);
  }

  std::vector<KxDbObjectId> textFields_;  // of the object at hand
  std::vector<KxDbObjectId> followers_;
  std::vector<KxDbObjectId> tables_;
  std::set<KxDbObjectId> visitedBlocks_;
  KxArray<KxDbObjectId> shownBy_;  // what is to be drawn anew
};

}  // namespace

FieldCount updateFieldsOfObjects(const KxArray<KxDbObjectId>& objects) {
  FieldUpdate fields;
  for (const KxDbObjectId& id : objects) fields.update(id);
  fields.finish();
  return fields.count;
}

void cmdUpdatefield() {
  SelectionSet chosen;
  // A cancelled or empty selection ends the command without a message.
  if (kxedSSGet(L"_:L:C", nullptr, nullptr, nullptr, chosen.name) != RTNORM) return;
  const FieldCount count = updateFieldsOfObjects(objectsOf(chosen.name));
  kxutPrintf(messageText(31591, L"\n找到了 %d 个字段。"), count.found);
  const KxString updated = messageText(31592, L"\n更新了 %d 个字段。");
  // With 5 found and 3 updated the second message goes through complain; with 5 of 5, or none at
  // all, it is printed plainly.
  if (count.updated < count.found)
    complain(updated, count.updated);  // the others show what may have changed since
  else
    kxutPrintf(updated, count.updated);
}
