/*
 * Replaces a picked point by the nearest snap point of the current space, measured on the screen,
 * and hands it back unchanged when snapping is off or finds nothing.
 */
#include "host/view/point_snap.h"

#include "host/host.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/dimensions/nearest_snap.h"
#include "kxcore/coordinates.h"
#include "kxdb/database.h"
#include "kxdb/services.h"

KxGePoint3d snapped(const KxGePoint3d& picked, const KxGePoint3d* level) {
  constexpr int kSwitchedOff = 16384;
  const Variables& variables = Host::current().variables;
  const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  const int modes = variables.integer(L"OSMODE");
  // The bit for switching off overrules the modes that stay set beside it: 16385 snaps to nothing,
  // though mode 1 is in it.
  if (!drawing || !modes || modes & kSwitchedOff) return picked;
  KxGeMatrix3d toScreen = vrtfWorld2Screen(nullptr, nullptr);
  // Has to be read before the next step clears that row. The cleared row makes points at different
  // depths count as equally near when they share a pixel.
  const KxGeVector3d sight{toScreen.entry[2][0], toScreen.entry[2][1], toScreen.entry[2][2]};
  for (double& depth : toScreen.entry[2]) depth = 0;
  const SnapBox box{.toBox = toScreen,
                    .middle = toScreen * picked,
                    .reach = static_cast<double>(variables.integer(L"PICKBOX")),
                    .modes = modes,
                    .sight = level ? sight : KxGeVector3d(),
                    .level = level ? *level : KxGePoint3d()};
  return nearestSnap(*drawing, drawing->currentSpaceId(), picked, box).value_or(picked);
}
