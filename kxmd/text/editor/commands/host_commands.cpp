#include "access/variables.h"
#include "kstx/palette_set.h"
#include "text/editor/commands/commands.h"
#include "text/editor/session.h"
#include "text/view/panel.h"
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

// A hidden panel always appears. One that is hidden stays so only while the ribbon stands in for it.
void InplaceCommands::toggleToolbar(InplaceSession& session, unsigned) {
  constexpr int kNever = 0, kAlways = 1, kWithoutRibbon = 2;
  const int hidden = RibbonPeleteSetIsVisible() ? kWithoutRibbon : kNever;
  setIntegerVariable(L"MTEXTTOOLBAR", isInplaceToolbarVisible() ? hidden : kAlways);
  session.notifyObservers(kPanelShownChanged);
}
