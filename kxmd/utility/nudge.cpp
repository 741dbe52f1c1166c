#include "utility/nudge.h"

#include <optional>

#include "access/host_access.h"
#include "access/local_message.h"
#include "access/locked_layer.h"
#include "access/modeless_operation.h"
#include "access/owned.h"
#include "access/selected_objects.h"
#include "access/variables.h"
#include "access/viewport_outlines.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/documents.h"
#include "kxcore/drawing_view.h"
#include "kxcore/main_frame.h"
#include "kxcore/main_window.h"
#include "kxcore/menu_macro.h"
#include "kxcore/system.h"
#include "kxdb/entity.h"
#include "kxdb/open.h"
#include "win/keys.h"

namespace {

// Pixels count downwards.
constexpr struct {
  WPARAM key;
  KxGeVector3d way;
} kDirections[] = {{VK_UP, {0, -1, 0}}, {VK_DOWN, {0, 1, 0}}, {VK_LEFT, {-1, 0, 0}}, {VK_RIGHT, {1, 0, 0}}};
constexpr int kNoDirection = -1;

int directionOf(WPARAM key) {
  for (int i = 0; i < static_cast<int>(std::size(kDirections)); ++i)
    if (kDirections[i].key == key) return i;
  return kNoDirection;
}

bool getImpliedSelection(KxArray<KxDbObjectId>& ids) {
  ids.removeAll();
  SelectionSet chosen;
  if (kxedSSGet(L"_I", nullptr, nullptr, nullptr, chosen.name) != RTNORM) return false;
  ids = withTheirOutlines(objectsOf(chosen.name));
  return !ids.isEmpty();
}

void moveEntities(const KxArray<KxDbObjectId>& ids, const KxGeVector3d& offset) {
  for (const KxDbObjectId& id : ids) {
    if (id.isNull() || isOnLockedLayer(id)) continue;
    const KxDbObjectPointer<KxDbEntity> entity(id, KxDb::kForWrite);
    if (entity && entity->isWriteEnabled()) entity->transformBy(KxGeMatrix3d::translation(offset));
  }
}

// Sees the keys, and remembers the way for the command.
class KxNudgeEntitiesMessager {
 public:
  static KxNudgeEntitiesMessager& instance() {
    static KxNudgeEntitiesMessager only;
    return only;
  }

  bool onKeyDown(WPARAM key) {
    static const KxString label = messageText(43361, L"spinner move");
    const int direction = directionOf(key);
    if (!vredIsPressCtrl() || direction == kNoDirection || !hasIdleChoice()) return false;
    direction_ = direction;
    std::optional<ModelessOperation> group;
    if (startsGroup_) group.emplace(label);
    sendCommand();
    startsGroup_ = false;
    return true;
  }

  void onKeyUp(WPARAM key) {
    if (directionOf(key) != kNoDirection && hasIdleChoice()) startsGroup_ = true;
  }

  void nudge() const {
    KxArray<KxDbObjectId> ids;
    if (direction_ == kNoDirection || !getImpliedSelection(ids)) return;
    moveEntities(ids, vrtfScreen2World(nullptr, nullptr) * kDirections[direction_].way);
  }

 private:
  static bool hasIdleChoice() {
    KxArray<KxDbObjectId> ids;
    return integerVariable(L"CMDACTIVE") == 0 && getImpliedSelection(ids);
  }

  static void sendCommand() {
    CVrDocContext* context = currentViewContext();
    CVrInputCenter* view = context ? context->drawingView(true) : nullptr;
    if (view) view->setViewSwitch3(false);
    kxedMenuMacro(L"^C^C_NUDGE", false, true);
    if (view) view->setViewSwitch3(true);
  }

  int direction_ = kNoDirection;
  bool startsGroup_ = true;  // of moves that are undone together
};

bool nudgeMessageHook(MSG* message) {
  const CWnd* view = kxedGetKstxDwgView();
  if (!view || message->hwnd != view->m_hWnd) return false;
  KxNudgeEntitiesMessager& messager = KxNudgeEntitiesMessager::instance();
  if (message->message == WM_KEYDOWN) return messager.onKeyDown(message->wParam);
  if (message->message == WM_KEYUP) messager.onKeyUp(message->wParam);
  return false;
}

}  // namespace

void cmdNudge() { KxNudgeEntitiesMessager::instance().nudge(); }

void installNudgeMessageHook() { CVrSystem::instance()->vrMessageFilters()->add(nudgeMessageHook); }
void withdrawNudgeMessageHook() { CVrSystem::instance()->vrMessageFilters()->remove(nudgeMessageHook); }
