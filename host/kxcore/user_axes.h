#pragma once

#include "kxbase/geometry.h"

class KxDbDatabase;

// The user's coordinate system as a drawing keeps it.
struct UserAxes {
  explicit UserAxes(const KxDbDatabase& drawing);
  void applyTo(KxDbDatabase& drawing) const;

  KxGePoint3d origin;
  KxGeVector3d x;
  KxGeVector3d y;
};
