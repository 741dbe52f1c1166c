#pragma once

#include "kxgi/draw.h"
#include "kxgi/drawable.h"

class IKstxDrawingSurface;
class InplaceSession;

// The base of all that an edit shows in front of the drawing. Positions are those of the text model; lengths
// in pixels are to be divided by the pixels per unit.
class TransientObject : public KxGiDrawable {
 public:
  // How the view draws it among the others.
  enum Layer { kNormalLayer = 0, kCaretLayer = 1, kLineLayer = 2 };

  explicit TransientObject(InplaceSession& session);
  ~TransientObject() override;

  virtual Layer layerKind() const { return kNormalLayer; }
  // A length that looks the same at every zoom, a five-hundredth of the view's height; 0 when the host wants
  // none.
  double pixelLength() const;

  bool visible = true;

 protected:
  // Inside the text's transformation.
  virtual void draw(KxGiViewportDraw&) {}

  unsigned subSetAttributes(KxGiSubEntityTraits* traits) override;
  bool subWorldDraw(KxGiWorldDraw* draw) override;
  void subViewportDraw(KxGiViewportDraw* draw) override;

  InplaceSession& session;
  IKstxDrawingSurface* const surface;  // may be missing
  KxGePoint2d pixelsPerUnit;           // at the text, in the view that is drawn now

 private:
  const double unitLength_;
  double firstPixelScale_ = 0;  // at the first draw, and at the last one
  double currentPixelScale_ = 0;
};
