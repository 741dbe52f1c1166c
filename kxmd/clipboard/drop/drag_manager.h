#pragma once

#include "kxcore/drag_manager.h"

// Null when nobody follows what is dragged.
CVrDragManager* getDragManager();
