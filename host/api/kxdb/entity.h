#pragma once

#include "kxbase/geometry.h"
#include "kxdb/color.h"
#include "kxdb/object.h"

namespace KxDb {
enum Visibility : int { kVisible = 0, kInvisible = 1 };
constexpr int kLineWeightByLayer = -1;  // others are hundredths of a millimetre
enum OsnapMode : int;
enum Intersect : int;
}  // namespace KxDb
class KxDbFullSubentPath;
extern const KxDbFullSubentPath kNullSubent;  // stands for the whole entity

#define KXDB_ENTITY_MEMBERS(F, OWN)                                   \
  F(KxDbHardPointerId, layerId, setLayer, {})                         \
  F(KxCmColor, color, setColor, KxCmColor(KxCmEntityColor::kByLayer)) \
  F(KxDbHardPointerId, linetypeId, setLinetype, {})                   \
  F(double, linetypeScale, setLinetypeScale, 1)                       \
  F(int, lineWeight, setLineWeight, KxDb::kLineWeightByLayer)         \
  F(KxDb::Visibility, visibility, setVisibility, KxDb::kVisible)      \
  F(KxCmTransparency, transparency, setTransparency, {})              \
  F(KxDbHardPointerId, materialId, setMaterial, {})                   \
  F(KxDbHardPointerId, plotStyleNameId, setPlotStyleName, {})

// What can be drawn and lies on a layer, which also gives the linetype when there is none. Entities also live
// without a drawing, for example as previews.
class KxDbEntity : public KxDbObject {
  KXRX_DECLARE(KxDbEntity)
  KXDB_MEMBERS(KXDB_ENTITY_MEMBERS)

 public:
  // The settings with which new objects are drawn; without a drawing those of the one in work.
  void setDatabaseDefaults(const KxDbDatabase* database = nullptr);
  // Layer, colour and whatever else all entities have.
  Kstx::ErrorStatus setPropertiesFrom(const KxDbEntity* entity);

  // An entity that can't take the new shape stays as it is.
  virtual Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform);
  // In no drawing, and of another class where it must be: a circle that is scaled unevenly is an ellipse.
  Kstx::ErrorStatus getTransformedCopy(const KxGeMatrix3d& transform, KxDbEntity*& copy) const;

  // The points to which a mode snaps (see kxdb/subentity.h). The marker is the index of a subentity, or 0 for
  // all.
  Kstx::ErrorStatus getOsnapPoints(KxDb::OsnapMode mode, int marker, const KxGePoint3d& pickPoint,
                                   const KxGePoint3d& lastPoint, const KxGeMatrix3d& viewTransform,
                                   KxArray<KxGePoint3d>& points) const;
  Kstx::ErrorStatus intersectWith(const KxDbEntity* other, KxDb::Intersect type,
                                  KxArray<KxGePoint3d>& points) const;
  // The part that the path names, as an entity of its own; null when there is none.
  virtual KxDbEntity* subentPtr(const KxDbFullSubentPath& path) const;

  // What gives the entity its shape; where a class names no points, its whole moves with them.
  virtual KxArray<KxGePoint3d> getStretchPoints() const;
  virtual Kstx::ErrorStatus moveStretchPointsAt(const KxArray<int>& indices, const KxGeVector3d& offset);

  // Both with all that belongs to it.
  Kstx::ErrorStatus highlight(const KxDbFullSubentPath& path = kNullSubent, bool highlightAll = false) const;
  Kstx::ErrorStatus unhighlight(const KxDbFullSubentPath& path = kNullSubent,
                                bool highlightAll = false) const;

  // Has it drawn anew, though none of its members changed.
  void recordGraphicsModified(bool modified = true) const;

  // Shows on the command line what the entity is.
  virtual void list() const;

 protected:
  unsigned subSetAttributes(KxGiSubEntityTraits* traits) override;
};
