#pragma once

#include "kxcore/drawing_view.h"

class CVrDocContext;
class KxApDocument;

// Ways to the parts of a drawing view. Each answers null where one on the way is missing.
CVrDocContext* contextOfWindow(HWND window);
CVrInputCenter* currentDrawingView();
CVrInputCenter* drawingViewOf(CVrDocContext* context);
IKstxDrawingSurface* surfaceOf(CVrInputCenter* view);
KxGsView* gsViewOf(CVrInputCenter* view);
KxGsView* currentGraphicsView();
