#pragma once

#include <compare>
#include <cstdint>

class KxDbDatabase;
class KxRxClass;

// The number of an object in its drawing, the same in every session.
using KxDbHandle = std::uint64_t;

// Names an object of any open drawing, for this session. Ids may outlive their object and its drawing, and
// may be made from any number.
class KxDbObjectId {
 public:
  constexpr KxDbObjectId() = default;
  constexpr explicit KxDbObjectId(std::uint64_t number) : number_(number) {}

  constexpr bool isNull() const { return number_ == 0; }
  // An object of an open drawing, erased or not.
  bool isValid() const;
  // Also for an id without an object.
  bool isErased() const;
  KxRxClass* objectClass() const;
  KxDbDatabase* database() const;
  KxDbHandle handle() const;
  constexpr std::uint64_t number() const { return number_; }
  void setNull() { number_ = 0; }

  friend constexpr auto operator<=>(const KxDbObjectId&, const KxDbObjectId&) = default;

 private:
  std::uint64_t number_ = 0;
};

// How one object refers to another. What is owned is copied along with its owner; a hard reference keeps the
// other from being purged.
enum class KxDbReference { SoftOwner, HardOwner, HardPointer, SoftPointer };

template <KxDbReference reference>
struct KxDbReferenceId : KxDbObjectId {
  static constexpr KxDbReference kind = reference;

  constexpr KxDbReferenceId() = default;
  constexpr KxDbReferenceId(KxDbObjectId id) : KxDbObjectId(id) {}
};
using KxDbSoftOwnerId = KxDbReferenceId<KxDbReference::SoftOwner>;
using KxDbHardOwnerId = KxDbReferenceId<KxDbReference::HardOwner>;
using KxDbHardPointerId = KxDbReferenceId<KxDbReference::HardPointer>;
using KxDbSoftPointerId = KxDbReferenceId<KxDbReference::SoftPointer>;
