#include "access/round.h"

#include "kxbase/error.h"

int roundToInt(double value) {
  const double rounded = value >= 0 ? value + 0.5 : value - 0.5;
  if (rounded >= -2147483648.0 && rounded <= 2147483647.0) return static_cast<int>(rounded);
  throw KxError(KstxEx::eIntegerOverflow);
}
