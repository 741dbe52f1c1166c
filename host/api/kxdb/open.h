#pragma once

#include <utility>

#include "kxdb/object.h"

namespace KxDb {
enum OpenMode { kForRead = 0, kForWrite = 1 };
}

// An object has many readers or one writer. While its changes are being announced it can't be opened for
// writing (eWasNotifying), but a reader can still be upgraded.
Kstx::ErrorStatus kxdbOpenObject(KxDbObject*& object, KxDbObjectId id, KxDb::OpenMode mode = KxDb::kForRead,
                                 bool openErased = false);

template <typename Class>
Kstx::ErrorStatus kxdbOpenObject(Class*& object, KxDbObjectId id, KxDb::OpenMode mode = KxDb::kForRead,
                                 bool openErased = false) {
  object = nullptr;
  KxDbObject* any = nullptr;
  const Kstx::ErrorStatus status = kxdbOpenObject(any, id, mode, openErased);
  if (status != Kstx::eOk) return status;
  if (!any->isKindOf(Class::desc())) {
    any->close();
    return Kstx::eNotThatKindOfClass;
  }
  object = static_cast<Class*>(any);
  return Kstx::eOk;
}

// Also succeeds when the object can be written already.
Kstx::ErrorStatus kxdbUpgradeOpen(KxDbObject* object);

// Closes the object at its end; an object that is in no drawing is deleted.
template <typename Class>
class KxDbObjectPointer {
 public:
  KxDbObjectPointer() = default;
  explicit KxDbObjectPointer(KxDbObjectId id, KxDb::OpenMode mode = KxDb::kForRead, bool openErased = false)
      : status_(kxdbOpenObject(object_, id, mode, openErased)) {}
  // Takes over an open or a new object.
  explicit KxDbObjectPointer(Class* object) : object_(object) {}
  ~KxDbObjectPointer() { close(); }
  KxDbObjectPointer(KxDbObjectPointer&& other) noexcept : object_(other.release()), status_(other.status_) {}
  KxDbObjectPointer& operator=(KxDbObjectPointer&& other) noexcept {
    if (this != &other) {
      close();
      status_ = other.status_;
      object_ = other.release();
    }
    return *this;
  }

  // What the opening answered.
  Kstx::ErrorStatus status() const { return status_; }
  explicit operator bool() const { return object_ != nullptr; }
  Class* get() const { return object_; }
  Class* operator->() const { return object_; }
  Class& operator*() const { return *object_; }

  void close() {
    Class* object = release();
    if (!object) return;
    if (object->objectId().isNull())
      delete object;
    else
      object->close();
  }
  Class* release() { return std::exchange(object_, nullptr); }

 private:
  Class* object_ = nullptr;
  Kstx::ErrorStatus status_ = Kstx::eOk;
};
