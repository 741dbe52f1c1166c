#pragma once

#include <memory>
#include <vector>

#include "kxdb/field.h"

// A field and those within it while the user edits it. Its code names each child by a placeholder that only
// holds meanwhile; a child that isn't named any more is left out in the end.
class FieldNode {
 public:
  FieldNode();

  // False, with nothing in the node, when any of the fields can't be read.
  bool loadFromField(const KxDbField* source);
  std::unique_ptr<FieldNode> clone() const;

  // Works out the innermost first.
  void evaluate();

  // Makes one field of the whole, in the working drawing and open for writing, which the caller takes over.
  KxDbObjectPointer<KxDbField> commit();

  // Empty once it has been committed.
  KxDbObjectPointer<KxDbField> field;
  std::vector<std::unique_ptr<FieldNode>> children;

 private:
  void clear();
  // Their number when there is none.
  std::size_t indexOfChild(std::uint64_t address) const;
};
