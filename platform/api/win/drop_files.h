#pragma once

#include "win/types.h"

struct HDROP__;
using HDROP = HDROP__*;  // files that were dropped on a window, in a WM_DROPFILES

void DragAcceptFiles(HWND window, BOOL accept);
// Answers the name's length; without a buffer and for the file 0xFFFFFFFF how many there are.
UINT DragQueryFileW(HDROP drop, UINT file, LPWSTR buffer, UINT size);
BOOL DragQueryPoint(HDROP drop, POINT* point);
// Frees what the message brought.
void DragFinish(HDROP drop);
