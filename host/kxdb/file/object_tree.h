#pragma once

#include "host/kxdb/file/ownership.h"

// Who owns whom among the objects of a file.
class ObjectTree {
 public:
  // By rising handles.
  void add(KxDbHandle handle, const ObjectKind& kind, const ObjectRecord& members);

  // Whether the root is there, and everything that it owns, directly or through others, has one owner, of a
  // kind that may have it.
  bool grow(KxDbHandle root);
  // What the root owns, and itself.
  bool holds(KxDbHandle handle) const;
  bool holdsAll() const { return held_ == objects_.size(); }
  // How many fields stand inside each other.
  int fieldDepth() const { return fieldDepth_; }

 private:
  struct Object {
    KxDbHandle handle;
    ObjectKind kind;
    std::size_t ownedEnd;  // behind its own ones, which follow those of the object before
    bool isHeld = false;
  };
  struct Owned {
    KxDbHandle handle;
    OwningPlace place;
  };

  std::vector<Object> objects_;
  std::vector<Owned> owned_;
  std::size_t held_ = 0;
  int fieldDepth_ = 0;
};
