/*
 * Keeps a screen view for each viewport of a drawing, places it in the window and tracks which one
 * the user works in. Model space viewports live in model_ and are renewed by rebuild, which has to
 * run before anything asks for the current one. Layout views live in layout_, are made by inLayout
 * when first asked for, and are placed anew on each request, because the paper may have moved
 * beneath them. Which viewport is active is read from the drawing and written back to it by
 * activate, so no second record of it is kept here.
 */
#include "host/view/surface_views.h"

#include <algorithm>
#include <utility>

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/layouts.h"
#include "host/kxdb/view_records.h"
#include "host/view/drawing_view.h"
#include "host/view/kept_view.h"
#include "kxcore/view_at_pixel.h"
#include "kxdb/layout.h"
#include "kxdb/viewport.h"

namespace {

// Left and top edges belong to the place, right and bottom edges don't. Of two neighbours that
// meet at x = 100, just the right one holds pixel 100.
bool contains(const KxGsPixelRect& place, const POINT& pixel) {
  return pixel.x >= place.lowerLeft.x && pixel.x < place.upperRight.x && pixel.y >= place.upperRight.y &&
         pixel.y < place.lowerLeft.y;
}

// Of places far outside of the window, differences must still be numbers of pixels.
LONG pixelAt(double value) {
  // Two such values differ by at most 2 to the power of 30, which a 32-bit LONG still holds.
  constexpr double kFarthest = 1 << 29;
  return static_cast<LONG>(std::lround(std::clamp(value, -kFarthest, kFarthest)));
}

KxGsPixelRect placeOf(const KxGsView& view) {
  KxGsPixelRect place;
  view.getViewport(place);
  return place;
}

LONG heightOf(const KxGsView& view) { return placeOf(view).lowerLeft.y - placeOf(view).upperRight.y; }

// Keeps the scale of a view that has got another height on the screen.
void keepScale(Camera& camera, const KxGsView& view, LONG earlierHeight) {
  if (heightOf(view) <= 0) return;
  // A field 10 high on 400 pixels becomes 15 high on 600, so a unit keeps its 40 pixels. Without
  // an earlier height there is no scale to keep, and only the width is adapted.
  if (earlierHeight > 0) camera.fieldHeight *= double(heightOf(view)) / earlierHeight;
  camera.fieldWidth = camera.fieldHeight * proportionsOf(view);
}

// The view keeps its height when it gets another width.
void fitToProportions(GsView& view) {
  constexpr double kSame = 1e-12;
  Camera camera(view);
  const double width = camera.fieldHeight * proportionsOf(view);
  // A difference from rounding alone leaves the view untouched.
  if (std::abs(camera.fieldWidth - width) <= kSame * width) return;
  camera.fieldWidth = width;
  camera.applyTo(view);
}

// The window may have got another shape since.
bool areSameViews(Camera one, const Camera& other) {
  one.fieldWidth = one.fieldHeight * other.fieldWidth / other.fieldHeight;
  return one.looksLike(other);
}

// What undo and redo show. They go back past earlier views of the user's, or on from the present one.
void showInHistory(const KxDbObject& kept, GsView& view) {
  const Camera before(view);
  showKept(kept, view);
  const Camera now(view);
  if (areSameViews(before, now)) return;
  std::vector<Camera>& earlier = view.previous;
  // Searches from the latest view backwards. With A, B and C kept, a step to B leaves only A, as B
  // is now the present view and C lies ahead of it. A view that isn't found is a step onwards, so
  // the one just left is added.
  const auto again = std::find_if(earlier.rbegin(), earlier.rend(),
                                  [&](const Camera& camera) { return areSameViews(camera, now); });
  if (again == earlier.rend())
    earlier.push_back(before);
  else
    earlier.erase(again.base() - 1, earlier.end());
}

}  // namespace

KxDbDatabase& SurfaceViews::drawing() const { return *document_.database; }

