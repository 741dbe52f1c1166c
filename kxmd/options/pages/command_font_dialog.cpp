/*
 * Lets the user pick a fixed-pitch screen font of 4 to 14 points for the command line, starting
 * from the current one, and stores it after OK.
 */
#include "options/pages/command_font_dialog.h"

#include "kxcore/display_settings.h"
#include "win/dialog.h"

CCmdBarFontDialog::CCmdBarFontDialog(const LOGFONTW& font, CWnd* parent)
    : CFontDialog(&font, CF_SCREENFONTS | CF_FIXEDPITCHONLY | CF_LIMITSIZE | CF_ENABLETEMPLATE, nullptr,
                  parent) {
  m_cf.lpTemplateName = L"CMDBARFONTDLG";
  m_cf.nSizeMin = 4;
  m_cf.nSizeMax = 14;
}

void chooseCommandFont(CWnd* parent) {
  LOGFONTW font;
  kxedGetCmdBarFont(font);
  CCmdBarFontDialog dialog(font, parent);
  if (dialog.DoModal() != IDOK) return;
  dialog.GetCurrentFont(&font);
  kxedSetCmdBarFont(font);
}
