#pragma once

// Opens a compiled help file at its start. Nothing happens where the system has no viewer for it.
void showHtmlHelp(const wchar_t* file);
// For the time when the module goes.
void releaseHtmlHelp();
