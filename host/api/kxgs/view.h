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
  KxDbObjectId viewportObjectId;  // null for a view that isn't a layout's viewport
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
  // A field that is too small or too large to be drawn ends at the limit. A camera that isn't finite is
  // refused.
  void setView(const KxGePoint3d& position, const KxGePoint3d& target, const KxGeVector3d& up,
               double fieldWidth, double fieldHeight, Projection projection = kParallel);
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
  KxGsPixelRect place_;
  KxGsClientViewInfo client_;
};

class KxGsViewEx : public KxGsView {
 public:
  ~KxGsViewEx() override;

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
