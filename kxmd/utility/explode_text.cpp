#include "utility/explode_text.h"

#include "access/owned.h"
#include "access/selected_objects.h"
#include "access/transaction.h"
#include "kxbase/status.h"
#include "kxcore/documents.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/mtext.h"
#include "kxdb/text.h"
#include "utility/text_vectorizer.h"

namespace {

// The text goes last, and only when all of its pieces stand in the drawing.
void replaceText(const KxDbDatabase& database, KxDbEntity& text,
                 std::vector<std::unique_ptr<KxDbEntity>> pieces) {
  DrawingTransaction transaction(&database);
  const KxDbObjectPointer<KxDbBlockTableRecord> space(database.currentSpaceId(), KxDb::kForWrite);
  if (!space || kxdbUpgradeOpen(&text) != Kstx::eOk) return;
  for (std::unique_ptr<KxDbEntity>& piece : pieces) {
    const KxDbObjectPointer<KxDbEntity> added(piece.release());
    if (space->appendKxDbEntity(added.get()) != Kstx::eOk) return;
  }
  if (text.erase(true) == Kstx::eOk) transaction.keep();
}

// A text that draws nothing stays.
void explodeTextEntity(const KxDbDatabase& database, KxDbObjectId id) {
  const KxDbObjectPointer<KxDbEntity> text(id);
  if (!text || !(text->isKindOf(KxDbText::desc()) || text->isKindOf(KxDbMText::desc()))) return;
  std::vector<std::unique_ptr<KxDbEntity>> pieces = KxGiDrawTextForExplode(*text).takeOutput();
  if (!pieces.empty()) replaceText(database, *text, std::move(pieces));
}

}  // namespace

void cmdExplodeText() {
  KxApDocument* document = kxDocManagerPtr()->currentDocument();
  const KxDbDatabase* database = document ? document->documentDatabase() : nullptr;
  if (!database) return;
  const ResultBuffers onlyTexts(kxutBuildList(0, L"TEXT,MTEXT"));
  SelectionSet chosen;
  if (kxedSSGet(L"_:L", nullptr, nullptr, onlyTexts.get(), chosen.name) != RTNORM) return;
  for (const KxDbObjectId& id : objectsOf(chosen.name)) explodeTextEntity(*database, id);
}
