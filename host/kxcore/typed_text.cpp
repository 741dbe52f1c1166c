/*
 * Finds out whether a text being typed belongs to a drawing, and writes it there in its present
 * state. The text comes from the registered editor and ends up either in the edited table cell or
 * in the current space.
 */
#include "host/kxcore/typed_text.h"

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/system.h"
#include "host/kxcore/table_service.h"
#include "host/kxdb/drawings.h"
#include "kxcore/extras.h"
#include "kxdb/block.h"
#include "kxdb/mtext.h"

namespace {

// Null when no editor is registered and also when the editor isn't a KxTypedText.
KxTypedText* typedText() { return dynamic_cast<KxTypedText*>(Host::current().system.textEditor()); }

}  // namespace

bool hasTypedText(const KxDbDatabase& drawing) {
  const Document* document = Host::current().documents.current();
  const KxTypedText* typed = typedText();
  return typed && document && document->database.get() == &drawing && typed->hasTypedText();
}

void writeTypedText(KxDbDatabase& drawing) {
  if (!hasTypedText(drawing)) return;
  Host& host = Host::current();
  const LockedLayersOpen all;
  KxArray<KxDbEntity*> newTexts;
  typedText()->writeTypedText(newTexts);
  const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.currentSpaceId(), KxDb::kForWrite);
  for (KxDbEntity* typed : newTexts) {
    const KxDbObjectPointer<KxDbEntity> text(typed);
    const auto* ofCell = KxDbMText::cast(typed);
    // A text that went into its cell must not be appended to the space too, or it would be there
    // twice.
    if (ofCell && host.tableService.keepInCell(*ofCell)) continue;
    if (space) space->appendKxDbEntity(text.get());
  }
}
