/*
 * Changes what the view shows while an orbit runs, and puts it back afterwards. The aids are a
 * transient on the drawing surface, and a view in a plane mode is raised to mode 1 until the orbit
 * ends. The mode and style saved on entering decide what is restored on leaving, where the spin is
 * also stored for the next orbit.
 */
#include "access/host_view.h"
#include "access/variables.h"
#include "kxdb/visual_style.h"
#include "view/orbit_spin.h"
#include "view/orbit_tracker.h"

COrbitPreData orbitSpinState;

namespace {

KxGsViewEx* solidViewOf(CVrInputCenter* view) { return dynamic_cast<KxGsViewEx*>(gsViewOf(view)); }

bool isPlaneMode(int renderMode) { return renderMode < 1; }

bool isCompassOn() { return integerVariable(L"COMPASS").value_or(0) != 0; }

}  // namespace

int CVr3dOrbitTracker::onStart(KxGsView* graphicsView) {
  // The aids are created once and otherwise only have their flags set, so refreshOrbitAids can
  // call this in the middle of an orbit.
  if (graphicsView && !orbitAids_) {
    orbitAids_ = std::make_unique<KxOrbitCtrl>();
    surfaceOf(view)->addTransient(orbitAids_.get(), kToolGroup, 32);
  }
  if (!orbitAids_) return 0;
  orbitAids_->showArcBall = mode_ == OrbitMode::Free;
  orbitAids_->showCompass = isCompassOn();
  return 0;
}

void CVr3dOrbitTracker::onEnd() {
  if (!orbitAids_) return;
  // The surface was given a bare pointer, so the aids must leave it before they are destroyed.
  if (IKstxDrawingSurface* surface = surfaceOf(view)) surface->removeTransient(orbitAids_.get(), 0);
  orbitAids_.reset();
}

void CVr3dOrbitTracker::refreshOrbitAids() {
  IKstxDrawingSurface* surface = surfaceOf(view);
  if (!surface) return;
  // The qualified call runs this very onStart, even where a derived class overrides it.
  if (isCompassOn() || mode_ == OrbitMode::Free)
    CVr3dOrbitTracker::onStart(surface->gsView());
  else if (orbitAids_)
    orbitAids_->showArcBall = orbitAids_->showCompass = false;
  if (!orbitAids_ || !surface->displayModeFlag()) surface->update();
}

void CVr3dOrbitTracker::enterOrbitDisplay() {
  KxGsViewEx* shown = solidViewOf(view);
  if (!shown) return;
  savedRenderMode_ = shown->mode();
  savedVisualStyle_ = shown->visualStyle();
  // The mode is saved even when it isn't changed, because leaveOrbitDisplay tests the saved value.
  if (!isPlaneMode(savedRenderMode_)) return;
  IKstxDrawingSurface* surface = surfaceOf(view);
  shown->setMode(1);
  if (surface->displayModeFlag()) {
    shown->setVisualStyle(kxgiVisualStyleId(view->viewDatabase(), L"Wireframe"));
    shown->setForceChangeMode(true);
    return;
  }
  surface->resetSurface(0, 0);
  surface->redrawSurface();
}

void CVr3dOrbitTracker::leaveOrbitDisplay() {
  IKstxDrawingSurface* surface = surfaceOf(view);
  if (KxGsViewEx* shown = solidViewOf(view)) {
    // Noted first, since onEnd resets the pointer.
    const bool hadAids = orbitAids_ != nullptr;
    onEnd();
    if (isPlaneMode(savedRenderMode_)) {
      shown->setMode(savedRenderMode_);
      if (surface->displayModeFlag()) {
        shown->setVisualStyle(savedVisualStyle_);
        shown->setForceChangeMode(false);
      } else {
        surface->resetSurface(0, 0);
      }
    }
    if (!hadAids || !surface->displayModeFlag()) surface->redrawSurface();
  }
  const bool isSpinning =
      !endedByKey && mode_ == OrbitMode::Continuous && spinAngle_ != 0 && !spinAxis_.isZeroLength();
  // After an end by key the record keeps its earlier values and is only marked as not valid.
  if (!endedByKey) orbitSpinState = {startEye_, spinAxis_, spinAngle_, isSpinning};
  orbitSpinState.valid = isSpinning;
}

// Makes the present mode and style those that leaveOrbitDisplay goes back to, so a style chosen
// during the orbit outlasts it.
void CVr3dOrbitTracker::keepDisplay() {
  KxGsViewEx* shown = solidViewOf(view);
  if (!shown) return;
  savedRenderMode_ = shown->mode();
  savedVisualStyle_ = shown->visualStyle();
  shown->setForceChangeMode(false);
}
