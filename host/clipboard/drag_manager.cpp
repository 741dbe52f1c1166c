/*
 * Plays a drag and drop from typed steps: something is picked up, led over the view of the current
 * document and dropped or given up. take sends each step to a method that calls the registered
 * target as a real drag would, with dragEnter, dragOver, and then dragLeave or a drop. Meanwhile
 * query, item and dropPlace answer from the shared drag_, at_ and code_. What was dragged last
 * stays readable there until the next begin replaces it.
 */
#include "host/clipboard/drag_manager.h"

#include <algorithm>

#include "host/clipboard/file_drop.h"
#include "host/clipboard/own_objects.h"
#include "host/host.h"
#include "host/kxcore/complain.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/system.h"
#include "host/view/drawing_view.h"
#include "kxcore/coordinates.h"
#include "kxcore/file_drop.h"
#include "kxcore/paths.h"
#include "kxdb/database.h"
#include "platform/machine/drop_files.h"
#include "platform/machine/files.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/strings/first_word.h"
#include "platform/strings/utf16_bytes.h"
#include "platform/user/input.h"
#include "platform/user/user.h"
#include "win/clipboard_formats.h"
#include "win/keys.h"

CVrDropTarget::~CVrDropTarget() = default;
CVrDropHandler::~CVrDropHandler() = default;

namespace {

DragManager& manager() { return Host::current().part<DragManager>(); }

}  // namespace

DWORD CVrDropTarget::dragOver(const COleDataObject& data, DWORD keys, const POINT&) {
  if (!manager().query(this, data)) return DROPEFFECT_NONE;
  return keys & MK_CONTROL ? DROPEFFECT_COPY : DROPEFFECT_MOVE;
}

bool CVrDropTarget::drop(const COleDataObject& data, DWORD effect, const POINT& at) {
  // Any other effect, DROPEFFECT_NONE among them, ends here without a drop.
  return (effect == DROPEFFECT_COPY || effect == DROPEFFECT_MOVE) &&
         manager().drop(this, data, effect == DROPEFFECT_MOVE, at);
}

void DragManager::addTarget(CVrDropTarget* target) {
  targets_.push_back({target, {}});
  Machine::current().ledger.take(kDropTarget, target);
  // This comes after the target is listed, because declareKind looks for it in targets_ and
  // ignores one that it doesn't find.
  target->declareKinds();
}

void DragManager::removeTarget(CVrDropTarget* target) {
  // A target that isn't listed leaves the ledger alone, so that each take is matched by one give.
  if (!std::erase_if(targets_, [&](const Target& known) { return known.target == target; })) return;
  Machine::current().ledger.give(kDropTarget, target);
  // Otherwise leave, letGo or end would still call a target that has been removed.
  if (over_ == target) over_ = nullptr;
}

void DragManager::declareKind(CVrDropTarget* target, CVrDragItem::Kind kind) {
  for (Target& known : targets_)
    if (known.target == target) known.kinds.insert(kind);
}

const DragManager::Target* DragManager::find(const CVrDropTarget* target) const {
  const auto found = std::find_if(targets_.begin(), targets_.end(),
                                  [&](const Target& known) { return known.target == target; });
  // The pointer leads into targets_ and holds only until a target is added or removed.
  return found == targets_.end() ? nullptr : &*found;
}

const CVrDragItem* DragManager::query(const CVrDropTarget* target, const COleDataObject&) const {
  const Target* known = find(target);
  // This asks for drag_ and not for isDragging_, which letGo has already cleared when the target
  // drops and asks what it gets.
  return drag_ && known && known->kinds.contains(drag_->item.kind) ? &drag_->item : nullptr;
}

bool DragManager::isUsable(const CVrDragItem& item) const {
  // Only a drawing depends on a file that may have vanished since; a text is itself the payload.
  return item.kind != CVrDragItem::kDrawing || Machine::current().files.exists(item.payload.view());
}

// The user's own objects keep the drawing busy until they have their place.
bool DragManager::drop(CVrDropTarget* target, const COleDataObject& data, bool moves, const POINT& at) {
  const CVrDragItem* item = query(target, data);
  if (!item) return false;
  at_ = at;
  // 0 stands for things from elsewhere, 1 for own objects that are moved and 2 for own ones that
  // are copied. It is set before performDrop, so that dropPlace can answer while that runs.
  code_ = !item->isOwn ? 0 : moves ? 1 : 2;
  Documents& documents = Host::current().documents;
  documents.busy = item->isOwn;
  const bool isDone = target->performDrop();
  documents.busy = false;
  return isDone;
}

const CVrDragItem* DragManager::item(CVrDragItem::Kind kind) const {
  return drag_ && drag_->item.kind == kind ? &drag_->item : nullptr;
}

int DragManager::dropPlace(POINT& at) const {
  at = at_;
  return code_;
}

bool DragManager::take(const Step& step) {
  // Only this step may come without a drag going on; the others are answered with false then.
  if (step.verb == L"carry") return begin(step.argument);
  if (!isDragging_) return false;
  if (step.verb == L"over") return moveOver(step.argument);
  if (step.verb == L"leave")
    leave();
  else if (step.verb == L"letgo")
    letGo();
  else if (step.verb == L"giveup")
    end();
  else
    return false;
  return true;
}

