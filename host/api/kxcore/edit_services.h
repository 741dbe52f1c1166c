#pragma once

#include "kxcore/system.h"

class KxDbBlockReference;
class KxDbMLeader;

// Edits of objects that other parts of the application do, among the named objects as "CVrEditInteractive".
// The object is open for writing.
class CVrEditInteractive : public CVrUnknown {
 public:
  virtual void editBlockReference(KxDbBlockReference& reference) = 0;
};

// The same for what leaders point with, as "CVrContentEditInteractive". Answers whether it was edited.
class CVrContentEditInteractive : public CVrUnknown {
 public:
  virtual bool editContent(KxDbMLeader& leader) = 0;
};
