#pragma once

#include "afx/wnd.h"

// The window of the application; null when it has none.
CWnd* kxedGetKstxFrame();
