/*
 * Owns the tray items for xrefs, data links, new layers and performance through one manager, which
 * lives from installTrayManager to deleteTrayManager. The idle look hands it changed ids;
 * updateTrayItem keeps a watch list for each kind and drawing and lets the item tell the user. The
 * new-layer item follows the layer commands and the host's callback instead. Items leave their
 * work in the shared requests_, which the idle look runs. As requests_ is declared first in the
 * class it is destroyed last, after the items that refer to it.
 */
#include "utility/tray/bubble_mgr.h"

#include <algorithm>

#include "access/current_document.h"
#include "access/editor.h"
#include "access/host_access.h"
#include "access/variables.h"
#include "kxcore/host_ui.h"
#include "kxcore/profile_values.h"
#include "kxcore/system.h"
#include "kxdb/external_references.h"
#include "strings/one_of.h"
#include "utility/tray/data_link_tray_item.h"
#include "utility/tray/xref_tray_item.h"

namespace {

std::unique_ptr<CBubbleMgr> manager;

constexpr int kWithBalloons = 2;

// Whether there are layers that nobody has looked at; null when the host can't tell.
using ReconciledLayerCallback = bool (*)(int, int);
// The host hands the function out by name only, so the cast has to match its real signature; the
// compiler can't check it.
ReconciledLayerCallback getReconciledLayerCallback() {
  const CVrNamedCallbacks* callbacks = CVrSystem::instance()->vrNamedCallbacks();
  return reinterpret_cast<ReconciledLayerCallback>(callbacks->function(L"key_ReconciledLayer"));
}

}  // namespace

// A variable that gives no value counts as 2, the level with balloons.
int noticeLevel(WatchedFiles kind) {
  return integerVariable(kind == WatchedFiles::Xrefs ? L"XREFNOTIFY" : L"DATALINKNOTIFY")
      .value_or(kWithBalloons);
}

CBubbleMgr* trayManager() { return manager.get(); }

void installTrayManager() {
  if (!manager) manager = std::make_unique<CBubbleMgr>();
}

void deleteTrayManager() { manager.reset(); }

// The reactor hears only of drawings created from now on, so one that is already open gets its
// performance item here.
CBubbleMgr::CBubbleMgr() {
  kxDocManagerPtr()->addReactor(this);
  if (KxEditor* editor = hostEditor()) editor->addReactor(&commands_);
  if (currentDocument()) performanceItem();
}

// commands_ is a member, so the editor must let go of it before the members are destroyed.
CBubbleMgr::~CBubbleMgr() {
  if (KxEditor* editor = hostEditor()) editor->removeReactor(&commands_);
  kxDocManagerPtr()->removeReactor(this);
}

// The profile is consulted only when the item is made. Without a stored value acceleration is set
// off, a stored value other than 0 asks for it at the start, and a stored 0 calls neither setter.
// This comes before refresh(), which reads the state from the host.
CPerformanceItem& CBubbleMgr::performanceItem() {
  if (performanceItem_) return *performanceItem_;
  CVrHostUi* host = getHostUiObject();
  const CVrProfileValues* profile = hostProfileValues();
  int accelerate = 0;
  const bool isKnown = profile && profile->readInt(L"General", L"HardwareAccelerate", accelerate);
  if (host && !isKnown) host->setAccelerated(false);
  if (host && accelerate != 0) host->setAccelerationAtStart(1);
  performanceItem_ = std::make_unique<CPerformanceItem>();
  performanceItem_->refresh();
  performanceItem_->ensureOnStatusBar();
  return *performanceItem_;
}

void CBubbleMgr::removePerformanceItem() {
  if (!performanceItem_) return;
  if (KxApStatusBar* bar = kxedGetApplicationStatusBar()) bar->remove(performanceItem_.get(), true);
  performanceItem_.reset();
}

// An item can be shown again for another drawing, which must not get what was meant for this one.
void CBubbleMgr::documentToBeDestroyed(KxApDocument* document) {
  requests_.drop(document);
  // The lists are keyed by the document's address, so one left behind could be taken for that of a
  // later drawing at the same address.
  for (auto& [kind, lists] : watched_) lists.erase(document);
  for (const auto& [kind, item] : items_) item->forget(document->documentDatabase());
  // The closing drawing is still counted, so 1 means that it is the last one.
  if (kxDocManagerPtr()->documentCount() != 1) return;
  removeItem(WatchedFiles::Xrefs);
  removeItem(WatchedFiles::DataLinks);
  removeNewLayerItem();
}

void CBubbleMgr::documentToBeDeactivated(KxApDocument*) {
  for (const auto& [kind, item] : items_) item->CloseAllBubbleWindows();
  if (newLayerItem_) newLayerItem_->CloseAllBubbleWindows();
}

