#include "clipboard/drop/view_drop_target.h"

#include "access/host_access.h"
#include "access/variables.h"
#include "afx/pictures.h"
#include "clipboard/drop/drop_geometry.h"
#include "clipboard/drop/view_monitor.h"
#include "clipboard/paste/drawing_block.h"
#include "kxcore/menu_macro.h"
#include "strings/characters.h"
#include "win/keys.h"

// The picture of a tool beside the cursor.
class DragImage {
 public:
  DragImage(HWND window, HICON icon, const POINT& at) {
    constexpr int kSize = 64, kMargin = 3, kIcon = 58, kHotSpot = 32;
    CWnd* view = CWnd::FromHandle(window);
    CClientDC context(view);
    CMemoryDC picture(&context);
    CBitmap bitmap;
    bitmap.CreateCompatibleBitmap(&context, kSize, kSize);
    const HGDIOBJ before = SelectObject(picture.m_hDC, bitmap.m_hObject);
    const RECT whole{0, 0, kSize, kSize};
    picture.FillSolidRect(&whole, RGB(255, 255, 255));
    DrawIconEx(picture.m_hDC, kMargin, kMargin, icon, kIcon, kIcon);
    SelectObject(picture.m_hDC, before);
    images_.Create(kSize, kSize, ILC_COLOR24 | ILC_MASK, 1, 1);
    images_.Add(&bitmap, RGB(255, 255, 255));
    images_.BeginDrag(0, {kHotSpot, kHotSpot});
    CImageList::DragEnter(view, at);
  }
  ~DragImage() {
    CImageList::DragShowNolock(FALSE);
    CImageList::EndDrag();
  }
  DragImage(const DragImage&) = delete;
  DragImage& operator=(const DragImage&) = delete;

  // Hidden while others see to the drag.
  void moveTo(const POINT& at) {
    CImageList::DragMove(at);
    show(false);
  }
  void show(bool on) { CImageList::DragShowNolock(on); }

 private:
  CImageList images_;
};

namespace {

// The first answer that isn't 0 of those who are asked before the target.
template <typename Ask>
DWORD askHandlers(Ask ask, bool asksFirst = true) {
  const CVrDragManager* manager = getDragManager();
  if (!manager) return 0;
  if (CVrDropHandler* first = asksFirst ? manager->firstHandler() : nullptr)
    if (const DWORD answer = ask(*first)) return answer;
  for (CVrDropHandler* handler : manager->handlers())
    if (const DWORD answer = ask(*handler)) return answer;
  return 0;
}

}  // namespace

CViewDropTarget::CViewDropTarget(HWND window) : window_(window) { getDragManager()->addTarget(this); }

CViewDropTarget::~CViewDropTarget() {
  clearDragFeedback();
  if (CVrDragManager* manager = getDragManager()) manager->removeTarget(this);
}

void CViewDropTarget::declareKinds() {
  for (const auto kind :
       {CVrDragItem::kDrawing, CVrDragItem::kTool, CVrDragItem::kObject, CVrDragItem::kText})
    getDragManager()->declareKind(this, kind);
}

DWORD CViewDropTarget::dragEnter(const COleDataObject& data, DWORD keys, const POINT& at) {
  const DWORD answer = askHandlers([&](auto& handler) { return handler.enter(window_, data, keys, at); });
  if (answer) return answer;
  beginDragFeedback(data, at);
  return dragOver(data, keys, at);
}

void CViewDropTarget::beginDragFeedback(const COleDataObject& data, const POINT& at) {
  constexpr int kShowsObjects = 2;  // of DRAGMODE
  clearDragFeedback();
  const CVrDragManager* manager = getDragManager();
  const CVrDragItem* item = manager ? manager->query(this, data) : nullptr;
  if (!item || integerVariable(L"DRAGMODE") != kShowsObjects || !manager->isUsable(*item)) return;
  if (item->kind == CVrDragItem::kDrawing) {
    auto drawing = readDrawingFile(item->payload);
    if (!drawing) return;
    const KxGePoint3d basePoint = item->isOwn ? item->basePoint : drawing->insbase();
    preview_ = std::make_unique<ShownPreview>(std::move(drawing), basePoint, item->isOwn);
  } else if (item->kind == CVrDragItem::kTool && item->isEnabled &&
             text::equalNoCase(item->command.view(), L"^C^C_hatch")) {
    image_ = std::make_unique<DragImage>(window_, item->icon, at);
  }
}

DWORD CViewDropTarget::dragOver(const COleDataObject& data, DWORD keys, const POINT& at) {
  if (image_) image_->moveTo(at);
  const DWORD answer = askHandlers([&](auto& handler) { return handler.over(window_, data, keys, at); });
  if (answer) return answer;
  CVrDragManager* manager = getDragManager();
  if (image_) {
    image_->show(true);
  } else if (preview_) {
    preview_->update(window_, at);
    if (manager && keys & MK_RBUTTON) manager->setRightButton(true);
  } else if (!manager || !manager->query(this, data)) {
    return DROPEFFECT_NONE;
  }
  return keys & MK_CONTROL ? DROPEFFECT_COPY : DROPEFFECT_MOVE;
}

void CViewDropTarget::dragLeave() {
  askHandlers([&](auto& handler) {
    handler.leave(window_);
    return DWORD{0};
  });
  clearDragFeedback();
}

bool CViewDropTarget::drop(const COleDataObject& data, DWORD effect, const POINT& at) {
  if (CVrDragManager* manager = getDragManager()) manager->reset(0);
  return askHandlers([&](auto& handler) { return handler.drop(window_, data, effect, at); }) ||
         CVrDropTarget::drop(data, effect, at);
}

DWORD CViewDropTarget::dropEx(const COleDataObject& data, DWORD usual, DWORD allowed, const POINT& at) {
  if (CVrDragManager* manager = getDragManager()) manager->reset(0);
  const DWORD answer =
      askHandlers([&](auto& handler) { return handler.dropEx(window_, data, usual, allowed, at); }, false);
  return answer ? answer : kNotHandled;
}

// At once for the drawing's own objects, which keep it busy; whatever else is dropped waits for the command
// that runs, in the drawing on which it was dropped.
bool CViewDropTarget::performDrop() {
  const CVrDragManager* manager = getDragManager();
  const KxApDocManager* documents = vrDocumentServices();
  if (!manager || !documents || !viewMonitor()) return false;
  const bool asks = manager->isRightButton();
  const std::unique_ptr<OwnObjectsDrag> own = preview_ ? preview_->takeOwnDrag() : nullptr;
  if (!asks) clearDragFeedback();
  const Drop drop = lastDrop(window_);
  if (!documents->isBusy()) {
    viewMonitor()->keepDrop(drop);
    activateDocumentOf(window_);
    kxedSendCommand(L"_DROPGEOM\n");
    clearDragFeedback();
    return false;
  }
  const ModelessOperation step(L"DROPGEOM");
  const DropResult result = dropGeometry(drop, asks);
  clearDragFeedback();
  if (own && (!result.choice || *result.choice == kMoveHere)) own->finish();
  return result.isDone;
}

void CViewDropTarget::endDrag() {
  if (CVrDragManager* manager = getDragManager()) manager->setRightButton(false);
  clearDragFeedback();
}

void CViewDropTarget::clearDragFeedback() {
  preview_.reset();
  image_.reset();
}
