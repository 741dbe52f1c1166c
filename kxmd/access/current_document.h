#pragma once

#include "access/host_access.h"
#include "kxcore/documents.h"

// Null while no drawing is open.
inline KxApDocument* currentDocument() {
  KxApDocManager* documents = vrDocumentServices();
  return documents ? documents->currentDocument() : nullptr;
}
