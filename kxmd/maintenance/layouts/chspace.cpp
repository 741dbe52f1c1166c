/*
 * Moves chosen objects between paper and model space and transforms them so that they look the
 * same through the viewport. The space that is current at the start decides the direction.
 * Selection, the two viewports and the question about frozen layers come first, and switch the
 * active space and viewport on the way; the drawing's objects are changed only afterwards, within
 * one transaction. The list of viewports is shared by all these steps, and its first entry always
 * stands for the paper.
 */
#include "maintenance/layouts/chspace.h"

#include <set>

#include "access/complain.h"
#include "access/extras.h"
#include "access/host_access.h"
#include "access/keyword_prompt.h"
#include "access/local_message.h"
#include "access/object_access.h"
#include "access/owned.h"
#include "access/selected_objects.h"
#include "access/transaction.h"
#include "access/viewport_outlines.h"
#include "access/working_drawing.h"
#include "kxbase/status.h"
#include "kxcore/general_services.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxcore/spaces.h"
#include "kxcore/viewports.h"
#include "kxdb/database.h"
#include "kxdb/layout.h"
#include "kxdb/viewport.h"
#include "maintenance/associativity/annotation_scale.h"
#include "maintenance/associativity/world_copy.h"
#include "maintenance/layouts/negative_factor.h"

namespace {

using Ids = KxArray<KxDbObjectId>;

// The paper's own viewport comes first.
Ids viewportsOfLayout(const KxDbDatabase& drawing) {
  const KxDbObjectPointer<KxDbLayout> layout(hostGeneralServices()->currentLayout(&drawing));
  return layout ? layout->getViewportArray() : Ids();
}

KxDbObjectId currentViewport(const KxDbDatabase& drawing) {
  return hostGeneralServices()->currentViewport(&drawing);
}

bool selectChspaceObjects(const Ids& viewports, Ids& ids) {
  const std::set<KxDbObjectId> outlines = outlinesOf(viewports);  // they stay on the paper
  // Asks again until something movable is chosen or the user cancels. Viewports are counted for
  // the message, while their outlines are skipped silently.
  for (;;) {
    SelectionSet chosen;
    kxedInitGet(RSG_NONULL, nullptr);
    if (kxedSSGet(L":L:C", nullptr, nullptr, nullptr, chosen.name) != RTNORM) return false;
    int ignored = 0;
    for (const KxDbObjectId& id : objectsOf(chosen.name)) {
      const KxDbObjectPointer<KxDbEntity> entity(id);
      if (entity && entity->isKindOf(KxDbViewport::desc()))
        ++ignored;
      else if (entity && !outlines.contains(id))
        ids.append(id);
    }
    if (ignored > 0) kxutPrintf(messageText(32181, L"忽略 %d 个选定的视口\n"), ignored);
    if (!ids.isEmpty()) return true;
    kxedSSSetFirst(nullptr, nullptr);  // or it would answer again
  }
}

// The one that is current when the user presses Enter; null when he gives up.
KxDbObjectId askForViewport(const KxDbDatabase& drawing, const KxString& prompt) {
  int status = RTNORM;
  // The points themselves are thrown away. The prompt merely keeps running while the user
  // activates viewports, and each click repeats it until Enter gives RTNONE or another status ends
  // it.
  while (status == RTNORM) {
    KxGePoint3d point;
    kxedInitGet(0, nullptr);
    status = kxedGetPoint(nullptr, prompt, point);
  }
  return status == RTNONE ? currentViewport(drawing) : KxDbObjectId();
}

bool pickSourceViewport(const KxDbDatabase& drawing, const Ids& viewports, KxDbObjectId& source) {
  const KxDbObjectId before = currentViewport(drawing);
  // On the paper, the source is the paper itself. Otherwise a list of two holds the paper and a
  // single model viewport, which needs no question; with more, the user is asked below.
  source = before == viewports[0] || viewports.length() > 2 ? before : viewports[1];
  if (before == viewports[0] || viewports.length() == 2) return true;
  source = askForViewport(drawing, messageText(32183, L"\n将源视口设定为活动状态并按 ENTER 键继续。:"));
  // Giving up puts back the viewport that was active before the question.
  if (source.isNull()) kxedSetCurrentVPort(before);
  return !source.isNull();
}

bool enterTargetViewport(const KxDbDatabase& drawing, const Ids& viewports, KxDbObjectId& target) {
  // Works from the space that is current now, so it has to run after the source is picked and
  // before the objects are moved.
  if (currentViewport(drawing) != viewports[0]) {
    target = viewports[0];
    return kxedPspace() == RTNORM;
  }
  if (kxedMspace() != RTNORM) return false;
  target =
      viewports.length() == 2
          ? viewports[1]
          : askForViewport(drawing, messageText(32184, L"\n将目标视口设定为活动状态并按 ENTER 键继续。:"));
  // Model space was entered only for the question, so giving up returns to the paper.
  if (target.isNull()) kxedPspace();
  return !target.isNull();
}

bool isOnOneOf(const Ids& layers, const Ids& ids) {
  for (const KxDbObjectId& id : ids)
    if (const KxDbObjectPointer<KxDbEntity> entity(id); entity && layers.contains(entity->layerId()))
      return true;
  return false;
}

bool confirmFrozenLayers(const Ids& ids, KxDbObjectId target) {
  const KxDbObjectPointer<KxDbViewport> viewport(target);
  if (!viewport || !isOnOneOf(viewport->getFrozenLayerList(), ids)) return true;
  return askKeyword(keywordText(10001, L"Yes No _Yes No"),
                    messageText(32185, L"有一个或多个实体所在的图层在目标视口是被冻结的,是否继续?<Yes> "),
                    L"Yes") == L"Yes";
}

// Empty for a viewport that can't be opened or shows a perspective, where no single scale holds;
// the caller then changes nothing.
std::optional<KxGeMatrix3d> toPaper(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbViewport> viewport(id);
  return viewport && !viewport->perspectiveEnabled() ? modelToPaperTransform(*viewport) : std::nullopt;
}

// Leaves those that were transformed.
bool transformToTargetView(KxDbObjectId source, KxDbObjectId target, bool isFromPaper, Ids& ids,
                           double& factor) {
  const auto fromSource = toPaper(source), fromTarget = toPaper(target);
  if (!fromSource || !fromTarget) return false;
  // Goes from the source to the paper and from there back through the target's view.
  const KxGeMatrix3d transform = fromTarget->inverse() * *fromSource;
  // This is the inverse of the change in size. With a source scale of 1 and a target scale of
  // 0.02, objects become 50 times as large and the factor is 0.02.
  factor = fromTarget->scale() / fromSource->scale();
  Ids transformed;
  for (const KxDbObjectId& id : ids)
    if (const KxDbObjectPointer<KxDbEntity> entity(id, KxDb::kForWrite);
        entity && entity->transformBy(transform) == Kstx::eOk)
      transformed.append(id);
  // The second pass needs the full set of transformed objects, so it can't be merged into the loop
  // above.
  const std::set<KxDbObjectId> moved(transformed.begin(), transformed.end());
  for (const KxDbObjectId& id : transformed) {
    const KxDbObjectPointer<KxDbEntity> entity(id, KxDb::kForWrite);
    settleNegativeFactor(*entity, isFromPaper);
    scaleAnnotationByViewportFactor(*entity, factor, moved, true);
  }
  keepMeasuredValues(transformed, factor);
  // Objects that couldn't be opened or transformed drop out here, so that they are neither moved
  // nor counted in the message.
  ids = transformed;
  return !ids.isEmpty();
}

// As they lie one above the other.
Ids inDrawOrder(const Ids& ids) {
  // Needs at least one id, which transformToTargetView ensures by answering false for none. The
  // first object's owner stands for all, since they were selected in one space.
  const KxDbObjectPointer<KxDbEntity> any(ids[0]);
  const KxDbObjectPointer<KxDbBlockTableRecord> space(any->ownerId());
  const std::set<KxDbObjectId> wanted(ids.begin(), ids.end());
  Ids ordered;
  // Walking the block gives its own order, whereas the ids come in the order of selection.
  for (const KxDbObjectId& id : space->entityIds())
    if (wanted.contains(id)) ordered.append(id);
  return ordered;
}

bool moveToSpace(KxDbObjectId space, const Ids& ids) {
  const Ids ordered = inDrawOrder(ids);
  const KxDbObjectPointer<KxDbBlockTableRecord> block(space, KxDb::kForWrite);
  return block && block->assumeOwnershipOf(ordered) == Kstx::eOk;
}

}  // namespace

