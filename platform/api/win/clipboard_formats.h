#pragma once

#include "win/clipboard.h"

// Plain text up to a 0. Where the clipboard has one of them it has the other too.
constexpr UINT CF_TEXT = 1;     // in the system's code page
constexpr UINT CF_OEMTEXT = 7;  // in that of consoles
constexpr UINT CF_UNICODETEXT = 13;

// Also while another program has the clipboard open.
BOOL IsClipboardFormatAvailable(UINT format);
