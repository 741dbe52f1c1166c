/*
 * Holds the state of one DVIEW run and puts it back at the end. enterDview() installs the message
 * filter, saves the starting view and switches to the WCS; each change then pushes an entry that
 * popView() can restore. finish() has the drawing keep the view, and without it the destructor
 * goes back to the first entry. Hiding lines is tracked apart in beforeHide_, which is set just as
 * long as there is a mode to take back.
 */
#include "view/dview/dview_impl.h"

#include <memory>

#include "access/host_view.h"
#include "access/local_message.h"
#include "access/working_drawing.h"
#include "kxbase/status.h"
#include "kxcore/print.h"
#include "kxcore/ucs.h"
#include "kxcore/zoom.h"
#include "kxdb/database.h"
#include "kxdb/dictionary.h"
#include "kxdb/visual_style.h"
#include "view/dview/dview_filter.h"
#include "view/writable_entity.h"

namespace {

constexpr int kHiddenLines = 2;  // a render mode

// The z axis needs no check, as it follows from the other two in a coordinate system with right
// angles.
bool isWorld(const KxGeMatrix3d& ucs) {
  return (ucs * KxGePoint3d::kOrigin).isEqualTo(KxGePoint3d::kOrigin) &&
         (ucs * KxGeVector3d::kXAxis - KxGeVector3d::kXAxis).isZeroLength() &&
         (ucs * KxGeVector3d::kYAxis - KxGeVector3d::kYAxis).isZeroLength();
}

KxGsViewEx* solidView() { return dynamic_cast<KxGsViewEx*>(currentGraphicsView()); }

bool keepsItselfUpToDate() {
  const IKstxDrawingSurface* surface = surfaceOf(currentDrawingView());
  return surface && surface->displayModeFlag();
}

void keepCurrentView() {
  CVrInputCenter* view = currentDrawingView();
  IKstxDrawingSurface* surface = surfaceOf(view);
  if (surface && view->viewDatabase())
    vrPropagateActiveViewChanges(surface, view->viewDatabase(), false, 1, true, false, nullptr);
}

void showKeptUpPicture() {
  if (keepsItselfUpToDate()) surfaceOf(currentDrawingView())->refreshView(0, 0);
}

// A viewport that shows solid objects shows them without the hidden lines from now on. Answers whether it
// does.
bool makeHiddenTheStyle(const KxDbDatabase& drawing) {
  const KxDbObjectPointer<KxDbDictionary> styles(drawing.visualStyleDictionaryId());
  KxString name;
  KxDbObjectId hidden;
  if (!styles || styles->nameAt(kxdbGetViewportVisualStyle(), name) != Kstx::eOk) return false;
  // Neither of these styles is replaced, and the caller then leaves the hiding to be taken back.
  if (name.compareNoCase(L"2dWireframe") == 0 || name.compareNoCase(L"Hidden") == 0) return false;
  return styles->getAt(L"Hidden", hidden) == Kstx::eOk && kxdbSetViewportVisualStyle(hidden) == Kstx::eOk;
}

}  // namespace

CDViewImpl::~CDViewImpl() {
  others.show();
  if (!dviewBlockReferenceId.isNull()) {
    const WritableEntity reference(dviewBlockReferenceId);
    if (reference) reference->erase();
  }
  leaveDview();
  // Compared last, when the block reference is erased and the view settled, so the update is made
  // only if the run has really left other extents behind.
  if (keptExtents() != extentsBefore_) kxedUpdateExtents(workingDrawing(), currentGraphicsView());
}

CDViewImpl::KeptExtents CDViewImpl::keptExtents() {
  const KxDbDatabase* drawing = workingDrawing();
  if (!drawing) return {};
  return {drawing->extmin(), drawing->extmax(), drawing->pextmin(), drawing->pextmax()};
}

