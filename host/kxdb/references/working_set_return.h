#pragma once

#include <set>
#include <vector>

#include "host/kxdb/references/reference_edit.h"
#include "kxdb/clone.h"

// Brings the working set back into the block that it is for. The objects there change, and stay what they are
// for all that follows them.
class WorkingSetReturn {
 public:
  explicit WorkingSetReturn(const KxDbReferenceEdit& edit) : edit_(edit) {}

  Kstx::ErrorStatus run(const std::vector<KxDbObjectId>& objects);

  // What has become of the objects, in their order.
  const std::vector<KxDbObjectId>& returned() const { return returned_; }
  KxDbIdMapping mapping;
  int freed = 0;  // dimensions that no longer follow what wasn't edited with them

 private:
  void leadBack(const KxArray<EditedCopy>& blocks);
  void showHidden() const;
  std::vector<KxDbObjectId> inEditOrder(const std::vector<KxDbObjectId>& objects,
                                        const std::set<KxDbObjectId>& old) const;
  void putInOrder(const std::vector<KxDbObjectId>& before, const std::vector<KxDbObjectId>& objects) const;
  void moveFollowers() const;

  const KxDbReferenceEdit& edit_;
  std::vector<KxDbObjectId> returned_;
};
