#include "host/kxdb/entities/listing.h"

#include "kxcore/print.h"
#include "kxcore/units.h"

KxString shownLength(double value) {
  KxString text;
  kxdbRToS3(value, -1, -1, text);
  return text;
}

KxString shownAngle(double angle) {
  KxString text;
  kxdbAngToS(angle, -1, -1, text);
  return text;
}

void listPoint(const wchar_t* name, const KxGePoint3d& point) {
  kxutPrintf(L"  %s X=%s Y=%s Z=%s\n", name, shownLength(point.x), shownLength(point.y),
             shownLength(point.z));
}
