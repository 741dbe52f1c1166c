/*
 * Asks for an area on the paper and fills it with viewports. run switches to paper space,
 * askForArea leaves two corners in the members, and createLayoutViewports turns them into
 * rectangles, either by dividing the area or by scaling a configuration of model space into it.
 * Each rectangle then becomes a viewport that takes its look from a tile or, without one, from a
 * record of model space. The corners are kept in user coordinates until the rectangles are
 * computed.
 */
#include "view/vports/layout_viewports.h"

#include <algorithm>

#include "access/complain.h"
#include "access/host_access.h"
#include "access/local_message.h"
#include "access/variables.h"
#include "access/working_drawing.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/general_services.h"
#include "kxcore/prompts.h"
#include "kxcore/spaces.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/view_records.h"
#include "kxdb/viewport.h"
#include "view/vports/printable_area.h"
#include "view/vports/tile_views.h"

namespace {

// The user works on the paper for as long as this lives.
class OnPaper {
 public:
  // CVPORT is 1 while the user works on the paper itself. An unreadable variable differs from 1
  // too and so counts as being in a viewport.
  OnPaper() : wasInViewport_(integerVariable(L"CVPORT") != 1) {
    if (wasInViewport_) kxedPspace();
  }
  // Goes back only if the constructor switched, so a user who was on the paper stays there.
  ~OnPaper() {
    if (wasInViewport_) kxedMspace();
  }
  OnPaper(const OnPaper&) = delete;
  OnPaper& operator=(const OnPaper&) = delete;

 private:
  const bool wasInViewport_;
};

// A named view with a scale of its own decides. Without a tile, a named view or such a scale, the
// current scale of the drawing is taken.
KxString annotationScaleOf(const VportsTile* tile, bool is3D, const KxDbDatabase& database) {
  const KxDbObjectPointer<KxDbViewTableRecord> view(tile ? tile->namedView(is3D) : KxDbObjectId());
  return view && !view->annotationScale().isEmpty() ? view->annotationScale() : database.cannoscale();
}

}  // namespace

// The tiles are copied and the working drawing is fixed here, so run works on the drawing that was
// current at construction.
CVrDiaVportsSpace::CVrDiaVportsSpace(int viewportCount, int arrangement, double gap,
                                     const KxString& configurationName, bool setup3D,
                                     const VportsTiles& tiles)
    : viewportCount_(viewportCount),
      arrangement_(arrangement),
      gap_(gap),
      configurationName_(configurationName.isEmpty() ? KxString(viewportActiveNameStr) : configurationName),
      setup3D_(setup3D),
      tiles_(tiles),
      database_(workingDrawing()) {}

CVrDiaVportsSpace::~CVrDiaVportsSpace() = default;

void CVrDiaVportsSpace::run() {
  // Has to come first: the corners must be picked and the viewports appended while paper space is
  // current, since currentSpaceId decides where they go.
  const OnPaper onPaper;
  if (database_ && askForArea()) createLayoutViewports();
}

bool CVrDiaVportsSpace::askForArea() {
  // Enter and the keyword mean the same, and since only one keyword is offered, its text needn't
  // be read.
  kxedInitGet(0, keywordText(10229, L"Fit _Fit"));
  switch (kxedGetPoint(nullptr, messageText(30068, L"\n指定第一个角点或 [布满(F)] <布满>: "), firstCorner_)) {
    case RTNORM:
      // Enter is refused for the second corner, because there is no default for it.
      kxedInitGet(RSG_NONULL, nullptr);
      return kxedGetCorner(firstCorner_, messageText(30069, L"\n指定对角点: "), oppositeCorner_) == RTNORM;
    case RTNONE:
    case RTKWORD:
      fitToPrintableArea();
      return true;
    default:
      return false;
  }
}

void CVrDiaVportsSpace::fitToPrintableArea() {
  const KxDbObjectPointer<KxDbBlockTableRecord> space(database_->currentSpaceId());
  const auto area = space ? printableArea(space->getLayoutId()) : std::nullopt;
  if (!area) return;
  // The area is converted to user coordinates only to match picked corners, as
  // createLayoutViewports converts both kinds back.
  firstCorner_ = kxdbWcs2Ucs(KxGePoint3d{area->lowerLeft.x, area->lowerLeft.y, 0});
  oppositeCorner_ = kxdbWcs2Ucs(KxGePoint3d{area->upperRight.x, area->upperRight.y, 0});
}

