/*
 * Gives the factor from hundredths of a millimetre to drawing units, millimetres where
 * measurement() isn't zero and inches otherwise.
 */
#include "kxcore/ole_units.h"

#include "kxdb/database.h"

double oleUnitsPerHundredth(const KxDbDatabase& drawing) {
  return drawing.measurement() ? 1.0 / 100 : 1.0 / 2540;
}
