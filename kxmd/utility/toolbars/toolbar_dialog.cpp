#include "utility/toolbars/toolbar_dialog.h"

#include <cstdlib>

#include "access/host_access.h"
#include "kxcore/frame_services.h"
#include "kxcore/main_frame.h"
#include "kxcore/toolbars.h"
#include "utility/toolbars/toolbar_commands.h"
#include "win/metrics.h"

namespace {
constexpr UINT kTemplate = 40400;
constexpr int kToolbars = 40401;

void redrawFrame() {
  if (CVrFrameServices* frame = hostFrameServices()) frame->updateFrame();
  if (const CWnd* window = kxedGetKstxFrame())
    RedrawWindow(window->m_hWnd, nullptr, nullptr,
                 RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN | RDW_UPDATENOW | RDW_FRAME);
}

}  // namespace

BEGIN_MESSAGE_MAP(CToolbarSelectD, CKxUiDialog)
ON_CONTROL(CLBN_CHKCHANGE, kToolbars, &CToolbarSelectD::OnCheckChange)
ON_BN_CLICKED(IDHELP, &CKdUiDialog::DoDialogHelp)
END_MESSAGE_MAP()

CToolbarSelectD::CToolbarSelectD() : CKxUiDialog(kTemplate) {}

BOOL CToolbarSelectD::OnInitDialog() {
  CKxUiDialog::OnInitDialog();
  constexpr int kSpace = 4;
  toolbars_.SubclassDlgItem(kToolbars, this);
  LOGFONTW font{};
  SystemParametersInfoW(SPI_GETICONTITLELOGFONT, sizeof font, &font, 0);
  toolbars_.SetItemHeight(0, static_cast<UINT>(std::abs(font.lfHeight) + kSpace));
  if (const CVrToolbars* all = hostToolbars())
    for (int i = 0; i < all->count(); ++i) {
      toolbars_.AddString(all->name(i));
      toolbars_.SetCheck(i, all->isVisible(i));
      shownBefore_.push_back(all->isVisible(i));
    }
  return TRUE;
}

void CToolbarSelectD::OnCheckChange() {
  const int current = toolbars_.GetCurSel();
  CVrToolbars* all = hostToolbars();
  if (current < 0 || !all) return;
  all->show(current, toolbars_.GetCheck(current) != 0);
  redrawFrame();
}

void CToolbarSelectD::OnOK() {
  if (CVrToolbars* all = hostToolbars()) all->commit();
  CKxUiDialog::OnOK();
}

void CToolbarSelectD::OnCancel() {
  if (CVrToolbars* all = hostToolbars()) {
    for (int i = 0; const bool wasShown : shownBefore_) all->show(i++, wasShown);
    redrawFrame();
  }
  CKxUiDialog::OnCancel();
}
