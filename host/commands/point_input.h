#pragma once

#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/prompts.h"

// A point in the user's own coordinates.
inline bool askUserPoint(const wchar_t* prompt, KxGePoint3d& point, const KxGePoint3d* base = nullptr) {
  return kxedGetPoint(base, prompt, point) == RTNORM;
}

// Of the plane in which the user draws.
inline KxGeVector3d planeNormal() { return kxdbUcs2Wcs(KxGeVector3d::kZAxis); }
