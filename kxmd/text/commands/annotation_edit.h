#pragma once

#include "kxdb/object_id.h"

class KxDbDatabase;

// The edits of one command, each of which the user can take back by itself.
struct AnnotationEdits {
  KxDbDatabase* drawing = nullptr;  // none when nothing is to be taken back
  int started = 0;

  // To be called before each edit.
  void begin();
};

// Has the user edit a text, or whatever else says something, in the way that fits its class. Answers whether
// he could.
bool editAnnotationObject(KxDbObjectId id, AnnotationEdits& edits);
