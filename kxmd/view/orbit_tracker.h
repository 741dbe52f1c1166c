#pragma once

#include <memory>
#include <optional>

#include "kxbase/array.h"
#include "view/orbit_ctrl.h"
#include "view/point_tracker.h"

enum class OrbitMode {
  Horizontal,   // about the horizontal axis of the screen
  Up,           // about the up vector of the view
  Roll,         // about the viewing direction
  Constrained,  // a turntable that stays upright
  Free,         // as the arc-ball says
  Continuous    // the same, and goes on after the release
};

// Turns a view about a centre.
class CVr3dOrbitTracker : public CGsCmdPointTracker {
 public:
  // Without a centre each press looks for one among the objects that the view shows.
  CVr3dOrbitTracker(CVrInputCenter* drawingView, const std::optional<KxGePoint3d>& centre, OrbitMode mode,
                    bool noHitTest);
  ~CVr3dOrbitTracker() override;
  CVr3dOrbitTracker(const CVr3dOrbitTracker&) = delete;
  CVr3dOrbitTracker& operator=(const CVr3dOrbitTracker&) = delete;

  int onStart(KxGsView* graphicsView) override;
  void onEnd() override;
  void track(const KxGePoint3d& point) override;
  void endDrag() override { dragView_ = nullptr; }
  void beginDrag(KxGsView* graphicsView, const KxGePoint3d& point) override;
  int cursorId(const KxGePoint3d& point) override;
  bool isContinuous() const override { return mode_ == OrbitMode::Continuous; }
  void onTick() override;
  void onRelease(const KxGePoint3d& point) override;
  void resumeSpin() override;
  void stopSpin() { spinAngle_ = 0; }

  OrbitMode mode() const { return mode_; }
  void setMode(OrbitMode mode);
  void refreshOrbitAids();

  // Around an orbit: a view that is made for plane drawings can't be turned, and shows wires meanwhile.
  void enterOrbitDisplay();
  void leaveOrbitDisplay();
  // The user has chosen another display, which outlasts the orbit.
  void keepDisplay();

 private:
  enum class Axis { Horizontal, Up, Across, Roll };
  struct Turn {
    KxGeVector3d axis;
    double angle;
  };

  static Axis axisOf(OrbitMode mode);
  static Axis arcBallHitTest(const KxGsView& graphicsView, const KxGePoint3d& point);
  void level(KxGsView& graphicsView);
  // Of a drag to the point, in eye coordinates.
  Turn turnTo(const KxGePoint3d& eye) const;
  KxGeMatrix3d turntableTo(const KxGePoint3d& eye) const;
  void updateAutoCentre(const KxGsView& graphicsView);

  Axis axisKind_;
  KxGsView* dragView_ = nullptr;  // only during a drag or a spin
  std::unique_ptr<KxOrbitCtrl> orbitAids_;

  // At the press.
  KxGePoint3d startEye_;
  KxGePoint3d startPosition_;
  KxGePoint3d startTarget_;
  KxGeVector3d startUp_;
  KxGeVector3d horizontal_;
  KxGeMatrix3d eyeToWorld_;
  double dragScale_ = 0;  // a drag of this length, in eye units, turns the view by half a circle
  DWORD pressTicks_ = 0;

  KxGePoint3d centre_;
  const bool centreFixed_;
  KxArray<KxDbObjectId> autoCentreIds_;
  bool hasAutoCentre_ = false;  // found in what was shown at some press

  int savedRenderMode_ = 7;
  KxDbObjectId savedVisualStyle_;

  OrbitMode mode_;
  bool levelled_ = false;
  const bool noHitTest_;

  KxGeVector3d spinAxis_;
  double spinAngle_ = 0;  // radians for each tick
};