// The reference points into the map, so filling it stores the item; install() therefore runs once
// for each item made.
CBaseTrayItem& CBubbleMgr::itemOf(WatchedFiles kind) {
  std::unique_ptr<CBaseTrayItem>& item = items_[kind];
  if (item) return *item;
  if (kind == WatchedFiles::Xrefs)
    item = std::make_unique<CXrefTrayItem>(requests_);
  else
    item = std::make_unique<CDataLinkTrayItem>(requests_);
  item->install();
  return *item;
}

// With three changed ids, level 2 shows the changed picture and passes the merged list to
// notify(), while level 1 shows the picture, closes the balloons and forgets the list. Without ids
// the picture goes back to unmodified at any level. A forgotten list starts empty the next time it
// is needed.
void CBubbleMgr::updateTrayItem(const KxArray<KxDbObjectId>& ids, const KxArray<KxDbImpDate>& dates,
                                WatchedFiles kind) {
  const int level = noticeLevel(kind);
  CBaseTrayItem& item = itemOf(kind);
  item.setModified(!ids.isEmpty() && level >= 1);
  if (!ids.isEmpty() && level >= kWithBalloons) {
    item.notify(mergeWatchedDates(watched_[kind][currentDocument()], ids, dates));
    return;
  }
  item.CloseAllBubbleWindows();
  watched_[kind].erase(currentDocument());
}

void CBubbleMgr::forgetReloadedXrefs() {
  WatchList& watched = watched_[WatchedFiles::Xrefs][currentDocument()];
  // With nothing known there is nothing to forget, and the slow question below is spared.
  if (watched.knownIds.empty()) return;
  KxArray<KxDbObjectId> changed;
  kxdbGetXrefNeedReloadList(nullptr, changed);
  keepWatched(watched, changed);
}

// The extracted node keeps the item alive until the function ends, so it leaves the bar before it
// is destroyed.
void CBubbleMgr::removeItem(WatchedFiles kind) {
  const auto found = items_.extract(kind);
  if (found && found.mapped()) found.mapped()->removeFromStatusBar();
}

// Only the current drawing's list goes, but the item is shared by all drawings; the next
// updateTrayItem makes it anew.
void CBubbleMgr::stopWatching(WatchedFiles kind) {
  watched_[kind].erase(currentDocument());
  removeItem(kind);
}

void CBubbleMgr::removeWithLists(WatchedFiles kind) {
  watched_[kind].clear();
  removeItem(kind);
}

// The new-layer item goes along with the xref item, also when the idle look finds the xref level
// at 0.
void CBubbleMgr::removeXrefTrayItem() {
  removeWithLists(WatchedFiles::Xrefs);
  removeNewLayerItem();
}

void CBubbleMgr::showNewLayerItem() {
  if (newLayerItem_) return;
  newLayerItem_ = std::make_unique<CNewLayerNotifyItem>(requests_);
  if (KxApStatusBar* bar = kxedGetApplicationStatusBar())
    bar->insert(std::max(bar->itemCount() - 1, 0), newLayerItem_.get(), true);
}

// The member is emptied first, so newLayerItem() is already null while the balloons close. Queued
// requests hold the bare pointer and are dropped before the item dies at the end of the scope.
void CBubbleMgr::removeNewLayerItem() {
  const std::unique_ptr<CNewLayerNotifyItem> item = std::move(newLayerItem_);
  if (!item) return;
  item->CloseAllBubbleWindows();
  if (KxApStatusBar* bar = kxedGetApplicationStatusBar()) bar->remove(item.get(), true);
  requests_.drop(item.get());
}

void CTryItemUpdateReactor::onCommandDone(const wchar_t* command) {
  constexpr const wchar_t* kReloading[] = {L"externalreferences", L"refedit", L"-refedit", L"xattach"};
  onLayerCommandDone(command);
  if (manager && text::isOneOf(command, kReloading)) manager->forgetReloadedXrefs();
}

// When the host offers no callback the item stays as it is, shown or not.
void CTryItemUpdateReactor::onLayerCommandDone(const wchar_t* command) {
  if (!text::equalNoCase(command, L"layer") && !text::equalNoCase(command, L"-layer")) return;
  const ReconciledLayerCallback hasNewLayers = getReconciledLayerCallback();
  if (!hasNewLayers || !manager) return;
  if (hasNewLayers(0, 0))
    manager->showNewLayerItem();
  else
    manager->removeNewLayerItem();
}

void layerNotifyCallback() {
  if (!manager) return;
  manager->showNewLayerItem();
  // showNewLayerItem() has just made sure of the item, so the pointer isn't null here.
  if (getHostUiObject()) manager->newLayerItem()->requestBalloon();
}
