#include "online/push_information.h"

#include "access/display_scale.h"
#include "access/local_message.h"
#include "afx/data_exchange.h"
#include "kxcore/main_frame.h"
#include "online/net/reply_text.h"
#include "win/files.h"
#include "win/keys.h"
#include "win/shell.h"
#include "win/text_ellipsis.h"
#include "win/window_place.h"

namespace {

constexpr int kPicture = 43402;
constexpr UINT kTextButton = 43403;
constexpr int kWidth = 368, kHeight = 190, kPictureHeight = 163;

}  // namespace

// --- the text button

CPushInfoStatic::~CPushInfoStatic() = default;

BEGIN_MESSAGE_MAP(CPushInfoStatic, CButton)
ON_WM_ERASEBKGND()
ON_WM_LBUTTONDOWN()
ON_WM_PAINT()
END_MESSAGE_MAP()

BOOL CPushInfoStatic::OnEraseBkgnd(CDC* context) {
  CRect area;
  GetClientRect(&area);
  context->FillSolidRect(&area, RGB(255, 255, 255));
  return TRUE;
}

// The owner destroys this button when it closes, which must not happen in here.
void CPushInfoStatic::OnLButtonDown(UINT, CPoint) {
  setPushInformationWanted(false);
  const HWND owner = ::GetParent(m_hWnd);
  if (owner && GetStyle() & WS_POPUP) ::PostMessageW(owner, WM_CLOSE, 0, 0);
}

void CPushInfoStatic::OnPaint() {
  CPaintDC context(this);
  CRect place, area;
  GetWindowRect(&place);
  GetClientRect(&area);
  POINT cursor;
  GetCursorPos(&cursor);
  CString text;
  GetWindowText(text);
  context.SetBkColor(RGB(255, 255, 255));
  context.SetTextColor(place.PtInRect(cursor) ? RGB(240, 0, 0) : RGB(121, 121, 121));
  context.DrawText(text, &area, DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_END_ELLIPSIS);
}

// --- the advertisement

CPushInformation::~CPushInformation() = default;

BEGIN_MESSAGE_MAP(CPushInformation, CKxUiDialog)
ON_MESSAGE(AdDelivery::kMessage, &CPushInformation::OnShow)
ON_WM_PAINT()
ON_WM_MOVE()
END_MESSAGE_MAP()

void CPushInformation::DoDataExchange(CDataExchange* exchange) {
  CKxUiDialog::DoDataExchange(exchange);
  DDX_Control(exchange, kPicture, picture_);
}

// At the lower right corner of the main window, above its status bar.
LRESULT CPushInformation::OnShow(WPARAM, LPARAM) {
  constexpr int kStatusBar = 24;
  const HWND frame = kdsw_kstxMainWnd();
  if (!delivery_->isDelivered || !IsWindow(frame) || IsIconic(frame)) return 0;
  RECT main;
  ::GetWindowRect(frame, &main);
  const int width = scaleForDpi(kWidth), height = scaleForDpi(kHeight);
  SetWindowPos(m_hWnd, HWND_NOTOPMOST, main.right - width, main.bottom - height - scaleForDpi(kStatusBar),
               width, height, SWP_NOACTIVATE | SWP_SHOWWINDOW);
  return 0;
}

RECT CPushInformation::textButtonPlace() const {
  RECT own;
  GetWindowRect(&own);
  const LONG left = own.left + scaleForDpi(200), top = own.top + scaleForDpi(3);
  return {left, top, left + scaleForDpi(130), top + scaleForDpi(25)};
}

void CPushInformation::makeTextButton() {
  if (textButton_.m_hWnd) return;
  textButton_.Create(L"Button", messageText(43551, L"近期不再提示"), WS_POPUP | WS_VISIBLE, textButtonPlace(),
                     this, kTextButton);
  setPushInformationWanted(true);
}

void CPushInformation::OnMove(int x, int y) {
  if (textButton_.m_hWnd) textButton_.MoveWindow(textButtonPlace());
  CKxUiDialog::OnMove(x, y);
}

// A picture that can't be shown would only be in the way of a new one.
void CPushInformation::OnPaint() {
  makeTextButton();
  const std::wstring& path = delivery_->icon.localPath;
  if (picture_.loadFile(path.c_str())) {
    drawPicture();
  } else {
    if (!path.empty()) DeleteFileW(path.c_str());
    textButton_.DestroyWindow();
    ShowWindow(SW_HIDE);
  }
  Default();
}

void CPushInformation::drawPicture() {
  const int width = scaleForDpi(kWidth), height = scaleForDpi(kPictureHeight);
  if (!picture_.picture() || !picture_.prepareCanvas(width, height)) return;
  picture_.setDisplayRect({0, 0, width * 3 / 2, height * 3 / 2});
  if (RenderPicture(picture_.picture(), picture_.canvas(), 0, 0, width, height) == 0) picture_.Invalidate();
}

bool CPushInformation::isOverPicture() const {
  POINT cursor;
  CRect place;
  picture_.GetWindowRect(&place);
  return GetCursorPos(&cursor) && place.PtInRect(cursor);
}

BOOL CPushInformation::PreTranslateMessage(MSG* message) {
  const bool isKey = message->message == WM_KEYDOWN;
  if (isKey && (message->wParam == VK_RETURN || message->wParam == VK_ESCAPE)) return TRUE;
  const std::wstring& page = delivery_->targetUrl;
  if (message->message == WM_LBUTTONDOWN && isOverPicture() && isWebPage(page))
    ShellExecuteW(nullptr, L"open", page.c_str(), nullptr, nullptr, SW_SHOWNORMAL);
  return CKxUiDialog::PreTranslateMessage(message);
}

void CPushInformation::OnCancel() {
  textButton_.DestroyWindow();
  keepPushInformationTime();
  CKxUiDialog::OnCancel();
  DestroyWindow();
}
