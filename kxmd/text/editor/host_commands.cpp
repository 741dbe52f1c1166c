#include "kxcore/print.h"
#include "text/editor/commands.h"
#include "text/editor/session.h"
#include "win/files.h"
#include "win/shell.h"

// What others than the editor do.

// By its whole path: a program of that name beside a drawing is not the one.
void InplaceCommands::showCharacterMap(InplaceSession& session, unsigned) {
  wchar_t folder[MAX_PATH];
  if (!GetSystemDirectoryW(folder, MAX_PATH)) return;
  const KxString program = KxString(folder) + L"\\charmap.exe";
  ShellExecuteW(session.drawingView, L"open", program, nullptr, nullptr, SW_SHOWNORMAL);
}

// Where the formatting panel joins in.
void InplaceCommands::toggleToolbar(InplaceSession&, unsigned) {
  kxutPrintf(L"The formatting panel is not available yet.\n");
}
