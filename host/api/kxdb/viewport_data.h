#pragma once

#include "kxbase/geometry.h"
#include "kxbase/rx_object.h"

class KxDbAbstractViewTableRecord;
class KxDbViewport;

// What all viewports have, those of model space and those of layouts. It is a protocol of their classes.
class KxDbAbstractViewportData : public KxRxObject {
  KXRX_DECLARE(KxDbAbstractViewportData)

 public:
  // The user's coordinate system in the viewport.
  virtual void getUcs(const KxRxObject* viewport, KxGePoint3d& origin, KxGeVector3d& xAxis,
                      KxGeVector3d& yAxis) const = 0;
  // From the axes of whoever looks at the viewport (x to the right, y up, z towards him) to the world's.
  virtual KxGeMatrix3d viewToWorld(const KxRxObject* viewport) const = 0;

  // Shows what another view shows, and takes over its coordinate system.
  virtual void setView(KxRxObject* viewport, const KxDbAbstractViewTableRecord* view) const = 0;
  virtual void setView(KxRxObject* viewport, const KxDbViewport* view) const = 0;
  virtual void setUcs(KxRxObject* viewport, const KxDbAbstractViewTableRecord* view) const = 0;
};
