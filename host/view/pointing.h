#pragma once

#include "kxbase/geometry.h"

class KxDbDatabase;
class KxGsView;

// Where the line of sight through a pixel meets the plane on which the user draws. Where it runs along that,
// or meets it only behind the camera, the point lies in the plane through the view's target.
KxGePoint3d pointedAt(const KxGsView& view, const KxGePoint3d& pixel, const KxDbDatabase& drawing);
