#pragma once

#include <memory>
#include <vector>

#include "kxbase/array.h"
#include "kxdb/ge_curves.h"

// The stretches of a curve, by its parameters, that coincide with something on the other side. One of a
// closed circle or ellipse may run past the end of its interval.
struct OverlapRecord {
  KxArray<double> starts;
  KxArray<double> ends;
  bool whole = false;

  void add(double start, double end);
  void addAll(const OverlapRecord& other);
};

// The geometry of an entity that is compared, and what was found to coincide so far. Only entities of one
// kind do.
class CKxOverlapEnt {
 public:
  using Part = std::unique_ptr<KxDbEntity>;

  virtual ~CKxOverlapEnt() = default;
  virtual const KxGeEntity3d& geEntity() const = 0;
  // A new entity for a stretch, or for everything; null when there can be none.
  virtual Part createPart(double lower, double upper) const = 0;
  virtual Part createWhole() const = 0;
  // Answers whether anything coincides.
  virtual bool overlapWith(const CKxOverlapEnt& other, OverlapRecord& own, OverlapRecord& others) const = 0;

  KxDbObjectId entityId;
  OverlapRecord found;
  KxGeTol tolerance;  // of points, and below which no piece is made
};

// Null for geometry that isn't compared.
std::unique_ptr<CKxOverlapEnt> createOverlapEntity(KxDbObjectId entityId,
                                                   std::unique_ptr<KxGeEntity3d> geometry,
                                                   const KxGeTol& tolerance = KxGeContext::gTol);

// Notes with both what coincides.
void overlapEntities(CKxOverlapEnt& base, CKxOverlapEnt& compared);

using OverlapEntities = std::vector<std::unique_ptr<CKxOverlapEnt>>;
// The same for each of one set beside each of the other, of which only those are tested that lie near.
void overlapSets(const OverlapEntities& base, const OverlapEntities& compared);

using OverlapParts = std::vector<CKxOverlapEnt::Part>;
// Cuts an entity into new ones. Those that coincide with something are only made when they are wanted.
void splitByOverlap(const CKxOverlapEnt& entity, OverlapParts& unique, OverlapParts* common);
