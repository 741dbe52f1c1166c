#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <limits>
#include <map>
#include <memory>
#include <set>
#include <tuple>
#include <vector>

#include "host/kxdb/drawings.h"
#include "kxbase/geometry.h"
#include "kxdb/object_id.h"

class KxDbBlockReference;
class KxDbDatabase;
class KxDbEntity;
class KxDbObject;
class KxDbTable;
class TableReach;

// The smallest box around some points.
struct Box {
  static constexpr double kNone = std::numeric_limits<double>::infinity();
  KxGePoint3d least{kNone, kNone, kNone};
  KxGePoint3d most{-kNone, -kNone, -kNone};

  Box() = default;
  explicit Box(const std::vector<KxGePoint3d>& points);
  void add(const KxGePoint3d& point);
  void add(const Box& other);
  static Box everywhere();
  // With as much room on each side as it has itself.
  Box wider() const;
  bool isEmpty() const { return least.x > most.x; }
  bool contains(const Box& other) const;
  bool touches(const Box& other) const;
};

// Brings boxes into other coordinates, where each is as small as its own corners allow.
class BoxTransform {
 public:
  explicit BoxTransform(const KxGeMatrix3d& transform);
  Box operator()(const Box& box) const;
  // Whether boxes around the same points stay as small.
  bool keepsAxes() const { return keepsAxes_; }

 private:
  const KxGeMatrix3d transform_;
  const KxGeVector3d x_, y_, z_;  // how far a unit reaches, whatever its sense
  const bool isIdentity_, keepsAxes_;
};

struct EntityBox : Box {
  bool isTight = true;         // otherwise what is drawn may be less
  bool dependsOnView = false;  // such a one is everywhere, but for inside blocks, which don't show it
  bool hasSnapsNear = false;   // whether all points that others snap to lie in the wider box
  // Around it, where the entity can still be picked: a curve swells out of the lines that it is drawn with,
  // and a text starts beside its letters.
  double room = 0;

  Box withRoom() const;
  // As much as it takes to hold another box.
  void makeRoomFor(const Box& all);
};

// How far each entity of a drawing reaches where it lies. What would need drawing is found here.
class EntityBoxes {
 public:
  // Those of a drawing, as it is now.
  static EntityBoxes& of(const KxDbDatabase& drawing);
  static const EntityBox& of(KxDbObjectId entity);

  // The box lasts until the next change.
  const EntityBox& find(KxDbObjectId entity) {
    const Known* known = findKnown(entity);
    return known ? known->box : look(entity);
  }
  // To be called with every change of an object.
  void noteChange(const KxDbObject& object);
  // Another number once a style has changed, or something else that entities are drawn with; never 0.
  unsigned looks() const { return ownVersion_; }
  // How far each row of a table reaches; null when the table is only known as a whole.
  const TableReach* rowsOf(const KxDbTable& table);

  EntityBoxes();
  EntityBoxes(EntityBoxes&&) noexcept;
  EntityBoxes& operator=(EntityBoxes&&) noexcept;
  ~EntityBoxes();
  // References show something else without a change of their own.
  void forgetReferences() { ++contentsVersion_, ++drawnVersion_; }

 private:
  // What a box was found from.
  enum class Basis {
    Own,           // the entity alone
    Styled,        // the entity with its dimension style
    Contents,      // those of a block, by their boxes
    DrawnContents  // those that were drawn with the entity
  };
  struct Known {
    EntityBox box;
    KxDbObjectId id;
    Basis basis = Basis::Own;
    unsigned version = 0;
  };
  static constexpr std::size_t kInPage = 256;
  using Page = std::array<Known, kInPage>;
  using Surroundings = std::tuple<bool, KxDbObjectId, KxDbObjectId>;  // of the drawing, that texts depend on

  Known* findKnown(KxDbObjectId id) {
    const std::uint64_t place = Drawings::placeOf(id), page = place / kInPage;
    if (page >= pages_.size() || !pages_[page]) return nullptr;
    Known& known = (*pages_[page])[place % kInPage];
    return known.id == id && known.version == version(known.basis) ? &known : nullptr;
  }
  void forget(KxDbObjectId id) {
    if (Known* known = findKnown(id)) known->version = 0;
  }
  unsigned version(Basis basis) const {
    if (basis == Basis::Contents) return contentsVersion_;
    if (basis == Basis::Styled) return styledVersion_;
    return basis == Basis::Own ? ownVersion_ : drawnVersion_;
  }
  const EntityBox& keep(KxDbObjectId id, const EntityBox& box, Basis basis);

  void forgetWithOwners(const KxDbObject& object);
  const EntityBox& look(KxDbObjectId id);
  const EntityBox& lookAtDrawn(KxDbEntity& entity);
  const EntityBox* lookAtTable(const KxDbTable& table);
  const EntityBox& lookAtReference(const KxDbBlockReference& reference);
  const EntityBox& lookAtContents(KxDbObjectId block);
  void checkSurroundings(const KxDbDatabase& drawing);

  struct KnownTable;

  std::vector<std::unique_ptr<Page>> pages_;  // by the places of the objects
  std::map<KxDbObjectId, KnownTable> tables_;
  unsigned ownVersion_ = 1, styledVersion_ = 1, drawnVersion_ = 1;
  static inline unsigned contentsVersion_ = 1;      // of all drawings, since they show each other
  static inline std::size_t blocksLookedInto_ = 0;  // at the moment, each inside the one before
  Surroundings surroundings_{};
  int externalReadings_ = 0;
};
