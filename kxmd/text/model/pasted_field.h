#pragma once

#include <map>
#include <optional>

#include "kxdb/field.h"

// The objects that numbers in the codes of copied fields mean: those of the drawing when the text comes from
// this process, else none. A user may have typed any number, so they are only compared.
class CopiedObjects {
 public:
  explicit CopiedObjects(bool isFromThisProcess) : isFromThisProcess_(isFromThisProcess) {}

  bool areFromThisProcess() const { return isFromThisProcess_; }
  // Null when there is none.
  KxDbObjectId withNumber(std::uint64_t number);

 private:
  const bool isFromThisProcess_;
  std::optional<std::map<std::uint64_t, KxDbObjectId>> all_;  // read when the first code asks
};

// A field of its own, with its value, from the code of a copied one. A number that means no object goes.
KxDbObjectPointer<KxDbField> makePastedField(const KxString& code, CopiedObjects& objects);
