#pragma once

#include "win/memory.h"

// Fails while the clipboard is open.
BOOL OpenClipboard(HWND window);
BOOL CloseClipboard();

// The rest needs the clipboard open. Emptying it makes the window that has it open its owner.
BOOL EmptyClipboard();
// The memory then belongs to the clipboard. Null when it wasn't taken.
HGLOBAL SetClipboardData(UINT format, HGLOBAL memory);
// The memory stays the clipboard's. Null when it has nothing in this format.
HGLOBAL GetClipboardData(UINT format);

// Null also when the owner is gone.
HWND GetClipboardOwner();

// The same number for the same name in every process, from 0xC000 on.
UINT RegisterClipboardFormatW(LPCWSTR name);