void SurfaceViews::placeOnScreen(Viewport& viewport) const {
  KxGePoint2d low{0, 0}, high{1, 1};
  if (const auto* record = liveObject<KxDbViewportTableRecord>(viewport.id)) {
    low = record->lowerLeftCorner();
    high = record->upperRightCorner();
  }
  // The record's corners are fractions of the place. The height is negative, as pixel rows count
  // downwards: in a place of 800 by 600 at the window's origin, corners (0.5,0) and (1,1) give
  // pixels (400,600) and (800,0). Without a record the viewport fills the whole place.
  const double left = place_.lowerLeft.x, bottom = place_.lowerLeft.y;
  const double width = place_.upperRight.x - left, height = place_.upperRight.y - bottom;
  viewport.view.setViewport({{pixelAt(left + width * low.x), pixelAt(bottom + height * low.y)},
                             {pixelAt(left + width * high.x), pixelAt(bottom + height * high.y)}});
}

void SurfaceViews::setPlace(const KxGsPixelRect& place) {
  place_ = place;
  // Changes where the views lie, not their cameras. Viewports on the paper follow when inLayout is
  // next asked for them.
  for (const auto& viewport : model_) placeOnScreen(*viewport);
  ofPaper().setViewport(place);
}

void SurfaceViews::resize(const KxGsPixelRect& before, const KxGsPixelRect& now, const KxGsView* done) {
  // The heights have to be measured in the old place before the new one is set, since their ratio
  // is what keeps the scale.
  setPlace(before);
  std::map<GsView*, LONG> heights{{&ofPaper(), heightOf(ofPaper())}};
  for (const auto& viewport : model_) heights[&viewport->view] = heightOf(viewport->view);
  setPlace(now);
  const UnnoticedChange unnoticed(drawing());
  const LockedLayersOpen all;
  for (const auto& [view, height] : heights) {
    // This view has already adapted its camera; doing it again would scale it twice.
    if (view == done) continue;
    Camera camera(*view);
    keepScale(camera, *view, height);
    // The kept camera is scaled along with the shown one, so the new window size alone doesn't
    // make them differ.
    keepScale(view->kept, *view, height);
    camera.applyTo(*view);
    KxGsClientViewInfo info;
    view->getClientViewInfo(info);
    const KxDbObjectPointer<KxDbObject> kept(info.viewportObjectId, KxDb::kForWrite);
    if (kept) keepView(*view, *kept);
  }
}

std::unique_ptr<SurfaceViews::Viewport> SurfaceViews::take(KxDbObjectId id) {
  // A viewport taken earlier in the same rebuild has left a null pointer behind, hence the first
  // test. Moving the pointer keeps the view at its address, with its number and earlier views.
  for (auto& viewport : model_)
    if (viewport && viewport->id == id) return std::move(viewport);
  auto added = std::make_unique<Viewport>();
  added->id = id;
  added->view.setClientViewInfo({id});
  return added;
}

// Gives each new viewport, still numbered 0, the lowest free number. Beside 2 and 4, two new ones
// get 3 and 5. It reads every entry of model_, so the list must be complete before it runs.
void SurfaceViews::numberViewports() {
  const auto isTaken = [&](int number) {
    return std::any_of(model_.begin(), model_.end(),
                       [&](const auto& other) { return other->number == number; });
  };
  for (const auto& viewport : model_) {
    if (viewport->number != 0) continue;
    int number = kFirst;
    while (isTaken(number)) ++number;
    viewport->number = number;
  }
}

void SurfaceViews::rebuild() {
  // While the journal moves, the views' lists of earlier views have to move along with it.
  const auto show = drawing().state().journal.isMoving() ? showInHistory : showKept;
  std::vector<std::unique_ptr<Viewport>> viewports;
  for (const KxDbObjectId& id : activeViewports(drawing())) viewports.push_back(take(id));
  if (viewports.empty()) viewports.push_back(take({}));  // a damaged drawing is shown too
  model_ = std::move(viewports);
  numberViewports();
  for (const auto& viewport : model_) {
    placeOnScreen(*viewport);
    if (const auto* record = liveObject<KxDbViewportTableRecord>(viewport->id)) show(*record, viewport->view);
  }
  // The entry with the null id serves as the paper when there is no layout, so it stays.
  std::erase_if(layout_, [](const auto& entry) { return !entry.first.isNull() && entry.first.isErased(); });
  // The entries exist already, so inLayout adds none for them while it places each view.
  for (auto& [id, view] : layout_)
    if (const auto* viewport = liveObject<KxDbViewport>(id)) show(*viewport, inLayout(id));
}

