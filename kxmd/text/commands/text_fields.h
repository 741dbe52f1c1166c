#pragma once

#include "kxdb/field.h"
#include "text/model/mtext_copy.h"

// Gives another text the fields of a text together with what stands around them. Answers false when it has
// none.
bool moveFields(const KxDbEntity& from, KxDbObjectId to);

// Copies of the fields of a text, with what stands around them, so that it can get them back.
class SavedFields {
 public:
  explicit SavedFields(const KxDbEntity& text);
  ~SavedFields();
  SavedFields(const SavedFields&) = delete;
  SavedFields& operator=(const SavedFields&) = delete;

  bool isEmpty() const { return taken_.fields.isEmpty(); }
  // Can be done once.
  void giveTo(KxDbObject& text);

 private:
  TakenContents taken_;
};
