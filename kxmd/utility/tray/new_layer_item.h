#pragma once

#include "utility/tray/tray_item.h"
#include "utility/tray/tray_requests.h"

// Tells of layers that nobody has looked at yet.
class CNewLayerNotifyItem : public CMenuTrayItem {
 public:
  explicit CNewLayerNotifyItem(TrayRequests& requests);
  ~CNewLayerNotifyItem() override;

  // Once no command runs.
  void requestBalloon();

  void OnLButtonDown(UINT, const POINT&) override { viewNewLayers(); }
  void OnRButtonDown(UINT, const POINT& at) override;

 private:
  void showBalloon();
  void viewNewLayers();

  TrayRequests& requests_;
  const HICON icon_;
};
