/*
 * Keeps what is shown on top of a drawing and changes its view by panning and zooming. Many
 * display requests are just recorded in the call log. Transients are held by reference count from
 * addTransient until they are removed or, for slides, dropped; paint sorts them into pictures that
 * make up the look of an edit. Slides belong to the camera they were added under and go when it
 * changes.
 */
#include "host/view/drawing_surface.h"

#include <utility>

#include "host/kxcore/documents.h"
#include "host/kxgi/replay.h"
#include "host/view/edit_look.h"
#include "host/view/overlay_look.h"
#include "host/view/seen_space.h"
#include "platform/machine/call_log.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "win/painting.h"
#include "win/window.h"

IKstxDrawingSurface::~IKstxDrawingSurface() = default;

namespace {
constexpr int kLineLayer = 2;  // of an edit: frames and underlines

CallLog& calls() { return Machine::current().calls; }

// What a command switches on it must switch off again.
void count(const wchar_t* what, bool& state, bool on) {
  // Switching on twice takes from the ledger once, so one switching off balances it.
  if (std::exchange(state, on) == on) return;
  Ledger& ledger = Machine::current().ledger;
  on ? ledger.take(what) : ledger.give(what);
}
}  // namespace

DrawingSurface::DrawingSurface(const Document& document, HWND window)
    : views(document), document_(document), window_(window) {
  RECT client;
  GetClientRect(window, &client);
  // Pixels count downwards, so the lower left corner has the larger y.
  setViewport({{0, client.bottom}, {client.right, 0}});
}

DrawingSurface::~DrawingSurface() { dropSlides(); }

void DrawingSurface::refresh(const KxGsPixelRect* region, bool immediate) {
  calls().add(L"refresh", L"%s, %d", region ? L"region" : L"all", immediate);
}
void DrawingSurface::refreshView(int which, int options) {
  calls().add(L"refreshView", L"%d, %d", which, options);
}
// The redraw and regen calls also end slides, while refresh and update leave them in place.
void DrawingSurface::redraw(int options) {
  calls().add(L"redraw", L"%d", options);
  dropSlides();
}
void DrawingSurface::redrawAll() {
  calls().add(L"redrawAll");
  dropSlides();
}
void DrawingSurface::regen(int options) {
  calls().add(L"regen", L"%d", options);
  dropSlides();
}
void DrawingSurface::regenAll(bool all) {
  calls().add(L"regenAll", L"%d", all);
  dropSlides();
}

void DrawingSurface::redrawSurface() { calls().add(L"redrawSurface"); }
void DrawingSurface::resetSurface(int which, int options) {
  calls().add(L"resetSurface", L"%d, %d", which, options);
}
void DrawingSurface::update() { calls().add(L"update"); }
void DrawingSurface::paintNow() { calls().add(L"paintNow"); }

void DrawingSurface::setInteractive(bool on) { count(L"interactive display", isInteractive_, on); }
void DrawingSurface::finishInteractiveDisplay(int options) {
  calls().add(L"finishInteractiveDisplay", L"%d", options);
}

void DrawingSurface::setPanMode(bool on) { count(L"pan mode", isPanning_, on); }
void DrawingSurface::setPanAnchor(const POINT& at) { calls().add(L"setPanAnchor", L"%d, %d", at.x, at.y); }
void DrawingSurface::setPanPoint(const POINT& at) { calls().add(L"setPanPoint", L"%d, %d", at.x, at.y); }

void DrawingSurface::beginCursorDraw() { calls().add(L"beginCursorDraw"); }
void DrawingSurface::endCursorDraw() { calls().add(L"endCursorDraw"); }
void DrawingSurface::drawCursor() { calls().add(L"drawCursor"); }
void DrawingSurface::setCursorShape(int kind, const KxGePoint3d& p1, const KxGePoint3d& p2,
                                    const KxGePoint3d&, int, int) {
  calls().add(L"setCursorShape", L"%d, %g, %g, %g, %g", kind, p1.x, p1.y, p2.x, p2.y);
}

void DrawingSurface::addTransient(KxGiDrawable* drawable, int group, int) {
  InvalidateRect(window_, nullptr, FALSE);
  // There is one camera for the slides together, that of the latest one added.
  if (group == kSlideGroup) slideCamera_ = Camera(views.current());
  const auto shown = std::find_if(transients_.begin(), transients_.end(),
                                  [&](const Transient& other) { return other.drawable == drawable; });
  // A drawable is listed once and holds one reference; adding it again just moves it to another
  // group.
  if (shown != transients_.end()) {
    shown->group = group;
    return;
  }
  drawable->addRef();
  transients_.push_back({drawable, group});
}

void DrawingSurface::removeTransient(KxGiDrawable* drawable, int) {
  InvalidateRect(window_, nullptr, FALSE);
  // Released only if it was listed, and after it has left the list, so that no entry points to an
  // object that this may destroy.
  if (std::erase_if(transients_, [&](const Transient& shown) { return shown.drawable == drawable; }))
    drawable->release();
}

void DrawingSurface::beginTransients() { calls().add(L"beginTransients"); }
void DrawingSurface::endTransients() { calls().add(L"endTransients"); }

