#pragma once

#include "win/types.h"

// Text that takes more than one key for a character: it is composed in place, and then accepted or given up.

struct HIMC__;
using HIMC = HIMC__*;
struct HKL__;
using HKL = HKL__*;

// What a WM_IME_COMPOSITION tells of in its second parameter, and what can be read.
constexpr DWORD GCS_COMPSTR = 0x0008;
constexpr DWORD GCS_CURSORPOS = 0x0080;
constexpr DWORD GCS_RESULTSTR = 0x0800;

// Null where nothing can be composed.
HIMC ImmGetContext(HWND window);
BOOL ImmReleaseContext(HWND window, HIMC context);
// Answers the length in bytes; without a buffer nothing is copied.
LONG ImmGetCompositionStringW(HIMC context, DWORD kind, void* buffer, DWORD size);

constexpr DWORD CFS_CANDIDATEPOS = 0x0040;

// Where the list of possible characters is shown.
struct CANDIDATEFORM {
  DWORD dwIndex = 0;
  DWORD dwStyle = 0;
  POINT ptCurrentPos;
  RECT rcArea;
};
BOOL ImmSetCandidateWindow(HIMC context, CANDIDATEFORM* place);

HKL GetKeyboardLayout(DWORD thread);
// Answers the layout that was active before.
HKL ActivateKeyboardLayout(HKL layout, UINT options);
