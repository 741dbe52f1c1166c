#pragma once

#include "kxcore/system.h"

class KxDbBlockReference;

// Edits of objects that other parts of the application do, among the named objects as "CVrEditInteractive".
// The object is open for writing.
class CVrEditInteractive : public CVrUnknown {
 public:
  virtual void editBlockReference(KxDbBlockReference& reference) = 0;
};
