/*
 * Lets the user choose a font by name, size and boldness in a dialog whose template the caller
 * names in m_cf. DoModal runs a Window that fills its controls from font_; its OnOK checks the
 * input and writes it back, so font_ changes only on a valid OK.
 */
#include "afx/font_dialog.h"

#include <algorithm>
#include <cwchar>

#include "afx/dialog.h"
#include "platform/dialogs/template.h"
#include "platform/machine/machine.h"
#include "platform/machine/modules.h"

namespace {

// The numbers that the system's own dialog has.
constexpr int kName = 1136, kStyle = 1137, kSize = 1138;
constexpr int kPixelsPerInch = 96, kPointsPerInch = 72;

// Rounds to the nearest point at 96 pixels an inch: a height of -16 gives (16 * 72 + 48) / 96 =
// 12.
int pointsOf(LONG height) {
  return (std::abs(height) * kPointsPerInch + kPixelsPerInch / 2) / kPixelsPerInch;
}
// Negative, because a LOGFONTW takes that as the height of the characters themselves; 12 points
// give -(1152 + 36) / 72 = -16.
LONG heightOf(long points) {
  return static_cast<LONG>(-(points * kPixelsPerInch + kPointsPerInch / 2) / kPointsPerInch);
}

}  // namespace

class CFontDialog::Window : public CDialog {
 public:
  Window(const DialogTemplate& from, CFontDialog& dialog) : CDialog(from, dialog.parent_), dialog_(dialog) {}

 protected:
  BOOL OnInitDialog() override {
    SetDlgItemText(kName, dialog_.font_.lfFaceName);
    SetDlgItemText(kSize, std::to_wstring(pointsOf(dialog_.font_.lfHeight)).c_str());
    CheckDlgButton(kStyle, dialog_.font_.lfWeight >= FW_BOLD);
    return CDialog::OnInitDialog();
  }

  void OnOK() override {
    CString name, size;
    GetDlgItemText(kName, name);
    GetDlgItemText(kSize, size);
    // Text that is no number gives 0, which the check for less than 1 point refuses.
    const long points = std::wcstol(size, nullptr, 10);
    const CHOOSEFONTW& limits = dialog_.m_cf;
    const bool fits =
        !(limits.Flags & CF_LIMITSIZE) || (points >= limits.nSizeMin && points <= limits.nSizeMax);
    LOGFONTW& font = dialog_.font_;
    if (name.GetLength() == 0 || name.GetLength() >= static_cast<int>(std::size(font.lfFaceName)) ||
        points < 1 || !fits) {
      MessageBoxW(m_hWnd, Machine::current().modules.caption(L"没有这种字体或字号。"), nullptr,
                  MB_ICONEXCLAMATION);
      return;
    }
    // copy_n adds no terminator, so these zeros supply it; the length check above leaves room for
    // one.
    std::fill(std::begin(font.lfFaceName), std::end(font.lfFaceName), L'\0');
    std::copy_n(static_cast<LPCWSTR>(name), name.GetLength(), font.lfFaceName);
    font.lfHeight = heightOf(points);
    // Only two weights come back: a font of weight 900 shows as bold and returns as 700.
    font.lfWeight = IsDlgButtonChecked(kStyle) ? FW_BOLD : FW_NORMAL;
    CDialog::OnOK();
  }

 private:
  CFontDialog& dialog_;
};

CFontDialog::CFontDialog(const LOGFONTW* initial, DWORD flags, CDC*, CWnd* parent)
    : m_cf{.Flags = flags}, font_(initial ? *initial : LOGFONTW()), parent_(parent) {}
CFontDialog::~CFontDialog() = default;

std::intptr_t CFontDialog::DoModal() {
  const bool isNamed = m_cf.Flags & CF_ENABLETEMPLATE && m_cf.lpTemplateName;
  const DialogTemplate* from = isNamed ? Machine::current().modules.findDialog(m_cf.lpTemplateName) : nullptr;
  return from ? Window(*from, *this).DoModal() : -1;
}
