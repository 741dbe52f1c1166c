#pragma once

#include "kxbase/geometry.h"
#include "kxdb/color.h"
#include "kxdb/object.h"

namespace KxDb {
enum Visibility : int { kVisible = 0, kInvisible = 1 };
constexpr int kLineWeightByLayer = -1;  // others are hundredths of a millimetre
}  // namespace KxDb

#define KXDB_ENTITY_MEMBERS(F, OWN)                                   \
  F(KxDbHardPointerId, layerId, setLayer, {})                         \
  F(KxCmColor, color, setColor, KxCmColor(KxCmEntityColor::kByLayer)) \
  F(KxDbHardPointerId, linetypeId, setLinetype, {})                   \
  F(double, linetypeScale, setLinetypeScale, 1)                       \
  F(int, lineWeight, setLineWeight, KxDb::kLineWeightByLayer)         \
  F(KxDb::Visibility, visibility, setVisibility, KxDb::kVisible)

// What can be drawn and lies on a layer, which also gives the linetype when there is none. Entities also live
// without a drawing, for example as previews.
class KxDbEntity : public KxDbObject {
  KXRX_DECLARE(KxDbEntity)
  KXDB_MEMBERS(KXDB_ENTITY_MEMBERS)

 public:
  // An entity that can't take the new shape stays as it is.
  virtual Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform);

  // Both with all that belongs to it.
  Kstx::ErrorStatus highlight() const;
  Kstx::ErrorStatus unhighlight() const;

  // Shows on the command line what the entity is.
  virtual void list() const;

 protected:
  unsigned subSetAttributes(KxGiSubEntityTraits* traits) override;
};