void CVrDiaVportsSpace::createLayoutViewports() const {
  const KxGePoint3d a = kxdbUcs2Wcs(firstCorner_), b = kxdbUcs2Wcs(oppositeCorner_);
  const double tolerance = KxGeTol().equalPoint;
  // Corners on one horizontal or vertical line would give a viewport without height or width, so
  // nothing is created then.
  if (std::abs(a.x - b.x) <= tolerance || std::abs(a.y - b.y) <= tolerance) {
    complain(messageText(30070, L"\n高度和宽度必须为正。"));
    return;
  }
  // The user may pick the corners in any order: (10, 8) and (2, 3) give the area from (2, 3) to
  // (10, 8).
  const VportsRectangle area{{std::min(a.x, b.x), std::min(a.y, b.y)},
                             {std::max(a.x, b.x), std::max(a.y, b.y)}};
  // Stays empty when the area is divided. Otherwise it runs parallel to the places, so that index
  // i names the record that place i came from.
  KxArray<KxDbObjectId> sources;
  const KxArray<VportsRectangle> places = viewportCount_ == 0
                                              ? collectNamedRectangles(area, sources)
                                              : divideArea(area, viewportCount_, arrangement_, gap_);
  // There may be fewer tiles than places; the places beyond them get a null tile.
  for (int i = 0; i < places.length(); ++i)
    createLayoutViewport(i < tiles_.length() ? &tiles_[i] : nullptr, places[i],
                         i < sources.length() ? sources[i] : KxDbObjectId());
  restoreViewLayerStateAndScale(database_, lastNamedView(tiles_, places.length(), setup3D_));
}

KxArray<VportsRectangle> CVrDiaVportsSpace::collectNamedRectangles(const VportsRectangle& area,
                                                                   KxArray<KxDbObjectId>& sources) const {
  KxArray<VportsRectangle> places;
  const KxDbObjectPointer<KxDbViewportTable> table(database_->symbolTableId(KxDbViewportTable::desc()));
  // Records hold their corners as fractions of the screen. In an area from (10, 20) to (110, 70)
  // the corner (0.5, 0) lands on (10 + 0.5 * 100, 20 + 0 * 50) = (60, 20).
  const auto inArea = [&](const KxGePoint2d& at) {
    return KxGePoint2d{area.lowerLeft.x + at.x * (area.upperRight.x - area.lowerLeft.x),
                       area.lowerLeft.y + at.y * (area.upperRight.y - area.lowerLeft.y)};
  };
  for (const KxDbObjectId& id : table ? table->recordIds() : KxArray<KxDbObjectId>()) {
    const KxDbObjectPointer<KxDbViewportTableRecord> record(id);
    if (!record || record->getName().compareNoCase(configurationName_.view()) != 0) continue;
    // Place and source are appended together, as the caller pairs them by index.
    places.append({inArea(record->lowerLeftCorner()), inArea(record->upperRightCorner())});
    sources.append(id);
  }
  return places;
}

void CVrDiaVportsSpace::createLayoutViewport(const VportsTile* tile, const VportsRectangle& place,
                                             KxDbObjectId source) const {
  const KxDbObjectPointer<KxDbBlockTableRecord> paper(database_->currentSpaceId(), KxDb::kForWrite);
  const KxDbObjectPointer<KxDbViewport> viewport(new KxDbViewport);
  if (!paper) return;
  const auto& [low, high] = place;
  viewport->setDatabaseDefaults(database_);
  // A viewport is placed by its centre: from (2, 3) to (10, 8) it gets the centre (6, 5.5), the
  // width 8 and the height 5.
  viewport->setCenterPoint({(low.x + high.x) / 2, (low.y + high.y) / 2, 0});
  viewport->setWidth(high.x - low.x);
  viewport->setHeight(high.y - low.y);
  if (tile)
    applyTileToViewport(*tile, setup3D_, *viewport, database_);
  else
    copyRecordSettingsToViewport(*viewport, source, true, true);
  KxEdGeneralServices* services = hostGeneralServices();
  // Left out for a named view, whose settings have just come from the tile.
  if (services && (!tile || tile->kind(setup3D_) != kNamedView)) services->setUpView(viewport.get());
  // The annotation scale is set only once the viewport belongs to the drawing; when appending
  // fails, it is left out.
  if (paper->appendKxDbEntity(viewport.get()) == Kstx::eOk)
    viewport->setAnnotationScale(annotationScaleOf(tile, setup3D_, *database_));
}
