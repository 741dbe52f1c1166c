#pragma once

#include "kxgs/view.h"
#include "win/types.h"

class KxApDocument;

// The view of a document that a pixel of its window lies in; null when it shows nothing there.
KxGsView* vrtfViewAtPixel(const POINT& pixel, const KxApDocument* document);
