/*
 * Copies the model objects seen through each viewport into the new drawing, at the place and size
 * they have on the paper. For each viewport, Flattening makes it current, turns its boundary into
 * user coordinates, selects with that polygon, writes the selection to a drawing of its own, takes
 * frozen parts out and inserts the rest into job.targetDb, which must exist by then. During the
 * insertion a reactor gathers the new ids and rescales annotation; they end up in job.exports. The
 * viewport that was current at the start is set again at the end.
 */
#include "maintenance/layouts/flatten_viewports.h"

#include <optional>
#include <set>

#include "access/editor.h"
#include "access/host_access.h"
#include "access/object_access.h"
#include "access/owned.h"
#include "access/reactor_scope.h"
#include "access/selected_objects.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/general_services.h"
#include "kxcore/viewports.h"
#include "kxdb/block_reference.h"
#include "kxdb/clone.h"
#include "kxdb/layer.h"
#include "kxdb/text_style.h"
#include "kxdb/viewport.h"
#include "kxgs/vectorize_view.h"
#include "maintenance/associativity/annotation_scale.h"
#include "maintenance/associativity/world_copy.h"
#include "maintenance/layouts/frozen_parts.h"
#include "maintenance/layouts/negative_factor.h"
#include "maintenance/layouts/paper_objects.h"

namespace {

using Ids = KxArray<KxDbObjectId>;
using Points = KxArray<KxGePoint3d>;

// Gives annotation the size that it has on the paper, once the copies stand there.
class CExportLayoutReactor : public KxEditorReactor {
 public:
  CExportLayoutReactor(KxDbDatabase& target, double factor) : targetDb_(target), factor_(factor) {}

  // Insertion clones objects, so this runs inside the call to insert in Flattening::copy. Clones
  // into other drawings are passed over.
  void onDeepCloneEnd(KxDbIdMapping& mapping) override {
    if (mapping.destDb() != &targetDb_) return;
    // The set has to be whole before the first rescale, since each call there is given all the
    // ids.
    for (const auto& [key, pair] : mapping.pairs()) exported.clonedIds.insert(pair.value);
    exported.factor = factor_;
    for (const KxDbObjectId& id : exported.clonedIds)
      if (const auto entity = openObjectSafe<KxDbEntity>(id, KxDb::kForWrite);
          entity && entity->ownerId() == targetDb_.modelSpaceId())
        rescale(*entity);
  }

  // Filled by onDeepCloneEnd, and worth reading only after the insertion has succeeded.
  ExportedViewport exported;

 private:
  void rescale(KxDbEntity& entity) {
    // The dimension comes from model space, where a negative factor doesn't count, so -2 becomes 1
    // here and not 2.
    settleNegativeFactor(entity, false);
    scaleAnnotationByViewportFactor(entity, factor_, exported.clonedIds, true);
    if (!entity.isKindOf(KxDbDimension::desc())) return;
    auto& dimension = static_cast<KxDbDimension&>(entity);
    // A height in the style would hold whatever the dimension's scale is.
    if (const auto style = openObjectSafe<KxDbTextStyleTableRecord>(dimension.dimtxsty(), KxDb::kForWrite))
      style->setTextSize(0);
    // Comes last, so that the dimension's block is drawn with the new factor and text height.
    dimension.recomputeDimBlock(true);
  }

  KxDbDatabase& targetDb_;
  const double factor_;
};

// Puts the user back into the viewport in which he works.
class WorkingViewport {
 public:
  explicit WorkingViewport(const KxDbDatabase& drawing)
      : before_(hostGeneralServices()->currentViewport(&drawing)) {}
  // Runs however flattenViewports is left, since flatten changes the current viewport on its way.
  ~WorkingViewport() { kxedSetCurrentVPort(before_); }
  WorkingViewport(const WorkingViewport&) = delete;
  WorkingViewport& operator=(const WorkingViewport&) = delete;

