#pragma once

#include "win/messages.h"

using WNDPROC = LRESULT (*)(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

constexpr DWORD WS_POPUP = 0x80000000;
constexpr DWORD WS_CHILD = 0x40000000;
constexpr DWORD WS_VISIBLE = 0x10000000;
constexpr DWORD WS_DISABLED = 0x08000000;
constexpr DWORD WS_BORDER = 0x00800000;
constexpr DWORD WS_GROUP = 0x00020000;
constexpr DWORD WS_TABSTOP = 0x00010000;

constexpr DWORD WS_EX_ACCEPTFILES = 0x00000010;

constexpr int SW_HIDE = 0;
constexpr int SW_SHOWNORMAL = 1;
constexpr int SW_SHOWNOACTIVATE = 4;
constexpr int SW_SHOW = 5;

LRESULT DefWindowProcW(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
LRESULT CallWindowProcW(WNDPROC procedure, HWND window, UINT message, WPARAM wParam, LPARAM lParam);

// With all its children and the windows that it owns.
BOOL DestroyWindow(HWND window);
BOOL IsWindow(HWND window);

// The parent of a child, the owner of any other window.
HWND GetParent(HWND window);
BOOL IsChild(HWND ancestor, HWND window);
HWND GetDlgItem(HWND window, int id);
int GetDlgCtrlID(HWND window);

int GetWindowTextLengthW(HWND window);
int GetWindowTextW(HWND window, LPWSTR buffer, int size);
BOOL SetWindowTextW(HWND window, LPCWSTR text);

// In front of the others that have the same parent.
BOOL BringWindowToTop(HWND window);
BOOL ShowWindow(HWND window, int show);
BOOL IsWindowVisible(HWND window);
BOOL EnableWindow(HWND window, BOOL enable);
BOOL IsWindowEnabled(HWND window);

BOOL GetWindowRect(HWND window, RECT* rect);
BOOL GetClientRect(HWND window, RECT* rect);
BOOL MoveWindow(HWND window, int x, int y, int width, int height, BOOL repaint);
BOOL ClientToScreen(HWND window, POINT* point);
BOOL ScreenToClient(HWND window, POINT* point);

// Answers the window that had the focus before. A disabled window does not take it.
HWND SetFocus(HWND window);
HWND GetFocus();
// The top window above the one that has the focus.
HWND GetActiveWindow();
HWND SetCapture(HWND window);
HWND GetCapture();
BOOL ReleaseCapture();
