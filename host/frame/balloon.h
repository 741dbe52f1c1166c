#pragma once

#include "afx/dialog.h"
#include "kxcore/tray_item.h"
#include "platform/dialogs/template.h"

// The window that a tray item shows beside itself. It opens its link for the user.
class Balloon : public CDialog {
 public:
  Balloon(const KxTrayItem* item, const KxTrayItemBubbleWindowControl& control);

  const KxTrayItem* item() const { return item_; }
  bool isOpen() const { return m_hWnd != nullptr; }
  // In the corner of the frame where the tray is. The keyboard stays where it was.
  void show();
  // Tells of it last, for the item may then be gone.
  void close(int result);

 protected:
  void OnCancel() override { close(KxTrayItemBubbleWindowControl::kClosed); }
  void OnLink() { close(KxTrayItemBubbleWindowControl::kLinkFollowed); }

  DECLARE_MESSAGE_MAP()

 private:
  const KxTrayItem* const item_;
  const KxTrayItemBubbleWindowControl control_;
  const DialogTemplate template_;
};
