#include "afx/dc.h"

#include <utility>

#include "afx/wnd.h"
#include "platform/machine/device_context.h"

CGdiObject::~CGdiObject() { DeleteObject(); }
CPen::~CPen() = default;
CBrush::~CBrush() = default;
CFont::~CFont() = default;
CDC::~CDC() = default;

BOOL CGdiObject::Attach(HGDIOBJ object) {
  m_hObject = object;
  return object != nullptr;
}

HGDIOBJ CGdiObject::Detach() { return std::exchange(m_hObject, nullptr); }
BOOL CGdiObject::DeleteObject() { return ::DeleteObject(Detach()); }

namespace {

// An object that is only lent out must not delete what it stands for.
template <typename T>
std::shared_ptr<T> lent(HGDIOBJ object) {
  const std::shared_ptr<T> made(new T, [](T* ended) {
    ended->Detach();
    delete ended;
  });
  made->Attach(object);
  return made;
}

}  // namespace

CFont* CFont::FromHandle(HFONT font) {
  if (!font) return nullptr;
  if (!font->temporary) font->temporary = lent<CFont>(font);
  return static_cast<CFont*>(font->temporary.get());
}

BOOL CFont::CreatePointFontIndirect(const LOGFONTW* font) {
  constexpr int kPixelsPerInch = 96, kTenthsPerInch = 720;
  LOGFONTW inPixels = *font;
  inPixels.lfHeight = -(font->lfHeight * kPixelsPerInch / kTenthsPerInch);
  return CreateFontIndirect(&inPixels);
}

CGdiObject* CDC::SelectObject(CGdiObject* object) {
  const HGDIOBJ before = SelectObject(object->m_hObject);
  if (!before) return nullptr;
  if (!before->temporary) before->temporary = lent<CGdiObject>(before);
  return before->temporary.get();
}

CDC* CDC::FromHandle(HDC context) {
  if (!context) return nullptr;
  if (!context->temporary) {
    context->temporary = std::make_shared<CDC>();
    context->temporary->m_hDC = context;
  }
  return context->temporary.get();
}

CPoint CDC::MoveTo(int x, int y) {
  CPoint before;
  MoveToEx(m_hDC, x, y, &before);
  return before;
}

void CDC::FillSolidRect(const RECT* rect, COLORREF color) {
  const CBrush brush(color);
  FillRect(rect, &brush);
  SetBkColor(color);
}

CSize CDC::GetTextExtent(const CString& text) const {
  CSize size;
  GetTextExtentPoint32W(m_hDC, text, text.GetLength(), &size);
  return size;
}

CPaintDC::CPaintDC(CWnd* window) : window_(window->m_hWnd) { m_hDC = BeginPaint(window_, &m_ps); }
CPaintDC::~CPaintDC() { EndPaint(window_, &m_ps); }

CClientDC::CClientDC(CWnd* window) : window_(window ? window->m_hWnd : nullptr) { m_hDC = GetDC(window_); }
CClientDC::~CClientDC() { ReleaseDC(window_, m_hDC); }
