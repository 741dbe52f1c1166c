#pragma once

#include "host/kxgs/gs_view.h"

class KxDbObject;

// Between a view on the screen and what the drawing keeps of it: a viewport of model space or of a layout, or
// a view with a name.

void showKept(const KxDbObject& kept, GsView& view);
// Changes nothing when the view shows what the drawing keeps.
void keepView(const GsView& view, KxDbObject& kept);
bool showsKept(const GsView& view, const KxDbObject& kept);
