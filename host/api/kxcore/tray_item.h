#pragma once

#include "kxbase/string.h"
#include "win/bitmaps.h"

// What a balloon shows, and whom it tells how it was closed.
struct KxTrayItemBubbleWindowControl {
  using Callback = void (*)(void* data, int result);
  enum Result { kRemoved = 1, kClosed = 3, kLinkFollowed = 5 };

  int iconType = 0;
  KxString title;
  KxString text;
  KxString linkText;
  KxString link;
  // May delete the item.
  Callback callback = nullptr;
  void* data = nullptr;
};

class KxStatusBarItem {
 public:
  KxStatusBarItem() = default;
  virtual ~KxStatusBarItem();
  KxStatusBarItem(const KxStatusBarItem&) = delete;
  KxStatusBarItem& operator=(const KxStatusBarItem&) = delete;

  void SetToolTipText(const wchar_t* text) { toolTip_ = text; }
  const KxString& toolTipText() const { return toolTip_; }

 private:
  KxString toolTip_;
};

class KxTrayItem : public KxStatusBarItem {
 public:
  ~KxTrayItem() override;

  // The icon stays its maker's.
  void SetIcon(HICON icon) { icon_ = icon; }
  HICON icon() const { return icon_; }
  // Only for an item that is in the tray.
  bool ShowBubbleWindow(const KxTrayItemBubbleWindowControl& control);

 private:
  HICON icon_ = nullptr;
};
