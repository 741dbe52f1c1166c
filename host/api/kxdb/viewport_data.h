#pragma once

#include "kxbase/geometry.h"
#include "kxbase/rx_object.h"

// What all viewports have, those of model space and those of layouts. It is a protocol of their classes.
class KxDbAbstractViewportData : public KxRxObject {
  KXRX_DECLARE(KxDbAbstractViewportData)

 public:
  // The user's coordinate system in the viewport.
  virtual void getUcs(const KxRxObject* viewport, KxGePoint3d& origin, KxGeVector3d& xAxis,
                      KxGeVector3d& yAxis) const = 0;
};
