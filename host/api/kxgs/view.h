#pragma once

#include "kxbase/geometry.h"
#include "kxdb/object_id.h"
#include "win/types.h"

// A rectangle in a window: pixels from its upper left corner, y down.
struct KxGsPixelRect {
  POINT lowerLeft;
  POINT upperRight;
};

// What a view belongs to.
struct KxGsClientViewInfo {
  KxDbObjectId viewportObjectId;  // the viewport of model space or of a layout that the drawing keeps for it
};

// What a camera leaves out, counted from the target towards it, and the length of its lens.
struct KxGsViewLens {
  bool isFrontClipped = false;
  double frontClip = 0;
  bool isBackClipped = false;
  double backClip = 0;
  double length = 50;

  friend bool operator==(const KxGsViewLens&, const KxGsViewLens&) = default;
};

// A camera and the part of a window that shows what it sees. Eye coordinates start at the target: x to the
// right, y up, z towards the viewer. The field is what the view shows in the plane through the target.
class KxGsView {
 public:
  enum Projection { kParallel = 0, kPerspective = 1 };

  virtual ~KxGsView();

  KxGePoint3d position() const { return position_; }
  KxGePoint3d target() const { return target_; }
  KxGeVector3d upVector() const { return up_; }
  double fieldWidth() const { return fieldWidth_; }
  double fieldHeight() const { return fieldHeight_; }
  bool isPerspective() const { return projection_ == kPerspective; }
  // The up vector becomes perpendicular to the line of sight. A field that is too small or too large to be
  // drawn ends at the limit. A camera that isn't finite is refused.
  void setView(const KxGePoint3d& position, const KxGePoint3d& target, const KxGeVector3d& up,
               double fieldWidth, double fieldHeight, Projection projection = kParallel);
  // Shows less of the world, larger, for a factor above 1.
  void zoom(double factor);
  // Turns the up vector about the line of sight, against the clock for who looks.
  void roll(double angle);

  bool isFrontClipped() const { return lens_.isFrontClipped; }
  double frontClip() const { return lens_.frontClip; }
  void setEnableFrontClip(bool on) { lens_.isFrontClipped = on; }
  void setFrontClip(double distance) { lens_.frontClip = distance; }
  bool isBackClipped() const { return lens_.isBackClipped; }
  double backClip() const { return lens_.backClip; }
  void setEnableBackClip(bool on) { lens_.isBackClipped = on; }
  void setBackClip(double distance) { lens_.backClip = distance; }
  const KxGsViewLens& lens() const { return lens_; }
  void setLens(const KxGsViewLens& lens) { lens_ = lens; }

  // Moves the camera and its target, in eye coordinates.
  void dolly(double x, double y, double z);

  // Shows the rectangle between two corners, as large as the view's proportions allow.
  void zoomExtents(const KxGePoint3d& lower, const KxGePoint3d& upper);

  // World to eye; eye to -1 ... 1 over the field; the view's own 0 ... 1 to pixels; and world to pixels,
  // where the plane through the target has a z of 0.
  KxGeMatrix3d viewingMatrix() const;
  KxGeMatrix3d projectionMatrix() const;
  KxGeMatrix3d screenMatrix() const;
  KxGeMatrix3d worldToDeviceMatrix() const;

  void setViewport(const KxGsPixelRect& place) { place_ = place; }
  void getViewport(KxGsPixelRect& place) const { place = place_; }
  // The same corners as the screen matrix takes them.
  void getViewport(KxGePoint2d& lowerLeft, KxGePoint2d& upperRight) const {
    lowerLeft = {0, 0};
    upperRight = {1, 1};
  }

  void getClientViewInfo(KxGsClientViewInfo& info) const { info = client_; }
  void setClientViewInfo(const KxGsClientViewInfo& info) { client_ = info; }

  void update();
  // Around changes that are shown at once.
  void beginViewChange();
  void endViewChange(bool show);

 private:
  KxGePoint3d position_{0, 0, 1};
  KxGePoint3d target_;
  KxGeVector3d up_{0, 1, 0};
  double fieldWidth_ = 1;
  double fieldHeight_ = 1;
  Projection projection_ = kParallel;
  KxGsViewLens lens_;
  KxGsPixelRect place_;
  KxGsClientViewInfo client_;
};

class KxGsViewEx : public KxGsView {
 public:
  ~KxGsViewEx() override;

  double lensLength() const { return lens().length; }
  void setLensLength(double length) {
    KxGsViewLens changed = lens();
    changed.length = length;
    setLens(changed);
  }

  // Where the view looks is first seen; the next camera that is set has the last word.
  void setViewCenter(const KxGePoint2d& centre);

  // 0 is the mode made for plane drawings, all above it are for solid ones.
  int mode() const { return mode_; }
  void setMode(int mode) { mode_ = mode; }

  KxDbObjectId visualStyle() const { return visualStyle_; }
  void setVisualStyle(KxDbObjectId style) { visualStyle_ = style; }
  // Whether the view keeps its mode where the drawing asks for another one.
  bool forceChangeMode() const { return forceChangeMode_; }
  void setForceChangeMode(bool force) { forceChangeMode_ = force; }

 private:
  int mode_ = 0;
  KxDbObjectId visualStyle_;
  bool forceChangeMode_ = false;
};
