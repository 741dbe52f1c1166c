#pragma once

#include "afx/dialog.h"
#include "session/about/dib.h"

// A dialog with a picture behind its controls. Buttons and labels let it show through.
class CBitmapDialog : public CDialog {
 public:
  explicit CBitmapDialog(UINT templateId, CWnd* parent = nullptr);

 protected:
  enum class Background { Tiled, Stretched, Centred };

  BOOL OnEraseBkgnd(CDC* context);
  HBRUSH OnCtlColor(CDC* context, CWnd* control, UINT kind);
  LRESULT OnQueryNewPalette(WPARAM, LPARAM);
  LRESULT OnPaletteChanged(WPARAM changedBy, LPARAM);

  DECLARE_MESSAGE_MAP()

  CDIBitmap picture_;
  Background background_ = Background::Tiled;
  UINT stretchedBitmap_ = 0;  // a resource, at any size sharper than the picture

 private:
  // Answers whether the screen has other colours now.
  bool usePalette(bool inBackground);
  void drawStretched(CDC& context, const CRect& area) const;
  void drawTiled(CDC& context, const CRect& area) const;

  const HBRUSH transparent_;
};
