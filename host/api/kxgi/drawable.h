#pragma once

#include "kxbase/rx_object.h"

class KxGiSubEntityTraits;
class KxGiViewportDraw;
class KxGiWorldDraw;

// What a view can draw.
class KxGiDrawable : public KxRxObject {
  KXRX_DECLARE(KxGiDrawable)

 public:
  // What the drawable is drawn with unless it says otherwise while it draws; answers flags for the view.
  unsigned setAttributes(KxGiSubEntityTraits* traits) { return subSetAttributes(traits); }
  // False asks for a drawing in each viewport.
  bool worldDraw(KxGiWorldDraw* draw) { return subWorldDraw(draw); }
  void viewportDraw(KxGiViewportDraw* draw) { subViewportDraw(draw); }

 protected:
  virtual unsigned subSetAttributes(KxGiSubEntityTraits* traits);
  virtual bool subWorldDraw(KxGiWorldDraw* draw);
  virtual void subViewportDraw(KxGiViewportDraw* draw);
};
