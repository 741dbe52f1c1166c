#include "tables/toolbar/message_box.h"

#include "access/display_scale.h"
#include "access/local_message.h"
#include "win/bitmaps.h"
#include "win/keys.h"
#include "win/system_menu.h"
#include "win/window_place.h"

namespace TableUITools {

namespace {

constexpr UINT kTemplate = 43337;
constexpr int kHidden = 43338, kCheck = 43339;
constexpr int kButtonBand = 35;

void makeFont(CFont& font, int height, int weight) {
  LOGFONTW look;
  GetFontDescription(GetStockObject(DEFAULT_GUI_FONT), &look);
  look.lfHeight = -height;
  look.lfWeight = weight;
  font.CreateFontIndirect(&look);
}

}  // namespace

CMessageBoxEx::CMessageBoxEx(CWnd* parent)
    : CKxUiDialog(kTemplate, parent),
      secondColor(GetSysColor(COLOR_WINDOWTEXT)),
      okCaption(messageText(45257, L"确定")),
      cancelCaption(messageText(45258, L"取消")),
      topMargin(scaleForDpi(10)),
      halfLineGap(scaleForDpi(5)),
      textLeft(scaleForDpi(50)) {
  makeFont(normal_, scaleForDpi(12), 400);
  makeFont(bold_, scaleForDpi(15), 500);
}

CMessageBoxEx::~CMessageBoxEx() = default;

BEGIN_MESSAGE_MAP(CMessageBoxEx, CKxUiDialog)
ON_BN_CLICKED(kCheck, &CMessageBoxEx::OnCheck)
ON_WM_PAINT()
END_MESSAGE_MAP()

BOOL CMessageBoxEx::OnInitDialog() {
  CKxUiDialog::OnInitDialog();
  if (size.cx > 0 && size.cy > 0)
    SetWindowPos(m_hWnd, nullptr, 0, 0, size.cx, size.cy, SWP_NOMOVE | SWP_NOZORDER);
  SetWindowText(caption);
  SetDlgItemText(IDOK, okCaption);
  SetDlgItemText(IDCANCEL, cancelCaption);
  SetDlgItemText(kCheck, checkCaption);
  CheckDlgButton(kCheck, isChecked);
  GetDlgItem(kHidden)->ShowWindow(SW_HIDE);
  GetDlgItem(IDOK)->ShowWindow(showsOk ? SW_SHOW : SW_HIDE);
  GetDlgItem(kCheck)->ShowWindow(showsCheck ? SW_SHOW : SW_HIDE);
  if (!allowsEscape) ::EnableMenuItem(GetSystemMenu(m_hWnd, FALSE), SC_CLOSE, MF_BYCOMMAND | MF_GRAYED);
  fitHeight();
  placeButtons();
  if (choosesDefaultButton) chooseDefaultButton();
  if (focusesHiddenControl) GetDlgItem(kHidden)->SetFocus();
  return FALSE;
}

// Esc and the close box end here too.
void CMessageBoxEx::OnCancel() {
  if (allowsEscape || GetFocus() == GetDlgItem(IDCANCEL)->GetSafeHwnd()) CKxUiDialog::OnCancel();
}

BOOL CMessageBoxEx::PreTranslateMessage(MSG* message) {
  if (!allowsEscape && message->message == WM_KEYDOWN && message->wParam == VK_ESCAPE) return TRUE;
  return CKxUiDialog::PreTranslateMessage(message);
}

int CMessageBoxEx::drawLines(CDC& context, UINT format) {
  CRect client;
  GetClientRect(&client);
  const int right = client.right - scaleForDpi(10);
  int top = topMargin;
  for (std::size_t i = 0; i < lines.size(); ++i) {
    const Line& line = lines[i];
    CFont* const before = context.SelectObject(line.isBold ? &bold_ : &normal_);
    context.SetTextColor(line.color);
    CRect place(textLeft, top, right, client.bottom);
    const bool isLast = i + 1 == lines.size();
    top += context.DrawText(line.text.kszPtr(), &place, DT_WORDBREAK | format) +
           (isLast && icon != kNoIcon ? scaleForDpi(30) : 2 * halfLineGap);
    context.SelectObject(before);
  }
  return top;
}

void CMessageBoxEx::fitHeight() {
  CRect window, client;
  GetWindowRect(&window);
  GetClientRect(&client);
  CClientDC context(this);
  const int wanted = drawLines(context, DT_CALCRECT) + scaleForDpi(kButtonBand);
  SetWindowPos(m_hWnd, nullptr, 0, 0, window.Width(), window.Height() - client.Height() + wanted,
               SWP_NOMOVE | SWP_NOZORDER);
}

void CMessageBoxEx::placeButtons() {
  CRect client;
  GetClientRect(&client);
  const int margin = scaleForDpi(5), gap = scaleForDpi(2), bottom = client.bottom - margin;
  int right = client.right - margin;
  for (const int id : {IDCANCEL, IDOK}) {
    CRect place;
    GetDlgItem(id)->GetWindowRect(&place);
    GetDlgItem(id)->MoveWindow({right - place.Width(), bottom - place.Height(), right, bottom});
    right -= place.Width() + gap;
  }
  CRect check;
  GetDlgItem(kCheck)->GetWindowRect(&check);
  GetDlgItem(kCheck)->MoveWindow({margin, bottom - check.Height(), margin + check.Width(), bottom});
}

void CMessageBoxEx::chooseDefaultButton() {
  CWnd* const button = GetDlgItem(showsOk ? IDOK : IDCANCEL);
  GetDlgItem(kHidden)->ModifyStyle(BS_DEFPUSHBUTTON, 0);
  button->ModifyStyle(0, BS_DEFPUSHBUTTON);
  button->SetFocus();
}

void CMessageBoxEx::OnPaint() {
  constexpr std::uintptr_t kSystemIcons[] = {0, 32515, 32516, 32514, 32513};
  constexpr int kIconSize = 32;
  CPaintDC context(this);
  CRect client;
  GetClientRect(&client);
  context.FillSolidRect(&client, GetSysColor(COLOR_WINDOW));
  if (icon != kNoIcon) {
    const auto picture = static_cast<HICON>(
        LoadImageW(nullptr, MAKEINTRESOURCEW(kSystemIcons[icon]), IMAGE_ICON, kIconSize, kIconSize, 0));
    if (picture) DrawIconEx(context.m_hDC, scaleForDpi(10), scaleForDpi(10), picture, kIconSize, kIconSize);
    if (picture) DestroyIcon(picture);
  }
  context.SetBkMode(TRANSPARENT);
  drawLines(context, 0);
  const CRect band(0, client.bottom - scaleForDpi(kButtonBand), client.right, client.bottom);
  context.FillSolidRect(&band, GetSysColor(COLOR_BTNFACE));
}

}  // namespace TableUITools
