/*
 * Finishes the new drawing, writes it to job.fileName and tells the user how it went. Before
 * saving, the host's own references become ordinary ones, annotative objects get one fixed size,
 * the summary is carried over and fields turn into text. The sizes come from job.exports, which
 * the flattening of viewports has filled, so that must be over. The drawing is let go after the
 * attempt to save, and job.targetDb is null from then on.
 */
#include "maintenance/layouts/save_export.h"

#include "access/annotation.h"
#include "access/complain.h"
#include "access/earlier_file.h"
#include "access/host_access.h"
#include "access/local_message.h"
#include "access/object_access.h"
#include "kstx/message_box.h"
#include "kxcore/documents.h"
#include "kxcore/prompts.h"
#include "kxdb/block.h"
#include "kxdb/block_reference.h"
#include "kxdb/summary_info.h"
#include "maintenance/associativity/annotation_scale.h"
#include "maintenance/associativity/dimension_update.h"
#include "maintenance/layouts/plain_fields.h"
#include "strings/characters.h"
#include "win/dialog.h"

namespace {

// What can change with the scale of a view has one size in the new drawing. What came through a viewport
// takes the size that it had there.
void makePlain(const ExportLayoutJob& job, KxDbObjectId id) {
  const auto entity = openObjectSafe<KxDbEntity>(id, KxDb::kForWrite);
  if (!isAnnotative(entity.get())) return;
  setAnnotative(entity.get(), false);
  // Inside a block it is enough that the object is no longer annotative, as sizes by viewport are
  // kept for what stands in model space.
  if (entity->ownerId() != job.targetDb->modelSpaceId()) return;
  // Objects that came from the paper itself are in none of these sets and get no factor.
  for (const ExportedViewport& viewport : job.exports)
    if (viewport.clonedIds.contains(id))
      scaleAnnotationByViewportFactor(*entity, viewport.factor, viewport.clonedIds, false);
}

void makeAllPlain(const ExportLayoutJob& job) {
  KxDbBlockTable* blocks = nullptr;
  if (job.targetDb->getSymbolTable(blocks) != Kstx::eOk) return;
  const KxArray<KxDbObjectId> records = blocks->recordIds();
  blocks->close();
  for (const KxDbObjectId& record : records)
    if (const KxDbObjectPointer<KxDbBlockTableRecord> block(record, KxDb::kForWrite); block) {
      // The block definition can be annotative apart from its entities, so it is switched off as
      // well.
      if (isAnnotative(block.get())) setAnnotative(block.get(), false);
      for (const KxDbObjectId& id : block->entityIds()) {
        makePlain(job, id);
        freeFromLostGeometry(id);
      }
    }
}

// Only this host knows its own kind of reference.
void replaceOwnReferences(KxDbDatabase& drawing) {
  const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.currentSpaceId(), KxDb::kForWrite);
  if (!space) return;
  for (const KxDbObjectId& id : space->entityIds()) {
    const auto own = openObjectSafe<KxDbBlockReference>(id, KxDb::kForWrite);
    if (!own || !text::equalNoCase(own->isA()->name(), L"AcIdBlockReference")) continue;
    const KxDbObjectPointer<KxDbBlockReference> plain(new KxDbBlockReference);
    // The original goes only after its copy stands in the drawing, so a failure leaves the
    // reference as it was.
    if (plain->copyFrom(own.get()) == Kstx::eOk && space->appendKxDbEntity(plain.get()) == Kstx::eOk)
      own->erase();
  }
}

// The sheet says what it said.
void keepTexts(const ExportLayoutJob& job) {
  KxDbSummaryInfo properties;
  if (kxdbGetSummaryInfo(&job.sourceDb, properties) == Kstx::eOk)
    kxdbPutSummaryInfo(job.targetDb.get(), properties);
  makeFieldsPlain(*job.targetDb);
}

void openFile(void* path) { kxDocManagerPtr()->openDocumentFile(*static_cast<const KxString*>(path)); }

void offerToOpen(const KxString& path) {
  const KxString caption = messageText(34001, L"将布局输出到模型空间图形");
  const KxString question = messageText(34004, L"该文件已经创建,是否打开?");
  // The path is handed over by address, so openFile has to run before this returns. The cast takes
  // const away just to fit the void pointer; openFile reads the path as const again.
  if (KxUiMessageBox(question, caption, MB_YESNO | MB_ICONQUESTION) == IDYES)
    vrDocumentServices()->runInApplicationContext(openFile, const_cast<KxString*>(&path));
}

}  // namespace

void saveExportedDrawing(ExportLayoutJob& job) {
  // Comes before the steps that walk through the entities, so that they meet the new references
  // and not the erased ones.
  replaceOwnReferences(*job.targetDb);
  makeAllPlain(job);
  keepTexts(job);
  const bool isSaved =
      writeOverFile(job.fileName, [&] { return job.targetDb->saveAs(job.fileName) == Kstx::eOk; });
  // Let go whether or not saving worked, and before the user is asked about opening the file, so
  // the drawing isn't held twice.
  job.targetDb.reset();
  if (!isSaved) {
    complain(messageText(35130, L"\n无法写入 %s。\n"), job.fileName);
    kxedEatCommandThroat();  // it was meant for the new drawing
    return;
  }
  // What is missing is reported just for a file that was written; after a failed save the message
  // above is the only one.
  if (job.lostViewports > 0)
    complain(messageText(35131, L"\n有 %d 个视口的内容无法输出。\n"), job.lostViewports);
  if (!job.repeatedReferences.empty())
    complain(messageText(35141, L"\n有 %d 个参照在多个视口中可见，仅随第一个视口输出。\n"),
             static_cast<int>(job.repeatedReferences.size()));
  // A call from Lisp gets no question, since it would hold up the routine.
  if (!job.fromLisp) offerToOpen(job.fileName);
}
