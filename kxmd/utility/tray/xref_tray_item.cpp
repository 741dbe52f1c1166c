/*
 * Shows a balloon when external references have changed, and offers to manage or reload them. Both
 * the menu and the balloon's link lead to reloadPending(), which picks the ids of the working
 * drawing and queues the reload as a request.
 */
#include "utility/tray/xref_tray_item.h"

#include "access/local_message.h"
#include "access/named_service.h"
#include "access/working_drawing.h"
#include "kxdb/block.h"
#include "kxdb/external_references.h"
#include "utility/tray/bubble_mgr.h"

namespace {

constexpr int kManage = 50000, kReload = 50001;
constexpr const wchar_t* kManager = L"_.externalreferences";

constexpr MenuRow<CXrefTrayItem> kMenu[] = {
    {42941, L"外部参照(&E)...", kManage},
    {42942, L"重载 DWG 外部参照(&R)", kReload},
};

}  // namespace

void CXrefTrayItem::initToolTip() { SetToolTipText(messageText(42940, L"管理外部参照")); }

void CXrefTrayItem::showNotice(const KxArray<KxDbObjectId>& ids) {
  if (ids.isEmpty()) return;
  KxString link;
  if (ids.length() > 1) {
    link = messageText(42945, L"重载已修改的外部参照");
  } else if (ids[0].objectClass()->isDerivedFrom(KxDbBlockTableRecord::desc())) {
    const KxDbObjectPointer<KxDbBlockTableRecord> block(ids[0]);
    // A block that can't be opened has no name to show, so there is no balloon.
    if (!block) return;
    link.format(messageText(42946, L"重载 %s"), block->getName());
  }
  showBalloon(messageText(42943, L"外部参照文件已修改"), messageText(42944, L"参照文件已修改，可能需要重载:"),
              link, ids);
}

void CXrefTrayItem::showMenu(const POINT& at) {
  const int chosen = chooseFrom<CXrefTrayItem>(kMenu, *this, at);
  // An answer of 0 matches neither branch, so an item that went while its menu was open isn't
  // touched.
  if (chosen == kManage) request([] { return sendTrayMacro(kManager); });
  if (chosen == kReload) reloadPending();
}

void CXrefTrayItem::OnLButtonDown(UINT, const POINT&) {
  request([] { return sendTrayMacro(kManager); });
}

void CXrefTrayItem::reloadPending() {
  const KxDbDatabase* drawing = workingDrawing();
  if (!namedService<CVrXrefService>(CVrXrefService::kName) || !drawing) return;
  KxArray<KxDbObjectId> own;
  for (const KxDbObjectId& id : pending_)
    if (id.database() == drawing) own.append(id);
  forget(drawing);
  if (own.isEmpty()) return;
  // Holds its own copy of the ids and looks the service up again, because it may run much later.
  request([own] {
    if (auto* service = namedService<CVrXrefService>(CVrXrefService::kName)) service->reload(own);
    if (CBubbleMgr* tray = trayManager()) tray->forgetReloadedXrefs();
    // No command was typed, so the next request may follow at once.
    return false;
  });
}
