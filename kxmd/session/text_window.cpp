#include "session/text_window.h"

#include "access/host_access.h"
#include "access/local_message.h"
#include "access/variables.h"
#include "kxcore/frame_services.h"
#include "kxcore/text_window.h"
#include "win/dialog.h"

void cmdTextscr() { kxedTextScr(); }
void cmdGraphscr() { kxedGraphScr(); }
void cmdCopyhist() { kxedCopyHistToClip(); }

void cmdCommandline() {
  if (CVrFrameServices* services = hostFrameServices()) services->showCommandLine(true, 0);
}

void cmdCommandlinehide() {
  CVrFrameServices* services = hostFrameServices();
  if (!services) return;
  if (integerVariable(L"CMDACTIVE") && !isScriptOrAppCommandActive()) {
    const KxString caption = messageText(32161, L"命令行-关闭窗口");
    const KxString question =
        messageText(32162, L"是否关闭命令行窗口？\n要再次显示命令行窗口，请按CTRL+9组合键。");
    if (services->messageBox(caption, question, MB_YESNO) != IDYES) return;
  }
  services->showCommandLine(false, 0);
}

void cmdLogfileon() { setIntegerVariable(L"LOGFILEMODE", 1); }
void cmdLogfileoff() { setIntegerVariable(L"LOGFILEMODE", 0); }
