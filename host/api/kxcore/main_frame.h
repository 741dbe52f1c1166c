#pragma once

#include "afx/wnd.h"

// The window of the application; null when it has none.
CWnd* kxedGetKstxFrame();

HWND kdsw_kstxMainWnd();
// The one in which the user works on the current drawing; null when there is none.
HWND kdsw_kstxDocWnd();
CWnd* kxedGetKstxDwgView();
