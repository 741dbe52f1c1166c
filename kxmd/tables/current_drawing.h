#pragma once

#include "access/host_access.h"
#include "kxcore/documents.h"

// Null while no drawing is open.
inline const KxDbDatabase* currentDrawing() {
  KxApDocManager* documents = vrDocumentServices();
  KxApDocument* document = documents ? documents->currentDocument() : nullptr;
  return document ? document->documentDatabase() : nullptr;
}