 private:
  const KxDbObjectId before_;
};

// Counter-clockwise from the lower left: a viewport 10 wide and 6 high around (5, 3) gives (0, 0),
// (10, 0), (10, 6), (0, 6).
Points cornersOf(const KxDbViewport& viewport) {
  const KxGePoint3d centre = viewport.centerPoint();
  const KxGeVector3d x = KxGeVector3d::kXAxis * (viewport.width() / 2),
                     y = KxGeVector3d::kYAxis * (viewport.height() / 2);
  return {centre - x - y, centre + x - y, centre + x + y, centre - x + y};
}

// An outline on a layer that is only off still cuts.
bool isFrozen(KxDbObjectId id, const Ids& frozenOnPaper) {
  const KxDbObjectPointer<KxDbLayerTableRecord> layer(id);
  return frozenOnPaper.contains(id) || (layer && layer->isFrozen());
}

// On the paper; empty when there is no single line around it.
Points boundaryOf(const KxDbViewport& viewport, const Ids& frozenOnPaper) {
  const KxDbObjectPointer<KxDbEntity> outline(viewport.isNonRectClipOn() ? viewport.nonRectClipEntityId()
                                                                         : KxDbObjectId());
  // Without a clipping outline, or with a frozen one, the plain rectangle bounds the view.
  if (!outline || isFrozen(outline->layerId(), frozenOnPaper)) return cornersOf(viewport);
  const KxGsBaseVectorizeView view(viewport);
  return view.clipLoops().length() == 1 ? view.clipLoops()[0] : Points();
}

ResultBuffers pointList(const Points& points, const KxGeMatrix3d& toUser) {
  constexpr double kSamePoint = 1e-10;
  ResultBuffers first;
  KxResBuf* last = nullptr;
  for (int i = 0; i < points.length(); ++i) {
    const KxGePoint3d& next = points[(i + 1) % points.length()];
    // Each point is compared with its successor, and the last with the first. A loop that ends on
    // its starting point so loses the double. A single point would be its own successor, hence the
    // check of the length.
    const bool isRepeated = points.length() > 1 && (points[i] - next).length() <= kSamePoint;
    if (isRepeated) continue;
    KxResBuf* buffer = kxutNewRb(RT3DPOINT);
    buffer->point = toUser * points[i];
    if (last)
      last->next = buffer;
    else
      first.reset(buffer);
    last = buffer;
  }
  return first;
}

class Flattening {
 public:
  explicit Flattening(ExportLayoutJob& job) : job_(job), frozen_(layersFrozenIn(job.overallViewportId)) {}

  void flatten(KxDbObjectId id) {
    const KxDbObjectPointer<KxDbViewport> viewport(id);
    if (!viewport || !viewport->isOn()) return;
    // A perspective view can't be laid on the paper by one matrix with one scale, so it is counted
    // for the message to the user.
    if (viewport->perspectiveEnabled()) {
      ++job_.lostViewports;
      return;
    }
    const auto toPaper = modelToPaperTransform(*viewport);
    // The viewport must be current before the user coordinate system is read and the selection
    // made, as both depend on it.
    if (!toPaper || kxedSetCurrentVPort(id) != RTNORM) return;
    KxGeMatrix3d fromUser;
    kxdbUcsMatrix(fromUser, &job_.sourceDb);
    // Read from right to left: user to world coordinates, then world to paper. Its inverse takes
    // the boundary from the paper back to user coordinates for the selection.
    const KxGeMatrix3d userToPaper = *toPaper * fromUser;
    const Ids ids = seenIn(boundaryOf(*viewport, frozen_), userToPaper.inverse());
    // An empty selection is no loss. The factor is the inverse of the viewport's scale: at 1:50
    // the matrix scales by 0.02, and annotation gets the factor 50.
    if (!ids.isEmpty() && !copy(ids, id, userToPaper, 1 / toPaper->scale())) ++job_.lostViewports;
  }

 private:
  // A block that an earlier viewport shows as well isn't copied again.
  Ids seenIn(const Points& boundary, const KxGeMatrix3d& toUser) {
    const ResultBuffers points = pointList(boundary, toUser);
    SelectionSet seen;
    Ids ids;
    if (!points || kxedSSGet(L"_CP:T", points.get(), seen.name) != RTNORM) return ids;
    // Other objects are taken from each viewport that shows them. A block reference goes with the
    // first one in the order of job.viewportIds; later sightings are noted for the message.
    for (const KxDbObjectId& id : objectsOf(seen.name))
      if (!isIdOf<KxDbBlockReference>(id) || references_.insert(id).second)
        ids.append(id);
      else
        job_.repeatedReferences.insert(id);
    return ids;
  }

  bool copy(const Ids& ids, KxDbObjectId viewport, const KxGeMatrix3d& toPaper, double factor) {
    KxDbDatabase* made = nullptr;
    if (job_.sourceDb.wblock(made, ids, {}) != Kstx::eOk) return false;
    // The drawing made by wblock belongs to the caller, so it is held at once and freed on each
    // way out.
    const std::unique_ptr<KxDbDatabase> model(made);
    // Has to happen before the insertion, while the blocks of this viewport still stand apart from
    // those already in the target.
    leaveOutFrozenParts(*model, viewport, job_);
    CExportLayoutReactor reactor(*job_.targetDb, factor);
    // Declared after the reactor and so ended before it: the editor doesn't keep a reactor that is
    // gone.
    const ReactorScope scope(hostEditor(), reactor);
    if (job_.targetDb->insert(toPaper, model.get(), true) != Kstx::eOk) return false;
    job_.exports.append(reactor.exported);
    return true;
  }

  ExportLayoutJob& job_;
  const Ids frozen_;
  // Block references met so far, over the whole run and not just one viewport.
  std::set<KxDbObjectId> references_;
};

}  // namespace

void flattenViewports(ExportLayoutJob& job) {
  const WorkingViewport before(job.sourceDb);
  Flattening flattening(job);
  for (const KxDbObjectId& id : job.viewportIds) flattening.flatten(id);
}
