#pragma once

#include "kxgs/view.h"
#include "win/types.h"

class KxApDocument;

// The view of model space that a pixel of a document's window lies in, else the one where the user works;
// null when the document isn't open.
KxGsView* vrtfViewAtPixel(const POINT& pixel, const KxApDocument* document);
