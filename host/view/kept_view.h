#pragma once

#include "host/kxgs/gs_view.h"

class KxDbObject;

// Leads from the axes of whoever looks (x to the right, y up, z towards him) to the world's.
KxGeMatrix3d axesOfView(const KxGeVector3d& direction, double twist);

// How far a view is turned about the line of sight; a smaller turn than the least is none.
constexpr double kLeastTwist = 1e-10;
double twistOf(const KxGsView& view);

// Between a view on the screen and what the drawing keeps of it: a viewport of model space or of a layout, or
// a view with a name.

void showKept(const KxDbObject& kept, GsView& view);
// Has the drawing keep all that the view shows.
void takeView(const GsView& view, KxDbObject& kept);
// The same, but changes nothing when the view shows what the drawing keeps already.
void keepView(const GsView& view, KxDbObject& kept);
bool showsKept(const GsView& view, const KxDbObject& kept);
