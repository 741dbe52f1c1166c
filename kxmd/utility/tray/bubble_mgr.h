#pragma once

#include <map>
#include <memory>

#include "kxcore/documents.h"
#include "kxcore/editor.h"
#include "utility/tray/base_tray_item.h"
#include "utility/tray/new_layer_item.h"
#include "utility/tray/performance_item.h"
#include "utility/tray/watch_list.h"

enum class WatchedFiles { Xrefs = 0, DataLinks = 1 };
// How the user is told of them: 0 not at all, 1 by the item's picture, 2 by balloons too.
int noticeLevel(WatchedFiles kind);

// Looks after new layers and reloaded references when the user has worked with them.
class CTryItemUpdateReactor : public KxEditorReactor {
 public:
  void onCommandEnd(const wchar_t* command) override { onCommandDone(command); }
  void onCommandCancel(const wchar_t* command) override { onCommandDone(command); }

 private:
  static void onCommandDone(const wchar_t* command);
  static void onLayerCommandDone(const wchar_t* command);
};

// Keeps the module's items in the tray of the status bar.
class CBubbleMgr : public KxApDocManagerReactor {
 public:
  CBubbleMgr();
  ~CBubbleMgr() override;

  void documentCreated(KxApDocument*) override { performanceItem(); }
  void documentToBeDestroyed(KxApDocument* document) override;
  void documentToBeDeactivated(KxApDocument* document) override;

  void updateTrayItem(const KxArray<KxDbObjectId>& ids, const KxArray<KxDbImpDate>& dates, WatchedFiles kind);
  // Right after a reload, so that the user is told of those that change again before the next look. Each
  // question may wait for a server.
  void forgetReloadedXrefs();
  // Of the current drawing there is nothing to tell.
  void stopWatching(WatchedFiles kind);
  void removeXrefTrayItem();
  void removeDataLinkTrayItem() { removeWithLists(WatchedFiles::DataLinks); }

  void showNewLayerItem();
  void removeNewLayerItem();
  CNewLayerNotifyItem* newLayerItem() const { return newLayerItem_.get(); }

  // Made when it is missing.
  CPerformanceItem& performanceItem();
  void removePerformanceItem();

  void runRequests() { requests_.run(); }

 private:
  CBaseTrayItem& itemOf(WatchedFiles kind);
  void removeItem(WatchedFiles kind);
  void removeWithLists(WatchedFiles kind);

  TrayRequests requests_;
  std::map<WatchedFiles, std::map<const KxApDocument*, WatchList>> watched_;
  std::map<WatchedFiles, std::unique_ptr<CBaseTrayItem>> items_;
  std::unique_ptr<CPerformanceItem> performanceItem_;
  std::unique_ptr<CNewLayerNotifyItem> newLayerItem_;
  CTryItemUpdateReactor commands_;
};

// Null while the module has none.
CBubbleMgr* trayManager();
void installTrayManager();
void deleteTrayManager();

// Looks for what has changed, each time the application has nothing else to do.
void trayNotifyOnIdle();
// The host has found new layers.
void layerNotifyCallback();
