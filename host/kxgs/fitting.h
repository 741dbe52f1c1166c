#pragma once

#include <vector>

#include "kxgs/view.h"

// Moves the view and sizes its field so that it shows all the points, which are in its eye coordinates, as
// large as its proportions allow. A single point comes into the middle; the scale then stays.
void fitPoints(KxGsView& view, std::vector<KxGePoint3d> eye);

void scaleField(KxGsView& view, double factor);

// From the world to the directions of the view: right, up and towards the viewer.
KxGeMatrix3d axesOf(const KxGsView& view);
