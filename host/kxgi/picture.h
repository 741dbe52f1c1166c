#pragma once

#include <vector>

#include "kxbase/interrupt.h"
#include "kxgi/draw.h"
#include "kxgi/drawable.h"
#include "kxgs/view.h"

// Collects what drawables draw in a view.
class Picture : public KxGiViewportDraw, private KxGiViewportGeometry {
 public:
  struct Element {
    KxCmEntityColor color;
    enum Shape { Line, Outline, Area, Character } shape;
    std::vector<KxGePoint3d> points;  // in world coordinates
  };

  // A line of text from the start of its base line. Its height and its letters' own width are given in world
  // coordinates.
  struct Text {
    std::wstring text;
    KxGePoint3d start;
    KxGeVector3d right;
    KxGeVector3d up;
    KxCmEntityColor color = {};
  };

  // Drawing ends early when the interrupt, if there is one, says so.
  explicit Picture(const KxGsView& view, KxInterrupt* interrupt = nullptr);

  void draw(KxGiDrawable& drawable) override;
  // Whether anything was drawn that looks different in another view.
  bool dependsOnView() const { return dependsOnView_; }
  const std::vector<Element>& elements() const { return elements_; }
  void clear() {
    elements_.clear();
    texts_.clear();
  }
  // Leaves what lies inside an outline, which is given in the view's pixels.
  void cutAlong(const std::vector<KxGePoint3d>& outline) { cutAlong(outline, worldToDevice_); }
  // The same in other coordinates of what is seen.
  void cutAlong(const std::vector<KxGePoint3d>& outline, const KxGeMatrix3d& worldToOutline);
  // On top of what is there.
  void add(const Picture& other);
  // The same in another place, or as another camera shows it.
  void add(const Picture& other, const KxGeMatrix3d& toWorld);
  // Whether some of what was drawn lies behind the camera; that isn't here.
  bool reachesBehind() const { return reachesBehind_; }
  // As they were drawn; their letters are elements too.
  const std::vector<Text>& texts() const { return texts_; }

  bool regenAbort() const override { return isAborted_ = isAborted_ || (interrupt_ && interrupt_->check()); }
  KxGiSubEntityTraits& subEntityTraits() override { return traits_; }
  KxGiViewportGeometry& geometry() override { return *this; }
  void getViewportCorners(KxGePoint2d& lowerLeft, KxGePoint2d& upperRight) const override;
  KxGeMatrix3d eyeToWorldTransform() const override { return eyeToWorld_; }
  KxGePoint2d pixelsInUnitSquare(const KxGePoint3d& point) const override;
  KxDbObjectId viewportObjectId() const override;

 private:
  void pushModelTransform(const KxGeMatrix3d& modelToWorld) override;
  void popModelTransform() override { modelToWorld_.pop_back(); }
  void polyline(int count, const KxGePoint3d* points) override;
  void polygon(int count, const KxGePoint3d* points) override;
  void circle(const KxGePoint3d& center, double radius, const KxGeVector3d& normal) override;
  void text(const KxGePoint3d& position, const KxGeVector3d& normal, const KxGeVector3d& direction,
            double height, double widthFactor, double oblique, const wchar_t* text) override;
  void polylineEye(int count, const KxGePoint3d* points) override;
  void polygonEye(int count, const KxGePoint3d* points) override;
  void image(unsigned bitmap, const KxGePoint3d& corner, const KxGeVector3d& width,
             const KxGeVector3d& height) override;

  std::vector<KxGePoint3d> fromEye(int count, const KxGePoint3d* points) const;
  std::vector<KxGePoint3d> fromModel(int count, const KxGePoint3d* points) const;
  void add(Element::Shape shape, std::vector<KxGePoint3d> points);
  void addPolygon(std::vector<KxGePoint3d> points);

  KxInterrupt* const interrupt_;
  mutable bool isAborted_ = false;  // for good
  const KxGePoint2d halfField_;
  const KxGeMatrix3d eyeToWorld_;
  const KxGeMatrix3d worldToDevice_;
  std::vector<KxGeMatrix3d> modelToWorld_{KxGeMatrix3d::kIdentity};  // the last one applies
  KxGsClientViewInfo client_;
  KxGiSubEntityTraits traits_;
  bool dependsOnView_ = false;
  bool reachesBehind_ = false;
  std::vector<Element> elements_;
  std::vector<Text> texts_;
};
