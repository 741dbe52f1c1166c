#pragma once

#include "utility/tray/base_tray_item.h"

// Tells that files have changed which feed tables of the drawing.
class CDataLinkTrayItem : public CBaseTrayItem {
 public:
  explicit CDataLinkTrayItem(TrayRequests& requests)
      : CBaseTrayItem(L"KxSbDataLink", L"DATALINKTRAY", L"DATALINKTRAYMOD", requests) {}

  void initToolTip() override;
  void showNotice(const KxArray<KxDbObjectId>& ids) override;
  void showMenu(const POINT& at) override;
  void forget(const KxDbDatabase* drawing) override;

 protected:
  void onLink() override;

 private:
  bool isSingle_ = true;  // whether the last balloon was about one link
  KxString linkName_;
  KxDbObjectId linkId_;
};

// What updates one data link, as a menu types it. A name that could be taken for anything else has all links
// updated.
KxString updateMacroFor(const KxString& linkName);
