#pragma once

#include "kxcore/documents.h"
#include "kxdb/reactor.h"

// Keeps the height of the text that was changed last, which new texts propose, in every open drawing.
class CKxTextModifyReactor : public KxDbDatabaseReactor, public KxApDocManagerReactor {
 public:
  CKxTextModifyReactor();
  ~CKxTextModifyReactor() override;

  void documentCreated(KxApDocument* document) override;
  void documentToBeDestroyed(KxApDocument* document) override;
  void objectModified(const KxDbDatabase* database, const KxDbObject* object) override;
};

void installTextModifyReactor();
void withdrawTextModifyReactor();
