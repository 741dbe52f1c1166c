#include "session/windows.h"

#include "access/host_access.h"
#include "access/local_message.h"
#include "access/prompt_buffers.h"
#include "afx/wnd.h"
#include "kxbase/status.h"
#include "kxcore/frame_services.h"
#include "kxcore/host_ui.h"
#include "kxcore/main_window.h"
#include "kxcore/prompts.h"
#include "kxcore/status_bar.h"
#include "kxcore/system.h"

namespace {

void setCleanScreen(bool clean) {
  CVrSystem* system = CVrSystem::instance();
  CVrMainWindow* window = system ? system->vrMainWindow() : nullptr;
  CVrHostUi* bars = getHostUiObject();
  if (!window || !bars || window->isCleanScreen() == clean) return;
  bars->showInterfaceBars(!clean);
  window->setCleanScreen(clean);
}

void arrange(UINT message, WPARAM how = 0) {
  constexpr int kClientArea = 0xE900;
  CVrFrameServices* services = hostFrameServices();
  const CWnd* frame = services ? services->mainFrame() : nullptr;
  if (frame) SendMessageW(GetDlgItem(frame->GetSafeHwnd(), kClientArea), message, how, 0);
}

}  // namespace

void cmdCleanscreenon() { setCleanScreen(true); }
void cmdCleanscreenoff() { setCleanScreen(false); }

void cmdWcascade() { arrange(WM_MDICASCADE); }
void cmdWhtile() { arrange(WM_MDITILE, MDITILE_HORIZONTAL); }
void cmdWvtile() { arrange(WM_MDITILE, MDITILE_VERTICAL); }
void cmdWiarrange() { arrange(WM_MDIICONARRANGE); }

void cmdSyswindows() {
  const struct {
    const wchar_t* keyword;
    void (*command)();
  } choices[] = {{L"Cascade", cmdWcascade},
                 {L"Horizontal", cmdWhtile},
                 {L"Vertical", cmdWvtile},
                 {L"Arrangeicons", cmdWiarrange}};
  kxedInitGet(RSG_NONULL, keywordText(10211,
                                      L"Cascade Horizontal Vertical Arrangeicons "
                                      L"_Cascade Horizontal Vertical Arrangeicons"));
  wchar_t answer[132];
  const KxString prompt = messageText(31431, L"\n输入选项 [层叠(C)/水平平铺(H)/垂直平铺(V)/排列图标(A)]: ");
  if (getKwordBuf132(prompt, answer) != RTNORM) return;
  for (const auto& choice : choices)
    if (text::equalNoCase(answer, choice.keyword)) choice.command();
}

void cmdTraysettings() {
  if (KxApStatusBar* bar = kxedGetApplicationStatusBar()) bar->showTraySettings();
}

void cmdWindowmanager() {
  if (CVrFrameServices* services = hostFrameServices()) services->showWindowManager();
}
