#pragma once

#include "access/current_document.h"

// Null while no drawing is open.
inline const KxDbDatabase* currentDrawing() {
  KxApDocument* document = currentDocument();
  return document ? document->documentDatabase() : nullptr;
}