const KxGiTableOverlay* DrawingSurface::overlayOf(KxDbObjectId table) const {
  for (const Transient& transient : transients_) {
    const auto* overlay = dynamic_cast<const KxGiTableOverlay*>(transient.drawable);
    // An overlay whose outline isn't valid is passed over, and the search goes on.
    if (overlay && overlay->tableId == table && overlay->isOutlineValid) return overlay;
  }
  return nullptr;
}

// Whoever reads the console sees no frame.
void DrawingSurface::paintOverlays() {
  std::wstring cells;
  for (const Transient& transient : transients_)
    if (const auto* overlay = dynamic_cast<const KxGiTableOverlay*>(transient.drawable))
      cells += framedCells(*overlay);
  // Painting again with the same cells prints nothing. An empty selection is remembered too, so
  // choosing the same cells after clearing them is told again.
  if (std::exchange(selectedCells, cells) == cells || cells.empty()) return;
  Machine::current().transcript.endLine();
  Machine::current().transcript.show(Channel::Window, text::format(L"Selected cells: %s\n", cells));
}

void DrawingSurface::paint() {
  paintOverlays();
  // Before the pictures are made, so that slides of a former camera don't get into them.
  dropSlidesOfOtherViews();
  Picture behind(views.current()), lines(views.current()), marks(views.current());
  // Drawing may tell that something is to be shown anew.
  const std::vector<Transient> shown = transients_;
  for (const Transient& transient : shown) {
    if (transient.group == kTableOverlayGroup) continue;
    // Groups from kEditGroup on count their layers from there: kEditGroup + 2 is layer 2 and goes
    // to the lines. A lower group is taken as the layer itself, and what is neither mark nor line
    // goes behind.
    const int layer = transient.group >= kEditGroup ? transient.group - kEditGroup : transient.group;
    Picture& picture = layer == kMarkLayer ? marks : layer == kLineLayer ? lines : behind;
    picture.draw(*transient.drawable);
  }
  editLook = lookOfEdit(behind, marks.elements(), lines.elements());
}

void DrawingSurface::dropSlides() {
  // Releasing inside the condition works because erase_if asks once for each entry.
  std::erase_if(transients_, [](const Transient& shown) {
    if (shown.group == kSlideGroup) shown.drawable->release();
    return shown.group == kSlideGroup;
  });
}

void DrawingSurface::dropSlidesOfOtherViews() {
  // A pan or zoom doesn't drop slides by itself; they go at the next paint or replay.
  if (Camera(views.current()) != slideCamera_) dropSlides();
}

void DrawingSurface::replay(KxGsSlidePlayer* player, int) {
  dropSlidesOfOtherViews();
  GsView& view = views.current();
  Picture picture(view);
  drawSeen(picture, views, *document_.database);
  // Drawn after the entities, in the order they were added, and with the table overlays that paint
  // leaves out.
  for (const Transient& shown : transients_) picture.draw(*shown.drawable);
  playPicture(picture, view, *player);
}

bool DrawingSurface::panByPixels(const POINT& offset, int) {
  GsView& shown = views.current();
  if (!mayChange(shown)) return false;
  KxGsPixelRect place;
  shown.getViewport(place);
  // Turns pixels into units of the view: 50 pixels at 200 units over 1000 pixels are 10 units.
  // With y counting downwards the height is negative, which flips the sign: 50 pixels down at 100
  // units over 500 pixels give -10.
  shown.dolly(offset.x * shown.fieldWidth() / (place.upperRight.x - place.lowerLeft.x),
              offset.y * shown.fieldHeight() / (place.upperRight.y - place.lowerLeft.y), 0);
  return true;
}

bool DrawingSurface::zoomAtPixel(const POINT& at, double factor, int) {
  GsView& shown = views.current();
  if (!mayChange(shown)) return false;
  const Camera before(shown);
  const KxGePoint3d pixel{static_cast<double>(at.x), static_cast<double>(at.y), 0};
  // Where the pixel lies in view coordinates, which must be found before the zoom changes the
  // matrices.
  const KxGePoint3d point = shown.viewingMatrix() * (shown.worldToDeviceMatrix().inverse() * pixel);
  const double wanted = shown.fieldHeight() / factor;
  shown.zoom(factor);
  // The view may not take the factor in full. Then the camera is put back, so that a zoom happens
  // wholly or not at all.
  const bool isReached = std::abs(shown.fieldHeight() - wanted) <= wanted * 1e-9;
  if (isReached)
    shown.dolly(point.x * (1 - 1 / factor), point.y * (1 - 1 / factor), 0);
  else
    before.applyTo(shown);
  return isReached;
}

void DrawingSurface::setMagnifierState(int state) {
  calls().add(L"setMagnifierState", L"%d", state);
  magnifierState_ = state;
}
void DrawingSurface::startMagnifier(int x, int y, int size, bool flagA, bool flagB, int fade) {
  calls().add(L"startMagnifier", L"%d, %d, %d, %d, %d, %d", x, y, size, flagA, flagB, fade);
  magnifierState_ = 2;
}
void DrawingSurface::setMagnifierView(const POINT& point, double factor, KxGsView*) {
  calls().add(L"setMagnifierView", L"%d, %d, %g", point.x, point.y, factor);
}
// Leaves the coordinates as they are, so callers go on with the point they passed.
void DrawingSurface::toMagnifierPoint(int&, int&) {}
void DrawingSurface::moveMagnifier(int x, int y) { calls().add(L"moveMagnifier", L"%d, %d", x, y); }