void SurfaceViews::follow(KxDbObjectId id) {
  // A viewport that has no view yet needs nothing, as inLayout reads what is kept when it makes
  // one.
  const auto* viewport = layout_.contains(id) ? liveObject<KxDbViewport>(id) : nullptr;
  if (!viewport || showsKept(inLayout(id), *viewport)) return;
  GsView& view = inLayout(id);
  // Compared before showKept overwrites the view's own twist.
  const bool isTurned = std::abs(twistOf(view) - viewport->twistAngle()) > kLeastTwist;
  showKept(*viewport, view);
  if (isTurned) view.previous.clear();  // going back to them would turn it again
}

SurfaceViews::Viewport& SurfaceViews::currentOfModel() const {
  const KxDbObjectId id = kxdbGetCurVportTableRecordId(&drawing());
  for (const auto& viewport : model_)
    if (viewport->id == id) return *viewport;
  // Falls back to the first viewport when the drawing names none of these; model_ must not be
  // empty.
  return *model_.front();
}

GsView& SurfaceViews::ofModel() { return currentOfModel().view; }

GsView& SurfaceViews::ofPaper() {
  const KxDbLayout* layout = layoutOf(drawing());
  return inLayout(layout ? layout->overallViewport() : KxDbObjectId());
}

GsView& SurfaceViews::current() { return drawing().tilemode() ? ofModel() : inLayout(activeOfLayout()); }

std::vector<GsView*> SurfaceViews::shown() {
  std::vector<GsView*> views;
  if (drawing().tilemode())
    for (const auto& viewport : model_) views.push_back(&viewport->view);
  else if (const KxDbLayout* layout = layoutOf(drawing()))
    for (const KxDbObjectId& id : layout->getViewportArray()) views.push_back(&inLayout(id));
  return views;
}

KxDbObjectId SurfaceViews::activeOfLayout() const {
  const KxDbLayout* layout = layoutOf(drawing());
  return layout ? activeViewport(*layout) : KxDbObjectId();
}

GsView& SurfaceViews::inLayout(KxDbObjectId id) {
  // Entries of a map stay where they are when others are added, so the reference survives the call
  // of ofPaper below, which may add the paper's view.
  const auto [entry, isNew] = layout_.try_emplace(id);
  GsView& view = entry->second;
  const auto* viewport = liveObject<KxDbViewport>(id);
  const KxDbLayout* layout = layoutOf(drawing());
  // The overall viewport must take this branch: the other one asks for the paper's view and would
  // call itself without end.
  if (!viewport || !layout || id == layout->overallViewport()) {
    view.setViewport(place_);
  } else {
    const KxGeMatrix3d toDevice = ofPaper().worldToDeviceMatrix();
    const auto pixel = [&](const KxGePoint3d& paper) {
      const KxGePoint3d at = toDevice * paper;
      return POINT{pixelAt(at.x), pixelAt(at.y)};
    };
    const KxGeVector3d half{viewport->width() / 2, viewport->height() / 2, 0};
    view.setViewport({pixel(viewport->centerPoint() - half), pixel(viewport->centerPoint() + half)});
  }
  // A known view keeps its camera and adapts just the width of its field. Only a new one reads
  // what the drawing keeps.
  if (!isNew) {
    fitToProportions(view);
    return view;
  }
  view.setClientViewInfo({id});
  if (viewport) showKept(*viewport, view);
  return view;
}

KxDbObjectId SurfaceViews::currentId() const {
  return drawing().tilemode() ? currentOfModel().id : activeOfLayout();
}

int SurfaceViews::currentNumber() const {
  // An active viewport that can't be found has number 0, which is raised to that of the paper.
  return drawing().tilemode() ? currentOfModel().number : std::max(numberOf(activeOfLayout()), kPaper);
}

// Numbers of model space viewports are held here, those of layout viewports by the objects
// themselves.
int SurfaceViews::numberOf(KxDbObjectId id) const {
  for (const auto& viewport : model_)
    if (viewport->id == id) return viewport->number;
  const auto* viewport = liveObject<KxDbViewport>(id);
  return viewport ? viewport->number() : 0;
}

KxDbObjectId SurfaceViews::idInLayout(int number) const {
  const KxDbLayout* layout = layoutOf(drawing());
  if (layout)
    for (const KxDbObjectId& id : layout->getViewportArray())
      if (numberOf(id) == number) return id;
  return {};
}

