#pragma once

#include "afx/controls.h"
#include "win/bitmaps.h"

class CBitmap : public CGdiObject {
 public:
  ~CBitmap() override;

  // From whichever library carries it.
  BOOL LoadBitmap(UINT id);
  BOOL CreateCompatibleBitmap(CDC* context, int width, int height) {
    return Attach(::CreateCompatibleBitmap(context->m_hDC, width, height));
  }
  int GetBitmap(BITMAP* description) const { return GetBitmapDescription(m_hObject, description); }
};

// A context of its own, which draws on the bitmap that is selected into it.
class CMemoryDC : public CDC {
 public:
  explicit CMemoryDC(CDC* like = nullptr) { m_hDC = CreateCompatibleDC(like ? like->m_hDC : nullptr); }
  ~CMemoryDC() override;
};

// The library that carries a resource, by its number and type; null when none does.
HINSTANCE AfxFindResourceHandle(LPCWSTR name, LPCWSTR type);
#define RT_BITMAP MAKEINTRESOURCEW(2)
#define RT_DIALOG MAKEINTRESOURCEW(5)

// A button with a picture for each of its states. One that draws itself must have the style for it.
class CBitmapButton : public CButton {
 public:
  ~CBitmapButton() override;

  // Of the first it must have one.
  BOOL LoadBitmaps(UINT normal, UINT selected = 0, UINT focused = 0, UINT disabled = 0);
  void DrawItem(LPDRAWITEMSTRUCT item) override;

 protected:
  CBitmap m_bitmap;
  CBitmap m_bitmapSel;
  CBitmap m_bitmapFocus;
  CBitmap m_bitmapDisabled;
};

// A button that looks like a link and opens it.
class CMFCLinkCtrl : public CButton {
 public:
  ~CMFCLinkCtrl() override;

  void SetURL(LPCWSTR url) { m_strURL = url; }
  void SetURLPrefix(LPCWSTR prefix) { m_strPrefix = prefix; }

 protected:
  // Of a style that leaves the drawing to the class.
  virtual void OnDraw(CDC* context, const CRect& area, UINT state);
  // Answers whether the click needs nothing more.
  virtual BOOL OnClicked();
  void OnPaint();
  void OnMouseMove(UINT keys, CPoint at);
  void OnMouseLeave();

  CString m_strURL;
  CString m_strPrefix;
  BOOL m_bAlwaysUnderlineText = TRUE;
  BOOL m_bMultilineText = FALSE;
  BOOL m_bDefaultClickProcess = FALSE;
  BOOL m_bHover = FALSE;
  BOOL m_bVisited = FALSE;

  DECLARE_MESSAGE_MAP()
};
