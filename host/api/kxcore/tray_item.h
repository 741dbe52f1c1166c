#pragma once

#include <cstdint>

#include "kxbase/string.h"
#include "win/bitmaps.h"

// What a balloon shows, and whom it tells how it was closed.
struct KxTrayItemBubbleWindowControl {
  using Callback = void (*)(void* data, int result);
  enum Result { kRemoved = 1, kClosed = 3, kLinkFollowed = 5 };

  int iconType = 0;
  KxString title;
  KxString text;
  KxString linkText;   // there is no link without one
  KxString link = {};  // opened when the user follows it, unless it is empty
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
  void SetVisible(bool visible) { isVisible_ = visible; }
  bool IsVisible() const { return isVisible_; }

  // At a point counted from the corner of the item.
  virtual void OnLButtonDown(UINT /*flags*/, const POINT& /*at*/) {}
  virtual void OnRButtonDown(UINT /*flags*/, const POINT& /*at*/) {}

 private:
  KxString toolTip_;
  bool isVisible_ = true;
};

class KxTrayItem : public KxStatusBarItem {
 public:
  // The key names the item among all others; those that nobody looks for need none.
  explicit KxTrayItem(const wchar_t* key = L"") : key_(key) {}
  ~KxTrayItem() override;

  const KxString& key() const { return key_; }
  // One of the host's own pictures, by its name.
  void SetImageState(const wchar_t* name) { imageState_ = name; }
  const KxString& imageState() const { return imageState_; }

  // The icon stays its maker's.
  void SetIcon(HICON icon) { icon_ = icon; }
  HICON icon() const { return icon_; }
  // Only for an item that is in the tray.
  bool ShowBubbleWindow(const KxTrayItemBubbleWindowControl& control);

  // What the host remembers with the item.
  std::uint32_t firstValue = 0, secondValue = 0;

 private:
  const KxString key_;
  KxString imageState_;
  HICON icon_ = nullptr;
};
