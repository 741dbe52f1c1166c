#pragma once

#include "kxdb/entity.h"

// What STRETCH caught of an object that may follow others.
struct CaughtPoints {
  KxArray<int> indices = KxArray<int>();  // of its points
  bool withText = false;
};

// Whether others give the object its place: a dimension or a leader.
bool mayFollow(const KxDbEntity& entity);
// To be called when everything else has been stretched. What follows other objects is placed by these; the
// rest goes along with what was caught.
Kstx::ErrorStatus stretchFollowing(KxDbObjectId id, const CaughtPoints& caught, const KxGeVector3d& way);
