/*
 * Writes requests for refreshing, redrawing, regenerating and magnifying to the machine's call
 * log, and keeps a list of drawables that are shown for a time. Redrawing and regenerating also
 * drop those that are slides, while a refresh leaves them. Replay builds a picture of the
 * document's space with the listed drawables on top and plays it to the given player.
 */
#include "host/kxcore/drawing_surface.h"

#include "host/kxcore/documents.h"
#include "host/kxgi/replay.h"
#include "platform/machine/machine.h"
#include "win/window.h"

IKstxDrawingSurface::~IKstxDrawingSurface() = default;

namespace {
CallLog& calls() { return Machine::current().calls; }
}  // namespace

DrawingSurface::DrawingSurface(const Document& document, HWND window) : document_(document), window_(window) {
  RECT client;
  GetClientRect(window, &client);
  // Window coordinates grow downwards, so the lower left corner has the large y. A client area of
  // 800 by 600 gives the corners (0, 600) and (800, 0).
  view.setViewport({{0, client.bottom}, {client.right, 0}});
}

DrawingSurface::~DrawingSurface() { dropSlides(); }

void DrawingSurface::refresh(const KxGsPixelRect* region, bool immediate) {
  calls().add(L"refresh", L"%s, %d", region ? L"region" : L"all", immediate);
}
void DrawingSurface::refreshView(int which, int options) {
  calls().add(L"refreshView", L"%d, %d", which, options);
}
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

void DrawingSurface::addTransient(KxGiDrawable* drawable, int group, int) {
  // The list holds a reference of its own, so the drawable stays alive while replay may still draw
  // it.
  drawable->addRef();
  transients_.push_back({drawable, group});
}

void DrawingSurface::removeTransient(KxGiDrawable* drawable, int) {
  // The number of erased entries is the condition: a drawable that isn't in the list isn't
  // released.
  if (std::erase_if(transients_, [&](const Transient& shown) { return shown.drawable == drawable; }))
    drawable->release();
}

void DrawingSurface::dropSlides() {
  std::erase_if(transients_, [](const Transient& shown) {
    // The pointer must be used before its entry goes. The predicate runs exactly once for each
    // entry, so no slide is released twice here.
    if (shown.group == kSlideGroup) shown.drawable->release();
    return shown.group == kSlideGroup;
  });
}

void DrawingSurface::replay(KxGsSlidePlayer* player, int) {
  Picture picture(view);
  drawSpace(picture, *document_.database);
  // In the order in which they were added, after the space itself.
  for (const Transient& shown : transients_) picture.draw(*shown.drawable);
  playPicture(picture, view, *player);
}

void DrawingSurface::setMagnifierState(int state) {
  calls().add(L"setMagnifierState", L"%d", state);
  magnifierState_ = state;
}
void DrawingSurface::startMagnifier(int x, int y, int size, bool flagA, bool flagB, int fade) {
  calls().add(L"startMagnifier", L"%d, %d, %d, %d, %d, %d", x, y, size, flagA, flagB, fade);
  // Any state but 0 makes magnifierShown answer true, so starting the magnifier is enough to show
  // it.
  magnifierState_ = 2;
}
void DrawingSurface::setMagnifierView(const POINT& point, double factor, KxGsView*) {
  calls().add(L"setMagnifierView", L"%d, %d, %g", point.x, point.y, factor);
}
// The coordinates come back as they were given.
void DrawingSurface::toMagnifierPoint(int&, int&) {}
void DrawingSurface::moveMagnifier(int x, int y) { calls().add(L"moveMagnifier", L"%d, %d", x, y); }