void CDViewImpl::enterDview() {
  // Set first, so that the destructor undoes the steps below even if one of them throws.
  started_ = true;
  if (CVrInputCenter* view = currentDrawingView()) {
    auto filter = std::make_unique<CGsDviewMsgFilter>(view);
    // The view owns the filter after release(); this pointer only serves to recognise it later.
    filter_ = filter.get();
    view->setMessageFilter(filter.release());
    view->modalLoop()->run();  // comes back at once
  }
  // Must come before the first push, because cancel() uses it whenever the undo stack isn't empty.
  startViewport_.emplace();
  if (const KxGsView* view = currentGraphicsView()) pushView(*view, ViewUndoKind::Start);
  KxGeMatrix3d ucs;
  if (kxedGetCurrentUCS(ucs) == RTNORM && !isWorld(ucs)) {
    kxutPrintf(messageText(34034, L"\n*** Switching to the WCS ***"));
    // Remembered only on success, or leaving would restore a UCS that was never replaced.
    ucsSwitched_ = kxedSetCurrentUCS(KxGeMatrix3d::kIdentity) == RTNORM;
  }
  quiet_.emplace();
  showKeptUpPicture();
}

void CDViewImpl::leaveDview() {
  // A run that ended during the selection has changed nothing that is undone here.
  if (!started_) return;
  if (!finished_) cancel();
  quiet_.reset();
  removeFilter();
  if (ucsSwitched_) {
    kxutPrintf(messageText(34035, L"\n*** Returning to the UCS ***"));
    kxedRestorePreviousUCS();
  }
  takeHideBack();
  showKeptUpPicture();
}

void CDViewImpl::removeFilter() {
  CVrInputCenter* view = currentDrawingView();
  // Another filter may have taken its place and must stay. The old pointer is compared but not
  // followed.
  if (filter_ && view && view->messageFilter() == filter_) view->setMessageFilter(nullptr);
}

void CDViewImpl::finish() {
  keepCurrentView();
  // Set after the view has been kept, so an exception before this still counts as a cancel.
  finished_ = true;
  CVrInputCenter* view = currentDrawingView();
  const KxDbDatabase* drawing = view ? view->viewDatabase() : nullptr;
  if (!beforeHide_ || !drawing || !makeHiddenTheStyle(*drawing)) return;
  // Forgetting the old mode keeps takeHideBack() from undoing it, as the viewport now has the
  // hidden style for good. If the style wasn't changed, hiding ends with the command.
  beforeHide_.reset();
  if (KxGsViewEx* shown = solidView()) shown->setForceChangeMode(false);
}

// A command that ran inside may have had the drawing keep another view.
void CDViewImpl::cancel() {
  KxGsView* view = currentGraphicsView();
  if (!view || undoStack_.empty()) return;
  // The first entry is the view from the start, however many steps came after it.
  restoreViewUndo(*view, undoStack_.front());
  startViewport_->restore();
  keepCurrentView();
}

void CDViewImpl::pushView(const KxGsView& view, ViewUndoKind kind) { pushViewUndo(undoStack_, view, kind); }

void CDViewImpl::popView() {
  // The first entry stays for cancel(), so two entries mean one step to undo.
  if (undoStack_.size() < 2) return;
  const ViewUndoEntry last = undoStack_.back();
  undoStack_.pop_back();
  if (KxGsView* view = currentGraphicsView()) restoreViewUndo(*view, last);
  if (last.kind == ViewUndoKind::Hide) takeHideBack();
}

void CDViewImpl::hide() {
  KxGsViewEx* view = solidView();
  // Hiding twice would store the hidden mode as the one to go back to.
  if (beforeHide_ || !view) return;
  pushView(*view, ViewUndoKind::Hide);
  beforeHide_ = {view->mode(), view->visualStyle()};
  view->setMode(kHiddenLines);
  // Only a surface that keeps itself up to date gets the visual style too; takeHideBack() makes
  // the same distinction.
  if (keepsItselfUpToDate()) {
    view->setVisualStyle(kxgiVisualStyleId(currentDrawingView()->viewDatabase(), L"Hidden"));
    view->setForceChangeMode(true);
  }
  refreshAfterViewChange();
}

void CDViewImpl::takeHideBack() {
  KxGsViewEx* view = beforeHide_ ? solidView() : nullptr;
  if (!view) return;
  view->setMode(beforeHide_->renderMode);
  if (keepsItselfUpToDate()) {
    view->setVisualStyle(beforeHide_->visualStyle);
    view->setForceChangeMode(false);
  }
  beforeHide_.reset();
}
