#pragma once

#include "afx/wnd.h"

constexpr DWORD CF_SCREENFONTS = 0x0001;
constexpr DWORD CF_ENABLETEMPLATE = 0x0010;
constexpr DWORD CF_LIMITSIZE = 0x2000;
constexpr DWORD CF_FIXEDPITCHONLY = 0x4000;

struct CHOOSEFONTW {
  DWORD Flags = 0;
  LPCWSTR lpTemplateName = nullptr;
  int nSizeMin = 0;  // in points
  int nSizeMax = 0;
};

// The system's dialog for choosing a font, in a form that its caller names.
class CFontDialog : public CObject {
 public:
  explicit CFontDialog(const LOGFONTW* initial, DWORD flags = CF_SCREENFONTS, CDC* printer = nullptr,
                       CWnd* parent = nullptr);
  ~CFontDialog() override;

  virtual std::intptr_t DoModal();
  void GetCurrentFont(LOGFONTW* font) const { *font = font_; }

  CHOOSEFONTW m_cf;

 private:
  class Window;

  LOGFONTW font_;
  CWnd* parent_;
};
