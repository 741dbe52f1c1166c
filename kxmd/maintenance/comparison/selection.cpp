/*
 * Prompts for the objects to compare, limited to the kinds in the filter, and then for a reference
 * point, which is stored in world coordinates.
 */
#include "maintenance/comparison/selection.h"

#include "access/local_message.h"
#include "access/owned.h"
#include "access/selected_objects.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/prompts.h"

int selectComparisonObjects(ComparedObjects& objects) {
  // The -4 entries bracket the types as alternatives; without them an object would have to match
  // every type at once.
  const ResultBuffers comparable(kxutBuildList(-4, L"<OR", 0, L"POINT", 0, L"LINE", 0, L"CIRCLE", 0, L"ARC",
                                               0, L"ELLIPSE", 0, L"LWPOLYLINE", -4, L"OR>"));
  const KxString prompt =
      messageText(45087, L"\nSelect objects(point,line,circle,arc,ellipse arc,polyline): ");
  SelectionSet chosen;
  const int status = kxedSSGet(L":C:$:P", prompt, chosen.name, comparable.get());
  if (status != RTNORM) return status;
  // The ids are replaced before the point is asked for, so they have changed even when the status
  // isn't RTNORM.
  objects.ids = objectsOf(chosen.name);
  KxGePoint3d reference;
  const int asked = kxedGetPoint(nullptr, messageText(45090, L"\nSpecify the reference point: "), reference);
  if (asked == RTNORM) objects.reference = kxdbUcs2Wcs(reference);
  return asked;
}
