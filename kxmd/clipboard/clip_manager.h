#pragma once

#include "kxcore/clip_manager.h"

// What the clipboard has for drawings; null when nobody knows.
ClipManager* getClipManager();

// Whether the clipboard has copied objects.
bool hasClipboardDrawing();