bool SurfaceViews::activate(int number) {
  const UnnoticedChange unnoticed(drawing());
  if (!drawing().tilemode()) {
    const KxDbLayout* layout = layoutOf(drawing());
    const KxDbObjectId id = idInLayout(number);
    const auto* viewport = liveObject<KxDbViewport>(id);
    // A viewport that is switched off can't be worked in.
    if (viewport && !viewport->isOn()) return false;
    // An id is found only where there is a layout, so the null id also keeps a missing layout from
    // being dereferenced. Nothing is opened then, and the answer is false.
    const KxDbObjectPointer<KxDbLayout> changed(id.isNull() ? KxDbObjectId() : layout->objectId(),
                                                KxDb::kForWrite);
    if (number != kPaper && changed) {
      lastInLayout_ = id;
      // Handles are given out in rising order, so a viewport made from now on has this handle or a
      // higher one. enterViewport relies on that.
      newSince_ = drawing().state().nextHandle;
    }
    return changed && changed->setActiveViewport(id) == Kstx::eOk;
  }
  for (const auto& viewport : model_) {
    if (viewport->number != number) continue;
    const KxDbObjectPointer<KxDbViewportTable> table(drawing().symbolTableId(KxDbViewportTable::desc()),
                                                     KxDb::kForWrite);
    return table && table->setActiveRecord(viewport->id) == Kstx::eOk;
  }
  return false;
}

// On the paper of a layout the viewports are objects like others.
void SurfaceViews::activateAt(const POINT& pixel) {
  // A click inside the current view changes nothing, even where another viewport overlaps it.
  if (contains(placeOf(current()), pixel) || currentNumber() == kPaper) return;
  for (GsView* view : shown()) {
    KxGsClientViewInfo info;
    view->getClientViewInfo(info);
    const int number = numberOf(info.viewportObjectId);
    // The paper is passed over, since its view fills the whole place and would hold the pixel
    // before any viewport on it.
    if (number != kPaper && contains(placeOf(*view), pixel)) {
      activate(number);
      return;
    }
  }
}

KxGsView* vrtfViewAtPixel(const POINT& pixel, const KxApDocument* document) {
  Document* open = Host::current().documents.find(document);
  if (!open) return nullptr;
  SurfaceViews& views = open->view.surface.views;
  // In a layout the answer is the current view wherever the pixel lies, as it is with tilemode on
  // for a pixel outside of all viewports.
  if (open->database->tilemode())
    for (GsView* view : views.shown())
      if (contains(placeOf(*view), pixel)) return view;
  return &views.current();
}

bool SurfaceViews::enterViewport() {
  const KxDbLayout* layout = layoutOf(drawing());
  // True when the user is in a viewport already, false without a layout.
  if (!layout || currentNumber() != kPaper) return layout;
  const KxArray<KxDbObjectId> viewports = layout->getViewportArray();
  // The searches start at the second entry, because the first is taken for the paper's own
  // viewport.
  const auto newest = std::max_element(viewports.begin() + 1, viewports.end(),
                                       [](const auto& a, const auto& b) { return a.handle() < b.handle(); });
  // Say the next handle was 80 when the user last entered a viewport. A newest one with handle 70
  // is passed over for the viewport he was in, one with 82 is entered. Before the first entry the
  // limit is 0, so the newest is tried first.
  if (newest != viewports.end() && newest->handle() >= newSince_ && activate(numberOf(*newest))) return true;
  // The remembered viewport may belong to another layout, so it has to be among those of this one.
  if (viewports.contains(lastInLayout_) && activate(numberOf(lastInLayout_))) return true;
  // Stops at the first that can be activated, skipping those that are switched off.
  return std::any_of(viewports.begin() + 1, viewports.end(),
                     [&](const KxDbObjectId& id) { return activate(numberOf(id)); });
}

int KxDbViewportTableRecord::number() const {
  // Without a host, or when the record's drawing isn't open in a document, there is no view to
  // number and the answer is 0.
  const Host* host = Host::find();
  const Document* document = host ? host->documents.find(database()) : nullptr;
  return document ? document->view.surface.views.numberOf(objectId()) : 0;
}
