#include "host/kxcore/typed_text.h"

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/system.h"
#include "host/kxcore/table_service.h"
#include "host/kxdb/drawings.h"
#include "kxdb/block.h"
#include "kxdb/mtext.h"

bool hasTypedText(const KxDbDatabase& drawing) {
  const Host& host = Host::current();
  const Document* document = host.documents.current();
  const CVrTextEditor* editor = host.system.textEditor();
  return editor && document && document->database.get() == &drawing && editor->hasTypedText();
}

void writeTypedText(KxDbDatabase& drawing) {
  if (!hasTypedText(drawing)) return;
  Host& host = Host::current();
  const LockedLayersOpen all;
  KxArray<KxDbEntity*> newTexts;
  host.system.textEditor()->writeTypedText(newTexts);
  const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.currentSpaceId(), KxDb::kForWrite);
  for (KxDbEntity* typed : newTexts) {
    const KxDbObjectPointer<KxDbEntity> text(typed);
    const auto* ofCell = KxDbMText::cast(typed);
    if (ofCell && host.tableService.keepInCell(*ofCell)) continue;
    if (space) space->appendKxDbEntity(text.get());
  }
}
