#include "utility/text_modify_reactor.h"

#include "access/last_text.h"
#include "kxdb/database.h"
#include "kxdb/mtext.h"
#include "kxdb/text.h"

namespace {

CKxTextModifyReactor* reactor = nullptr;

template <typename Visit>
void visitDrawings(Visit visit) {
  for (const auto walk = kxDocManagerPtr()->documentIterator(); !walk->done(); walk->next())
    if (KxDbDatabase* drawing = walk->document()->documentDatabase()) visit(*drawing);
}

double textHeightOf(const KxDbObject& object) {
  if (object.isKindOf(KxDbText::desc())) return static_cast<const KxDbText&>(object).height();
  if (object.isKindOf(KxDbMText::desc())) return static_cast<const KxDbMText&>(object).textHeight();
  return 0;
}

}  // namespace

CKxTextModifyReactor::CKxTextModifyReactor() {
  kxDocManagerPtr()->addReactor(this);
  visitDrawings([this](const KxDbDatabase& drawing) { drawing.addReactor(this); });
}

CKxTextModifyReactor::~CKxTextModifyReactor() {
  kxDocManagerPtr()->removeReactor(this);
  visitDrawings([this](const KxDbDatabase& drawing) { drawing.removeReactor(this); });
}

void CKxTextModifyReactor::documentCreated(KxApDocument* document) {
  if (const KxDbDatabase* drawing = document ? document->documentDatabase() : nullptr)
    drawing->addReactor(this);
}

void CKxTextModifyReactor::documentToBeDestroyed(KxApDocument* document) {
  if (const KxDbDatabase* drawing = document ? document->documentDatabase() : nullptr)
    drawing->removeReactor(this);
}

void CKxTextModifyReactor::objectModified(const KxDbDatabase*, const KxDbObject* object) {
  if (object && !object->objectId().isNull()) rememberTextHeight(textHeightOf(*object));
}

void installTextModifyReactor() {
  if (!reactor) reactor = new CKxTextModifyReactor;
}

void withdrawTextModifyReactor() {
  delete reactor;
  reactor = nullptr;
}
