#pragma once

#include "access/host_access.h"
#include "kxcore/documents.h"

// Both are null while no drawing is open.
inline KxApDocument* currentDocument() {
  KxApDocManager* documents = vrDocumentServices();
  return documents ? documents->currentDocument() : nullptr;
}

inline KxDbDatabase* currentDrawing() {
  KxApDocument* document = currentDocument();
  return document ? document->documentDatabase() : nullptr;
}
