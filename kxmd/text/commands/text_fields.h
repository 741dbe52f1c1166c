#pragma once

#include <vector>

#include "kxdb/field.h"

// Gives another text the fields of a text together with what stands around them. Answers false when it has
// none.
bool moveFields(const KxDbObject& from, KxDbObjectId to);

// Copies of the fields of a text, with what stands around them, so that it can get them back.
class SavedFields {
 public:
  explicit SavedFields(const KxDbObject& text);
  ~SavedFields();
  SavedFields(const SavedFields&) = delete;
  SavedFields& operator=(const SavedFields&) = delete;

  bool isEmpty() const { return fields_.empty(); }
  // Can be done once.
  void giveTo(KxDbObject& text);

 private:
  std::vector<KxDbObjectPointer<KxDbField>> fields_;
  KxString code_;
};
