#pragma once

#include "utility/tray/base_tray_item.h"

// Tells that drawings which are shown in this one have changed.
class CXrefTrayItem : public CBaseTrayItem {
 public:
  explicit CXrefTrayItem(TrayRequests& requests)
      : CBaseTrayItem(L"KxSbXrefTray", L"XREFTRAY", L"XREFTRAYMOD", requests) {}

  void initToolTip() override;
  void showNotice(const KxArray<KxDbObjectId>& ids) override;
  void showMenu(const POINT& at) override;
  void OnLButtonDown(UINT, const POINT&) override;

 protected:
  void onLink() override { reloadPending(); }

 private:
  // Those of the drawing that the user sees.
  void reloadPending();
};
