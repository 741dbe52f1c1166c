#pragma once

#include "kxbase/geometry.h"

class KxDbDatabase;

// The user's coordinate system as a drawing keeps it: one for the model and one for paper. It is that of the
// space in which he works.
struct UserAxes {
  explicit UserAxes(const KxDbDatabase& drawing);
  void applyTo(KxDbDatabase& drawing) const;

  bool isOfPaper;
  KxGePoint3d origin;
  KxGeVector3d x;
  KxGeVector3d y;

  friend bool operator==(const UserAxes&, const UserAxes&) = default;
};

// How high a point lies whose height isn't given; paper is flat.
double elevationInWork(const KxDbDatabase& drawing);