void cmdChspace() {
  KxDbDatabase* drawing = workingDrawing();
  if (!drawing) return;
  const Ids viewports = viewportsOfLayout(*drawing);
  // The first viewport is the paper's own, so fewer than two means that there is no view of the
  // model.
  if (viewports.length() < 2) {
    complain(messageText(32182, L"没有活动的模型空间视口.\n"));
    return;
  }
  Ids ids;
  KxDbObjectId source, target;
  // The order matters: the selection is made in the space where the command started, and the
  // source is read before the target becomes active.
  if (!selectChspaceObjects(viewports, ids) || !pickSourceViewport(*drawing, viewports, source) ||
      !enterTargetViewport(*drawing, viewports, target) || !confirmFrozenLayers(ids, target))
    return;
  const bool isFromPaper = source == viewports[0];
  double factor = 0;
  {
    DrawingTransaction move(drawing);
    if (!transformToTargetView(source, target, isFromPaper, ids, factor) ||
        !moveToSpace(isFromPaper ? drawing->modelSpaceId() : drawing->currentSpaceId(), ids))
      return;
    // Reached only when both the transformation and the move succeeded; a failure returns without
    // keeping the changes.
    move.keep();
  }
  kxutPrintf(isFromPaper ? messageText(32187, L"%d 个对象已从 图纸空间 更改到 模型空间。\n")
                         : messageText(32186, L"%d 个对象已从 模型空间 更改到 图纸空间。\n"),
             ids.length());
  kxutPrintf(messageText(32188, L"为保持外观的一致以 %f 为比例系数进行了缩放.\n"), factor);
}
