#pragma once

#include "host/kxgi/picture.h"

class KxDbDatabase;
class SurfaceViews;

// The current space as the user sees it: on the paper of a layout with what the viewports show of the model,
// and in such a viewport cut along its outline.
void drawSeen(Picture& picture, SurfaceViews& views, const KxDbDatabase& drawing);

// Whether the viewport in which the user works reaches to a point of the world.
bool isSeenInWork(const KxDbDatabase& drawing, const KxGePoint3d& point);
// Whether it shows any of a picture.
bool isSeenInWork(const KxDbDatabase& drawing, const Picture& picture);
// Whether it shows only a part of the space.
bool isCutInWork(const KxDbDatabase& drawing);
