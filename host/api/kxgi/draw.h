#pragma once

#include "kxbase/geometry.h"
#include "kxdb/color.h"
#include "kxdb/object_id.h"

enum KxGiFillType { kKxGiFillAlways = 1, kKxGiFillNever = 2 };

class KxGiDrawable;

// How whatever comes next is drawn.
class KxGiSubEntityTraits {
 public:
  KxCmEntityColor trueColor() const { return color_; }
  void setTrueColor(const KxCmEntityColor& color) { color_ = color; }
  void setColor(std::uint16_t index) { color_.setColorIndex(index); }

  KxGiFillType fillType() const { return fillType_; }
  void setFillType(KxGiFillType type) { fillType_ = type; }

  // 0 for whole lines, 2 for dashed ones.
  int lineStyle() const { return lineStyle_; }
  void setLineStyle(int style) { lineStyle_ = style; }

  // From 0, which can't be seen, to 1.
  double transparency() const { return transparency_; }
  void setTransparency(double alpha) { transparency_ = alpha; }

  // Those of an entity.
  KxDbObjectId layerId() const { return layer_; }
  void setLayer(KxDbObjectId layer) { layer_ = layer; }
  KxDbObjectId lineTypeId() const { return lineType_; }
  void setLineType(KxDbObjectId lineType) { lineType_ = lineType; }
  double lineTypeScale() const { return lineTypeScale_; }
  void setLineTypeScale(double scale) { lineTypeScale_ = scale; }
  int lineWeight() const { return lineWeight_; }
  void setLineWeight(int weight) { lineWeight_ = weight; }
  double thickness() const { return thickness_; }
  void setThickness(double thickness) { thickness_ = thickness; }
  KxDbObjectId materialId() const { return material_; }
  void setMaterial(KxDbObjectId material) { material_ = material; }
  KxDbObjectId plotStyleNameId() const { return plotStyle_; }
  void setPlotStyleName(KxDbObjectId plotStyle) { plotStyle_ = plotStyle; }

 private:
  KxCmEntityColor color_{KxCmEntityColor::kByACI, 7};
  KxGiFillType fillType_ = kKxGiFillNever;
  int lineStyle_ = 0;
  double transparency_ = 1;
  KxDbObjectId layer_;
  KxDbObjectId lineType_;
  double lineTypeScale_ = 1;
  int lineWeight_ = -1;  // what the layer says
  double thickness_ = 0;
  KxDbObjectId material_;
  KxDbObjectId plotStyle_;
};

// Takes geometry in world coordinates, or in those of a model that has a transformation to them.
class KxGiGeometry {
 public:
  virtual ~KxGiGeometry();
  // Inside the transformation that applies already.
  virtual void pushModelTransform(const KxGeMatrix3d& modelToWorld) = 0;
  virtual void popModelTransform() = 0;
  // A single point is a dot.
  virtual void polyline(int count, const KxGePoint3d* points) = 0;
  // An area or its outline, as the fill type says.
  virtual void polygon(int count, const KxGePoint3d* points) = 0;
  virtual void circle(const KxGePoint3d& center, double radius, const KxGeVector3d& normal) = 0;
  // One line from the left end of its base line. The oblique angle is in radians.
  virtual void text(const KxGePoint3d& position, const KxGeVector3d& normal, const KxGeVector3d& direction,
                    double height, double widthFactor, double oblique, const wchar_t* text) = 0;
  // Another drawable as a part of this one, with the traits that it has by itself.
  virtual void draw(KxGiDrawable& part) = 0;
};

// Applies a transformation for as long as it lives.
class KxGiModelTransform {
 public:
  KxGiModelTransform(KxGiGeometry& geometry, const KxGeMatrix3d& modelToWorld) : geometry_(geometry) {
    geometry_.pushModelTransform(modelToWorld);
  }
  ~KxGiModelTransform() { geometry_.popModelTransform(); }
  KxGiModelTransform(const KxGiModelTransform&) = delete;
  KxGiModelTransform& operator=(const KxGiModelTransform&) = delete;

 private:
  KxGiGeometry& geometry_;
};

class KxGiViewportGeometry : public KxGiGeometry {
 public:
  ~KxGiViewportGeometry() override;
  // In the eye coordinates of the view.
  virtual void polylineEye(int count, const KxGePoint3d* points) = 0;
  virtual void polygonEye(int count, const KxGePoint3d* points) = 0;
  // A bitmap of the module's resources, from its lower left corner along its width and its height.
  virtual void image(unsigned bitmap, const KxGePoint3d& corner, const KxGeVector3d& width,
                     const KxGeVector3d& height) = 0;
};

// Handed to a drawable so that it draws itself, the same for every view.
class KxGiWorldDraw {
 public:
  virtual ~KxGiWorldDraw();
  virtual KxGiSubEntityTraits& subEntityTraits() = 0;
  virtual KxGiGeometry& geometry() = 0;
  // Whether what is still to be drawn isn't wanted any more.
  virtual bool regenAbort() const { return false; }
};

// The same for one view.
class KxGiViewportDraw : public KxGiWorldDraw {
 public:
  ~KxGiViewportDraw() override;
  KxGiViewportGeometry& geometry() override = 0;
  // In eye coordinates.
  virtual void getViewportCorners(KxGePoint2d& lowerLeft, KxGePoint2d& upperRight) const = 0;
  virtual KxGeMatrix3d eyeToWorldTransform() const = 0;
  // How many pixels a drawing unit takes at a point, across and up.
  virtual KxGePoint2d pixelsInUnitSquare(const KxGePoint3d& point) const = 0;
  // The viewport that the drawing keeps for the view.
  virtual KxDbObjectId viewportObjectId() const = 0;
};
