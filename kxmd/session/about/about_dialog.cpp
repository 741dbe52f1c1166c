/*
 * Shows the box with the application's name, version, rights and links to its documents.
 * OnInitDialog drives the setup: the base class attaches the controls, then the background,
 * button, logo, title font, texts and link targets are put in. A link opens its target through the
 * shell when clicked. Painting is shared with CBitmapDialog, which draws the picture that
 * loadBackground provides, while the colours and the dragging are decided here.
 */
#include "session/about/about_dialog.h"

#include "access/host_access.h"
#include "access/local_message.h"
#include "afx/data_exchange.h"
#include "kstx/load_image.h"
#include "kxcore/main_frame.h"
#include "kxcore/paths.h"
#include "kxcore/system.h"
#include "session/about/about.h"
#include "win/dialog.h"
#include "win/keys.h"
#include "win/painting.h"
#include "win/shell.h"

namespace {

constexpr UINT kTemplate = 42700, kBackground = 42243, kCloseNormal = 42244, kCloseHovered = 42245,
               kClosePressed = 42246;
constexpr int kLogo = 42702, kTitle = 43606, kVersion = 42707, kRights = 42708, kNotices = 42701,
              kCloseButton = 43613;

constexpr struct {
  int control;
  // The order ties each document to a place in links_, which has room for three.
  const wchar_t* document;
} kDocuments[] = {
    {43603, L"LicenseAgreement.html"}, {43604, L"PrivacyPolicy.html"}, {43605, L"ThirdPartyNotices.html"}};

constexpr COLORREF kLinkBlue = RGB(65, 127, 249), kTextGrey = RGB(51, 51, 51);

}  // namespace

// --- links

// Enter is for the dialog.
BOOL VrLinkCtrl::PreTranslateMessage(MSG* message) {
  if ((message->message == WM_KEYDOWN || message->message == WM_KEYUP) && message->wParam == VK_RETURN)
    return TRUE;
  return CMFCLinkCtrl::PreTranslateMessage(message);
}

void VrLinkCtrl::OnDraw(CDC* context, const CRect& area, UINT) {
  CString text;
  GetWindowText(text);
  context->SetBkMode(TRANSPARENT);
  // Hovering wins over visited, so a link that was opened still lights up under the pointer.
  context->SetTextColor(m_bHover     ? GetSysColor(COLOR_HIGHLIGHT)
                        : m_bVisited ? GetSysColor(COLOR_GRAYTEXT)
                                     : kLinkBlue);
  CRect place = area;
  context->DrawText(text, &place, m_bMultilineText ? DT_LEFT | DT_WORDBREAK : DT_LEFT | DT_SINGLELINE);
}

BOOL VrLinkCtrl::OnClicked() {
  constexpr std::intptr_t kLastError = 32;
  // A disabled link uses up the click without opening anything.
  if (!IsWindowEnabled()) return TRUE;
  m_bHover = FALSE;
  // In this mode the link repaints and reports the click as not handled, and nothing is opened
  // here.
  if (m_bDefaultClickProcess) {
    Invalidate();
    return FALSE;
  }
  CString target = m_strURL;
  // Without a URL the visible text is the target.
  if (target.IsEmpty()) GetWindowText(target);
  const KxString full = KxString(static_cast<LPCWSTR>(m_strPrefix)) + static_cast<LPCWSTR>(target);
  // ShellExecute reports success by a value above 32; the handle it returns is a number and
  // nothing to close.
  if (reinterpret_cast<std::intptr_t>(
          ShellExecuteW(nullptr, nullptr, full, nullptr, nullptr, SW_SHOWNORMAL)) <= kLastError) {
    const KxString failed = KxString().format(
        messageText(43609, L"无法打开：%s \n系统找不到指定文件,请尝试重新安装软件。"), full);
    MessageBoxW(m_hWnd, failed, L"", MB_OK);
  }
  m_bVisited = TRUE;
  Invalidate();
  return TRUE;
}

// --- the box

BEGIN_MESSAGE_MAP(CAboutdlg, CBitmapDialog)
ON_WM_NCHITTEST()
ON_WM_CTLCOLOR()
ON_BN_CLICKED(kCloseButton, &CAboutdlg::OnCloseButton)
END_MESSAGE_MAP()

CAboutdlg::CAboutdlg() : CBitmapDialog(kTemplate, kxedGetKstxFrame()) {}

