/*
 * Forwards drawing to another drawable while a matrix is applied to the geometry; attributes pass
 * through untouched.
 */
#pragma once

#include "kxgi/draw.h"
#include "kxgi/drawable.h"

// Draws another drawable seen through a transformation, which may change. Both belong to someone else.
class KxTansformGiDrawable final : public KxGiDrawable {
 public:
  KxTansformGiDrawable(KxGiDrawable& shown, const KxGeMatrix3d& transform)
      : shown_(shown), transform_(transform) {}

 protected:
  unsigned subSetAttributes(KxGiSubEntityTraits* traits) override { return shown_.setAttributes(traits); }
  bool subWorldDraw(KxGiWorldDraw* draw) override {
    // Must stay a named local, so that it lasts until the shown drawable has finished.
    const KxGiModelTransform transformed(draw->geometry(), transform_);
    return shown_.worldDraw(draw);
  }
  void subViewportDraw(KxGiViewportDraw* draw) override {
    const KxGiModelTransform transformed(draw->geometry(), transform_);
    shown_.viewportDraw(draw);
  }

 private:
  KxGiDrawable& shown_;
  // Held by reference, so a changed matrix takes effect at the next draw; it must outlive this
  // object.
  const KxGeMatrix3d& transform_;
};
