/*
 * Does the tray's work whenever the application is idle: it runs the queued requests, then looks
 * at data links each time and at xrefs once per interval. What it finds goes to updateTrayItem, or
 * to stopWatching if there is nothing to watch.
 */
#include "access/variables.h"
#include "kxdb/external_references.h"
#include "utility/tray/bubble_mgr.h"
#include "utility/tray/changed_data_links.h"
#include "win/time.h"

namespace {

constexpr int kUsualInterval = 300;  // in seconds

void lookAtDataLinks(CBubbleMgr& tray, int level) {
  KxArray<KxDbObjectId> changed;
  KxArray<KxDbImpDate> dates;
  if (collectChangedDataLinks(changed, dates) && level >= 1)
    tray.updateTrayItem(changed, dates, WatchedFiles::DataLinks);
  else
    tray.stopWatching(WatchedFiles::DataLinks);
}

void lookAtXrefs(CBubbleMgr& tray, int level) {
  // Counting starts with the first call, so the first look comes one interval later.
  static DWORD lastLook = GetTickCount();
  const auto interval = static_cast<DWORD>(integerVariable(L"XNOTIFYTIME").value_or(kUsualInterval)) * 1000;
  // The unsigned difference stays right when the tick count wraps: from 0xFFFFFF00 to 0x100 it is
  // 0x200, or 512 ms.
  if (GetTickCount() - lastLook < interval) return;
  lastLook = GetTickCount();
  KxArray<KxDbObjectId> changed;
  const bool hasAny = kxdbGetXrefNeedReloadList(nullptr, changed);
  if (hasAny && level >= 1)
    tray.updateTrayItem(changed, KxArray<KxDbImpDate>(), WatchedFiles::Xrefs);
  else
    tray.stopWatching(WatchedFiles::Xrefs);
}

}  // namespace

void trayNotifyOnIdle() {
  CBubbleMgr* tray = trayManager();
  if (!tray) return;
  if (kxDocManagerPtr()->documentCount() == 0) {
    tray->removeXrefTrayItem();
    tray->removeDataLinkTrayItem();
    return;
  }
  tray->runRequests();
  const int xrefs = noticeLevel(WatchedFiles::Xrefs);
  const int links = noticeLevel(WatchedFiles::DataLinks);
  if (xrefs == 0) tray->removeXrefTrayItem();
  if (links == 0) tray->removeDataLinkTrayItem();
  // If only one level is 0, both looks still run, and that one ends in stopWatching.
  if (xrefs == 0 && links == 0) return;
  lookAtDataLinks(*tray, links);
  lookAtXrefs(*tray, xrefs);
}
