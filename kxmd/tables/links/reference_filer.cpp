/*
 * Looks up the filer's runtime class by name and keeps it once found.
 */
#include "tables/links/reference_filer.h"

KxRxClass* TableTools::QlxDbgReferenceFiler::isA() const {
  static KxRxClass* record = nullptr;
  if (!record) record = kxrxFindKxRxClass(L"TableTools::QlxDbgReferenceFiler");
  return record;
}
