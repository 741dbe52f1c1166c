#pragma once

#include "kxbase/geometry.h"

class KxApDocument;
class KxDbDatabase;
class KxGsView;

// Between world coordinates and the user's coordinate system of the working drawing.
bool kxdbUcsMatrix(KxGeMatrix3d& ucsToWorld, const KxDbDatabase* drawing);
KxGePoint3d kxdbWcs2Ucs(const KxGePoint3d& point);
KxGeVector3d kxdbWcs2Ucs(const KxGeVector3d& displacement);
KxGePoint3d kxdbUcs2Wcs(const KxGePoint3d& point);
KxGeVector3d kxdbUcs2Wcs(const KxGeVector3d& displacement);

// The point below a pixel, in the plane through the view's target; the document's current view when none is
// given.
KxGePoint3d vrtfPixel2Wcs(int x, int y, KxGsView* view, KxApDocument* document);
KxGePoint3d vrtfPixel2Ucs(int x, int y, KxGsView* view, KxApDocument* document);

// From the world to the pixels of a view, with y down; the current view of the current document when none is
// given.
KxGeMatrix3d vrtfWorld2Screen(KxGsView* view, KxApDocument* document);
KxGeMatrix3d vrtfScreen2World(KxGsView* view, KxApDocument* document);
