#include "dialogs/control_tips.h"

#include "access/local_message.h"

void ControlTips::explain(CWnd& window, std::span<const ControlTip> tips) {
  constexpr int kMaxWidth = 360;
  tips_.Create(&window, TTS_ALWAYSTIP);
  tips_.SetMaxTipWidth(kMaxWidth);
  for (const ControlTip& tip : tips)
    tips_.AddTool(window.GetDlgItem(tip.control), messageText(tip.message, tip.text));
  tips_.Activate(TRUE);
}

void ControlTips::relay(MSG* message) {
  if (tips_.m_hWnd) tips_.RelayEvent(message);
}
