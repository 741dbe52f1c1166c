#pragma once

#include "kxbase/geometry.h"

class CDViewImpl;

// The options of DVIEW. Each lets the user change the view, and puts it back when he cancels; without a view
// there is nothing to do.

// Turns the view by two angles behind each other, or by a drag from the point when it was picked.
void dviewRotation(CDViewImpl& dview, const KxGePoint3d& point);
void dviewCamera(CDViewImpl& dview);
void dviewTarget(CDViewImpl& dview);
void dviewPoints(CDViewImpl& dview);
void dviewDistance(CDViewImpl& dview);
void dviewPan(CDViewImpl& dview);
void dviewZoom(CDViewImpl& dview);
void dviewTwist(CDViewImpl& dview);
