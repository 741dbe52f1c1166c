#pragma once

#include <cstddef>

class KxDbDwgFiler;

// Members that an object holds in parts, as they are kept for undo. Those parts that the object still has
// take no room of their own.
class KxDbSharedMembers {
 public:
  virtual ~KxDbSharedMembers() = default;
  // In the way in which a file has them.
  virtual void writeTo(KxDbDwgFiler& filer) const = 0;
  virtual bool isSame(const KxDbSharedMembers& other) const = 0;
  // What they take beside the object, in bytes.
  virtual std::size_t size() const = 0;
};
