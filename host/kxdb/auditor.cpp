/*
 * Goes through the objects of a drawing and reports hard pointers to erased objects, entities
 * without a layer and block references without a block. Each object passes the three checks in
 * turn, and a check opens it for writing only when there is something to mend and fixing is on.
 * Findings go to the reporter, if there is one, which gets the totals of the audit info at the
 * end.
 */
#include "host/kxdb/auditor.h"

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/file/object_record.h"
#include "host/kxdb/returned_objects.h"
#include "kxdb/block.h"
#include "kxdb/block_reference.h"
#include "kxdb/database.h"
#include "kxdb/entity.h"
#include "kxdb/symbol_table.h"
#include "kxdb/table.h"

KxDbAuditReporter::~KxDbAuditReporter() = default;
KxDbAuditor::~KxDbAuditor() = default;

void KxDbAuditImp::setFixErrors(KxDbAuditInfo& info, bool fix) { info.fixErrors_ = fix; }

// Errors count in any case, repairs only when fixing is on: three errors found in a mere check
// give 3 errors and 0 fixes.
void KxDbAuditImp::setLastInfo(KxDbAuditInfo& info, const KxDbAuditFinding&, int count) {
  info.errors_ += count;
  if (info.fixErrors_) info.fixes_ += count;
}

namespace {

// Gives the DXF name, or that of the class where there is none, with the handle in hexadecimal,
// such as LINE(2f).
KxString nameOf(const KxDbObject& object) {
  const wchar_t* kind = object.isA()->dxfName();
  return KxString().format(L"%s(%x)", kind ? kind : object.isA()->name(), object.objectId().handle());
}

bool isLost(const StoredValue& value) {
  const auto* reference = std::get_if<StoredId>(&value);
  // A null pointer refers to nothing and so loses nothing. References of other kinds may lead to
  // erased objects.
  return reference && reference->kind == KxDbReference::HardPointer && !reference->id.isNull() &&
         reference->id.isErased();
}

// The first record of the table that the lost one was in; none for other objects. No block shows what another
// one did, so that it has to come back itself.
KxDbObjectId substitute(KxDbObjectId lost) {
  const ObjectSlot* slot = findSlot(lost);
  // With the same id returned, the reference to the block stays as it is.
  if (slot && slot->object->isKindOf(KxDbBlockTableRecord::desc())) return lost;
  const auto* table = slot ? liveObject<KxDbSymbolTable>(slot->object->ownerId()) : nullptr;
  const KxArray<KxDbObjectId> records = table ? table->recordIds() : KxArray<KxDbObjectId>();
  return records.isEmpty() ? KxDbObjectId() : records[0];
}

// What a purged block held, for one, isn't in the drawing any more either.
bool isInDrawing(KxDbObjectId id) {
  constexpr int kDeepest = 1000;  // of owners in a damaged drawing
  // Climbs from owner to owner up to the null id above the topmost one. An owner that isn't live,
  // however far up, means no. Owners that form a circle end the climb after 1000 steps and count
  // as yes.
  for (int i = 0; i < kDeepest && !id.isNull(); ++i) {
    const auto* object = liveObject<KxDbObject>(id);
    if (!object) return false;
    id = object->ownerId();
  }
  return true;
}

// Names the replacement in a report; None stands for a null id and for objects that are no table
// records.
KxString recordName(KxDbObjectId id) {
  const ObjectSlot* slot = findSlot(id);
  const auto* record = slot ? KxDbSymbolTableRecord::cast(slot->object.get()) : nullptr;
  return record ? record->getName() : KxString(L"None");
}

}  // namespace

void Auditor::report(const KxDbAuditFinding& finding) const {
  if (reporter)
    reporter->reportFinding(finding.name, finding.value, finding.validation, finding.defaultValue);
}

// The object must be live, since the pointer is used untested; isInDrawing has made sure of it
// when auditDatabase calls.
void Auditor::checkReferences(KxDbObjectId id, bool fix) const {
  const auto* object = liveObject<KxDbObject>(id);
  // A copy of the members is mended, so that a mere check leaves the object itself untouched.
  ObjectRecord members(*object);
  bool found = false;
  for (StoredValue& value : members.values) {
    if (!isLost(value)) continue;
    KxDbObjectId& reference = std::get<StoredId>(value).id;
    const KxDbObjectId instead = substitute(reference);
    // Reported before the assignment below, as the text needs the handle of the lost object.
    report({nameOf(*object), KxString().format(L"Reference to %x", reference.handle()), L"Existing object",
            recordName(instead)});
    reference = instead;
    found = true;
  }
  if (!found || !fix) return;
  const KxDbObjectPointer<KxDbObject> open(id, KxDb::kForWrite);
  // A change by a setter, so that undo and reactors know of the others.
  if (!open || open->setOwnerId(open->ownerId()) != Kstx::eOk) return;
  members.writeTo(*open);
  bringBackUsed(*open);
}

void Auditor::checkLayer(KxDbObjectId id, bool fix) const {
  const auto* entity = liveObject<KxDbEntity>(id);
  if (!entity || !entity->layerId().isNull()) return;
  const KxDbObjectId instead = entity->database()->layerZero();
  report({nameOf(*entity), L"No layer", L"Existing layer", recordName(instead)});
  // Without fix the null id opens nothing, and the report is all that happens.
  const KxDbObjectPointer<KxDbEntity> open(fix ? id : KxDbObjectId(), KxDb::kForWrite);
  if (open) open->setLayer(instead);
}

// It shows nothing, unless it has attributes.
void Auditor::checkBlock(KxDbObjectId id, bool fix) const {
  const auto* reference = liveObject<KxDbBlockReference>(id);
  // A table is a block reference by its class, but isn't held to this rule.
  if (!reference || reference->isKindOf(KxDbTable::desc())) return;
  if (!reference->blockTableRecord().isNull() || !reference->attributeIds().isEmpty()) return;
  report({nameOf(*reference), L"No block", L"Existing block", recordName({})});
  const KxDbObjectPointer<KxDbEntity> open(fix ? id : KxDbObjectId(), KxDb::kForWrite);
  if (open) open->erase();
}

void Auditor::auditDatabase(KxDbDatabase* database, KxDbAuditInfo& info) {
  // Lasts until the end of the run, since the checks open entities for writing.
  const LockedLayersOpen unlocked;
  for (const KxDbAuditFinding& finding : findings) report(finding);
  for (const auto& [handle, id] : database->state().objects) {
    // Asked anew for each object, because an earlier check may have erased its owner.
    if (!isInDrawing(id)) continue;
    checkReferences(id, info.fixErrors());
    checkLayer(id, info.fixErrors());
    checkBlock(id, info.fixErrors());
  }
  if (reporter) reporter->passToHost(info.numErrors(), info.numFixes());
}