bool DragManager::begin(std::wstring_view what) {
  // A drag that still goes on ends first, so that its target hears of it before drag_ is replaced.
  end();
  drag_.emplace();
  // From "right chosen 100 200" the first word sets isRight, the second becomes the kind, and "100
  // 200" is left for carryChosen.
  std::wstring_view kind = text::takeWord(what);
  drag_->isRight = kind == L"right";
  if (drag_->isRight) kind = text::takeWord(what);
  if (kind == L"chosen") return isDragging_ = carryChosen(what);
  if (kind == L"text") {
    drag_->item = {.kind = CVrDragItem::kText, .payload = what};
    const std::string bytes = text::toUtf16Bytes(what);
    drag_->data.CacheData(CF_UNICODETEXT, {bytes.begin(), bytes.end()});
    return isDragging_ = true;
  }
  if (kind != L"file") return false;
  const std::wstring path = Machine::current().files.typedName(what);
  if (!Machine::current().files.isFile(path)) {
    kxutComplain(L"There is no file %s.\n", path);
    // The step was understood and the user has been told, so the answer is true, but isDragging_
    // stays off and no "over" or "letgo" can follow.
    return true;
  }
  drag_->data.CacheData(CF_HDROP, makeDropList({path}));
  if (kxutPathFindExtension(path.c_str()).compareNoCase(L".dwg") == 0)
    drag_->item = {.kind = CVrDragItem::kDrawing, .payload = path};
  else
    drag_->otherFile = path;
  return isDragging_ = true;
}

bool DragManager::carryChosen(std::wstring_view from) {
  const auto pixel = Machine::current().input.takePlace(from);
  if (!pixel) return false;
  drag_->item.kind = CVrDragItem::kDrawing;
  drag_->item.isOwn = true;
  drag_->source = Host::current().documents.current()->database->currentSpaceId();
  drag_->item.basePoint = vrtfPixel2Ucs(pixel->x, pixel->y, nullptr, nullptr);
  drag_->item.payload = writeChosenObjects(drag_->item.basePoint);
  // The path is empty when nothing was chosen or the writing failed, and then no drag begins.
  return !drag_->item.payload.isEmpty();
}

bool DragManager::moveOver(std::wstring_view where) {
  const bool hasCtrl = where.starts_with(L"ctrl ");
  if (hasCtrl) text::takeWord(where);
  const auto pixel = Machine::current().input.takePlace(where);
  Document* document = Host::current().documents.current();
  if (!pixel || !document) return false;
  at_ = *pixel;
  const DWORD keys =
      static_cast<DWORD>((hasCtrl ? MK_CONTROL : 0) | (drag_->isRight ? MK_RBUTTON : MK_LBUTTON));
  const auto under = std::find_if(targets_.begin(), targets_.end(), [&](const Target& known) {
    return known.target->window() == document->view.viewWindow();
  });
  CVrDropTarget* target = under == targets_.end() ? nullptr : under->target;
  // The old target is left before the new one is entered. This also resets effect_, so that a
  // place without a target allows no drop.
  if (target != over_) leave();
  // Chosen objects are the user's own only over the drawing that they come from; over another
  // document they count as foreign, and drop gives them the code 0.
  if (!drag_->source.isNull()) drag_->item.isOwn = drag_->source.database() == document->database.get();
  // Only the first step over a target enters it; further ones find it in over_ already and call
  // dragOver.
  const bool isNew = std::exchange(over_, target) != target;
  const COleDataObject data(drag_->data);
  if (target) effect_ = isNew ? target->dragEnter(data, keys, at_) : target->dragOver(data, keys, at_);
  return true;
}

void DragManager::leave() {
  if (CVrDropTarget* target = std::exchange(over_, nullptr)) target->dragLeave();
  effect_ = DROPEFFECT_NONE;
}

// Files that are no drawings are the application's, wherever they are dropped in it.
void DragManager::letGo() {
  isDragging_ = false;
  CVrDropTarget* target = std::exchange(over_, nullptr);
  if (!target) return;
  if (!drag_->otherFile.empty()) {
    target->dragLeave();
    Host::current().part<FileDropHandler>().dropFiles(makeDropList({drag_->otherFile}));
    return;
  }
  const COleDataObject data(drag_->data);
  // dropEx comes first and may settle everything; only kNotHandled leads on to the plain drop.
  if (target->dropEx(data, effect_, DROPEFFECT_COPY | DROPEFFECT_MOVE, at_) == CVrDropTarget::kNotHandled)
    target->drop(data, effect_, at_);
  // The drop may have closed the view and removed its target, so it is looked up again before it
  // is called.
  if (find(target)) target->endDrag();
}

void DragManager::end() {
  if (!std::exchange(isDragging_, false)) return;
  // Kept aside, because leave clears over_.
  CVrDropTarget* target = over_;
  leave();
  if (target) target->endDrag();
}
