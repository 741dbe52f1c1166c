/*
 * Drops the point onto both lines and takes the middle between the feet.
 */
#include "kxbase/midway.h"

KxGePoint3d midwayBetween(const KxGeLine3d& a, const KxGeLine3d& b, const KxGePoint3d& beside) {
  const KxGePoint3d first = a.closestPointTo(beside);
  return first + (b.closestPointTo(beside) - first) * 0.5;
}
