#include "host/frame/balloon.h"

#include "win/dialog.h"
#include "win/shell.h"

namespace {
constexpr int kLink = 1000;
}

BEGIN_MESSAGE_MAP(Balloon, CDialog)
ON_BN_CLICKED(kLink, &Balloon::OnLink)
END_MESSAGE_MAP()

Balloon::Balloon(const KxTrayItem* item, const KxTrayItemBubbleWindowControl& control)
    : CDialog(template_),
      item_(item),
      control_(control),
      template_{.caption = control_.title,
                .controls = {{kNoId, ControlKind::Label, control_.text},
                             {kLink, ControlKind::Push, control_.linkText},
                             {IDCANCEL, ControlKind::Push, L"\u00D7"}},
                .style = WS_POPUP} {}

void Balloon::close(int result) {
  if (!isOpen()) return;
  const KxTrayItemBubbleWindowControl told = control_;
  DestroyWindow();
  if (result == KxTrayItemBubbleWindowControl::kLinkFollowed)
    ShellExecuteW(nullptr, L"open", told.link, nullptr, nullptr, SW_SHOWNORMAL);
  if (told.callback) told.callback(told.data, result);
}
