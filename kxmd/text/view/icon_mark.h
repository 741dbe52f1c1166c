#pragma once

#include "text/view/transient_object.h"

// A small picture to the left of the text that opens a menu: for a list that was made of a typed label, or
// for a selected stack.
class InplaceIconMark : public TransientObject {
 public:
  explicit InplaceIconMark(InplaceSession& owner) : TransientObject(owner) { visible = false; }

  bool hitTest(double x, double y) const;

  bool isHot = false;  // the mouse is over it

 protected:
  void draw(KxGiViewportDraw& view) override;
  // Its upper right corner without the gap to the text; false when what it belongs to is gone.
  virtual bool findAnchor(KxGePoint3d& anchor) const = 0;

 private:
  KxGePoint3d corner_;  // the upper left one, as drawn last
};

class InplaceAutoNumberControl final : public InplaceIconMark {
 public:
  using InplaceIconMark::InplaceIconMark;

  void show(int listParagraph);
  void hide();

  int paragraph = -1;

 protected:
  bool findAnchor(KxGePoint3d& anchor) const override;
};

class InplaceStackControl final : public InplaceIconMark {
 public:
  using InplaceIconMark::InplaceIconMark;

  // Shown exactly when the selection is one stack. Answers whether this changed.
  bool update();

 protected:
  bool findAnchor(KxGePoint3d& anchor) const override;
};