void CAboutdlg::DoDataExchange(CDataExchange* exchange) {
  CBitmapDialog::DoDataExchange(exchange);
  // After this the members stand for the real controls, so OnInitDialog may use them once its base
  // call is done.
  for (std::size_t i = 0; i < std::size(kDocuments); ++i)
    DDX_Control(exchange, kDocuments[i].control, links_[i]);
  DDX_Control(exchange, kTitle, title_);
  DDX_Control(exchange, kLogo, logo_);
  DDX_Control(exchange, kCloseButton, closeButton_);
}

BOOL CAboutdlg::OnInitDialog() {
  CBitmapDialog::OnInitDialog();
  loadBackground();
  closeButton_.loadScaled(kCloseNormal, kClosePressed, kCloseHovered);
  constexpr int kLogoSize = 100;
  logo_.setIcon(kstxLoadImage(L"LOGO", kLogoSize, kLogoSize));
  LOGFONTW font;
  constexpr int kTitleHeight = 250;  // in tenths of a point
  if (const CFont* own = GetFont()) own->GetLogFont(&font);
  font.lfHeight = kTitleHeight;
  // This call takes lfHeight in tenths of a point, so 250 gives 25 points. The face and the other
  // features stay those of the dialog's font.
  titleFont_.CreatePointFontIndirect(&font);
  // The control doesn't copy the font, so it has to be a member that lasts as long as the window.
  title_.SetFont(&titleFont_);
  showTexts();
  setLinks();
  return TRUE;
}

// Two things are set for the base class: the resource number, from which it draws the stretched
// picture, and picture_, whose being filled makes it paint a background at all. If the bitmap
// can't be loaded, picture_ stays empty and the ordinary ground is drawn.
void CAboutdlg::loadBackground() {
  background_ = Background::Stretched;
  stretchedBitmap_ = kBackground;
  CBitmap bitmap;
  if (!bitmap.LoadBitmap(kBackground)) return;
  CMemoryDC context;
  picture_.createFromBitmap(context, bitmap);
}

void CAboutdlg::showTexts() {
  const CVrAppInfo* application = hostAppInfo();
  // Without information from the host, the texts of the dialog template stay.
  if (!application) return;
  const auto show = [&](int control, const KxString& text) { GetDlgItem(control)->SetWindowText(text); };
  show(kTitle, KxString().format(L"%s %d", application->appName(), application->releaseNumber()));
  show(kVersion, application->versionText());
  show(kRights,
       KxString().format(messageText(42710, L"版权所有 %s。保留所有权利。"), application->companyName()));
  show(kNotices, messageText(42712, L"本软件受著作权法和国际条约保护。") + L"\n" +
                     messageText(42713, L"未经许可，不得复制或分发本软件的任何部分。").view());
}

void CAboutdlg::setLinks() {
  KxString folder;
  if (!kxutGetKstxAppDir(folder)) return;
  for (std::size_t i = 0; i < std::size(kDocuments); ++i) {
    KxString path;
    // A document whose path can't be put together is passed over, and the others still get theirs.
    if (kxutCombinePath(folder, kDocuments[i].document, path)) links_[i].SetURL(path);
  }
}

LRESULT CAboutdlg::OnNcHitTest(CPoint point) {
  // This is HTCAPTION: Windows then takes a press on the client area for one on a title bar and
  // moves the window.
  constexpr LRESULT kCaption = 2;
  CRect client;
  GetClientRect(&client);
  // The point arrives in screen coordinates, so the rectangle has to be turned into them before
  // the test.
  ClientToScreen(&client);
  return client.PtInRect(point) ? kCaption : CBitmapDialog::OnNcHitTest(point);
}

HBRUSH CAboutdlg::OnCtlColor(CDC* context, CWnd* control, UINT kind) {
  const HBRUSH brush = CBitmapDialog::OnCtlColor(context, control, kind);
  if (kind != CTLCOLOR_STATIC) return brush;
  // Set after the base call, so that the grey holds whatever colour that call chose. The hollow
  // brush paints nothing and lets the picture show behind the text.
  context->SetTextColor(kTextGrey);
  return GetStockObject(HOLLOW_BRUSH);
}

// DoModal returns after the box has closed, so the temporary lives long enough.
void cmdAbout() { CAboutdlg().DoModal(); }
