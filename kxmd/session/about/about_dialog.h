#pragma once

#include "dialogs/icons.h"
#include "session/about/bitmap_dialog.h"
#include "session/about/soft_bitmap_button.h"

// Opens a document that comes with the application.
class VrLinkCtrl : public CMFCLinkCtrl {
 public:
  BOOL PreTranslateMessage(MSG* message) override;

 protected:
  void OnDraw(CDC* context, const CRect& area, UINT state) override;
  BOOL OnClicked() override;
};

// Who made the application, and under which conditions. It is moved by its background.
class CAboutdlg : public CBitmapDialog {
 public:
  CAboutdlg();

 protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  LRESULT OnNcHitTest(CPoint point);
  HBRUSH OnCtlColor(CDC* context, CWnd* control, UINT kind);
  void OnCloseButton() { OnCancel(); }

  DECLARE_MESSAGE_MAP()

 private:
  void loadBackground();
  void showTexts();
  void setLinks();

  VrLinkCtrl links_[3];
  CWnd title_;
  KxStatic logo_;
  CFont titleFont_;
  CSoftBitmapButton closeButton_;
};
