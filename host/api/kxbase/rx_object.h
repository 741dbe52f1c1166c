#pragma once

#include "kxbase/rx_class.h"

// The root of the host's classes.
class KxRxObject {
 public:
  KxRxObject() = default;
  KxRxObject(const KxRxObject&) = default;
  KxRxObject& operator=(const KxRxObject&) = default;
  virtual ~KxRxObject();

  static KxRxClass* desc();
  virtual KxRxClass* isA() const;

  // A reference to an object: one that counts them goes with the last, all others belong to someone.
  virtual void addRef();
  virtual void release();

  bool isKindOf(const KxRxClass* ancestor) const { return isA() && isA()->isDerivedFrom(ancestor); }
  // The object itself or a protocol extension of its class.
  KxRxObject* queryX(const KxRxClass* protocol) {
    return isKindOf(protocol) ? this : isA() ? isA()->getX(protocol) : nullptr;
  }
};

void kxrxAddRef(KxRxObject* object);
void kxrxRelease(KxRxObject* object);

// Declares what every run-time class has; KXRX_DEFINE belongs into one source file of the host.
#define KXRX_DECLARE(Class)                                                \
 public:                                                                   \
  static KxRxClass* desc();                                                \
  KxRxClass* isA() const override;                                         \
  static Class* cast(KxRxObject* object) {                                 \
    return object ? static_cast<Class*>(object->queryX(desc())) : nullptr; \
  }

#define KXRX_DEFINE_WITH(Class, Parent, constructor, dxfName)                  \
  KxRxClass* Class::desc() {                                                   \
    static KxRxClass record(L"" #Class, Parent::desc(), constructor, dxfName); \
    return &record;                                                            \
  }                                                                            \
  KxRxClass* Class::isA() const { return desc(); }                             \
  [[maybe_unused]] static const KxRxClass* const recordOf##Class = Class::desc();

#define KXRX_DEFINE(Class, Parent, dxfName) \
  KXRX_DEFINE_WITH(                         \
      Class, Parent, [] { return static_cast<KxRxObject*>(new Class); }, dxfName)
#define KXRX_DEFINE_ABSTRACT(Class, Parent) KXRX_DEFINE_WITH(Class, Parent, nullptr, nullptr)
