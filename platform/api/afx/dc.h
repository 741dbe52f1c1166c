#pragma once

#include "afx/geometry.h"
#include "afx/message_parameters.h"
#include "afx/object.h"
#include "afx/string.h"
#include "win/painting.h"

// A pen, a brush or a font that goes with its object.
class CGdiObject : public CObject {
 public:
  CGdiObject() = default;
  ~CGdiObject() override;

  BOOL Attach(HGDIOBJ object);
  HGDIOBJ Detach();
  BOOL DeleteObject();
  HGDIOBJ GetSafeHandle() const { return m_hObject; }

  HGDIOBJ m_hObject = nullptr;
};

class CPen : public CGdiObject {
 public:
  CPen() = default;
  CPen(int style, int width, COLORREF color) { Attach(CreatePen(style, width, color)); }
  ~CPen() override;
};

class CBrush : public CGdiObject {
 public:
  CBrush() = default;
  explicit CBrush(COLORREF color) { Attach(::CreateSolidBrush(color)); }
  ~CBrush() override;

  BOOL CreateSolidBrush(COLORREF color) { return Attach(::CreateSolidBrush(color)); }
  operator HBRUSH() const { return m_hObject; }
};

class CFont : public CGdiObject {
 public:
  ~CFont() override;

  // Lent out for a font without an object of its own.
  static CFont* FromHandle(HFONT font);
  BOOL CreateFontIndirect(const LOGFONTW* font) { return Attach(CreateFontIndirectW(font)); }
  // With the height in tenths of a point.
  BOOL CreatePointFontIndirect(const LOGFONTW* font);
  int GetLogFont(LOGFONTW* font) const { return GetFontDescription(m_hObject, font); }
};

class CDC : public CObject {
 public:
  CDC() = default;
  ~CDC() override;

  // Lent out for a context without an object of its own.
  static CDC* FromHandle(HDC context);
  HDC GetSafeHdc() const { return m_hDC; }

  HGDIOBJ SelectObject(HGDIOBJ object) { return ::SelectObject(m_hDC, object); }
  // Answers the one before, lent out, so that it can be selected again.
  CFont* SelectObject(CFont* font) { return CFont::FromHandle(SelectObject(font->m_hObject)); }
  CGdiObject* SelectObject(CGdiObject* object);

  int SetBkMode(int mode) { return ::SetBkMode(m_hDC, mode); }
  COLORREF SetBkColor(COLORREF color) { return ::SetBkColor(m_hDC, color); }
  COLORREF SetTextColor(COLORREF color) { return ::SetTextColor(m_hDC, color); }

  CPoint MoveTo(int x, int y);
  BOOL LineTo(int x, int y) { return ::LineTo(m_hDC, x, y); }
  BOOL Polygon(const POINT* points, int count) { return ::Polygon(m_hDC, points, count); }
  BOOL Rectangle(const RECT& r) { return ::Rectangle(m_hDC, r.left, r.top, r.right, r.bottom); }
  void FillRect(const RECT* rect, const CBrush* brush) { ::FillRect(m_hDC, rect, brush->m_hObject); }
  void FillSolidRect(const RECT* rect, COLORREF color);
  void FrameRect(const RECT* rect, const CBrush* brush) { ::FrameRect(m_hDC, rect, brush->m_hObject); }
  void DrawFocusRect(const RECT* rect) { ::DrawFocusRect(m_hDC, rect); }

  BOOL TextOut(int x, int y, const CString& text) { return TextOutW(m_hDC, x, y, text, text.GetLength()); }
  int DrawText(const CString& text, RECT* rect, UINT format) {
    return DrawTextW(m_hDC, text, text.GetLength(), rect, format);
  }
  CSize GetTextExtent(const CString& text) const;
  BOOL GetTextMetrics(TEXTMETRICW* metrics) const { return GetTextMetricsW(m_hDC, metrics); }

  HDC m_hDC = nullptr;
};

// For painting a window anew, in its WM_PAINT.
class CPaintDC : public CDC {
 public:
  explicit CPaintDC(CWnd* window);
  ~CPaintDC() override;

  PAINTSTRUCT m_ps;

 private:
  HWND window_;
};

// For drawing over what a window shows, or for measuring.
class CClientDC : public CDC {
 public:
  explicit CClientDC(CWnd* window);
  ~CClientDC() override;

 private:
  HWND window_;
};

inline std::tuple<CDC*> afxDecode(AfxParameters<CDC*>, AfxMessage& m) {  // background
  return CDC::FromHandle(reinterpret_cast<HDC>(m.wParam));
}

// The colours of a control.
inline std::tuple<CDC*, CWnd*, UINT> afxDecode(AfxParameters<CDC*, CWnd*, UINT>, AfxMessage& m) {
  return {CDC::FromHandle(reinterpret_cast<HDC>(m.wParam)), afxWindow(reinterpret_cast<HWND>(m.lParam)),
          m.message - WM_CTLCOLORMSGBOX};
}
