#pragma once

#include <vector>

#include "kxgi/context.h"
#include "kxgi/draw.h"
#include "kxgi/drawable.h"

// Takes drawn geometry in its simplest forms, in world coordinates. A derived class says what becomes of it.
class KxGiGeometrySimplifier {
 public:
  virtual ~KxGiGeometrySimplifier();

  void setDrawContext(const KxGiContextForDbDatabase* context) { context_ = context; }
  // Whether the drawing shows areas filled.
  bool fillMode() const;

  // Lines, with curves as many short ones.
  virtual void polylineOut(int count, const KxGePoint3d* points);
  // Areas. The face list has the number of corners of each face and then their vertices; a hole's number is
  // below 0.
  virtual void shellProc(int vertexCount, const KxGePoint3d* vertices, int faceListSize, const int* faceList,
                         const void* edgeData, const void* faceData, const void* vertexData);

 private:
  const KxGiContextForDbDatabase* context_ = nullptr;
};

// Lets drawables draw themselves outside of a view. Colours "by layer" and "by block" stay what they are.
class KxGiBaseVectorizer : public KxGiViewportDraw, private KxGiViewportGeometry {
 public:
  ~KxGiBaseVectorizer() override;

  void setContext(const KxGiContextForDbDatabase* context) { context_ = context; }
  // Where the geometry goes.
  void output(KxGiGeometrySimplifier* destination) { destination_ = destination; }
  unsigned drawFlags() const { return flags_; }
  void setDrawFlags(unsigned flags) { flags_ = flags; }
  // What the geometry is wanted for: 5 for taking it apart.
  virtual int regenType() const { return 0; }

  // To be called before the drawable draws itself.
  void setAttributes(KxGiDrawable* drawable);

  KxCmEntityColor trueColor() const { return traits_.trueColor(); }
  KxDbObjectId layerId() const { return traits_.layerId(); }
  KxDbObjectId lineTypeId() const { return traits_.lineTypeId(); }
  double lineTypeScale() const { return traits_.lineTypeScale(); }
  int lineWeight() const { return traits_.lineWeight(); }
  double thickness() const { return traits_.thickness(); }
  KxDbObjectId materialId() const { return traits_.materialId(); }
  KxDbObjectId getPlotStyleNameId() const { return traits_.plotStyleNameId(); }

  KxGiSubEntityTraits& subEntityTraits() override { return traits_; }
  KxGiViewportGeometry& geometry() override { return *this; }
  void getViewportCorners(KxGePoint2d& lowerLeft, KxGePoint2d& upperRight) const override;
  KxGeMatrix3d eyeToWorldTransform() const override { return {}; }
  KxGePoint2d pixelsInUnitSquare(const KxGePoint3d&) const override { return {1, 1}; }
  KxDbObjectId viewportObjectId() const override { return {}; }

 private:
  void pushModelTransform(const KxGeMatrix3d& modelToWorld) override;
  void popModelTransform() override { modelToWorld_.pop_back(); }
  void polyline(int count, const KxGePoint3d* points) override;
  void polygon(int count, const KxGePoint3d* points) override;
  void circle(const KxGePoint3d& center, double radius, const KxGeVector3d& normal) override;
  void text(const KxGePoint3d& position, const KxGeVector3d& normal, const KxGeVector3d& direction,
            double height, double widthFactor, double oblique, const wchar_t* text) override;
  void draw(KxGiDrawable& part) override;
  void polylineEye(int count, const KxGePoint3d* points) override { polyline(count, points); }
  void polygonEye(int count, const KxGePoint3d* points) override { polygon(count, points); }
  void image(unsigned bitmap, const KxGePoint3d& corner, const KxGeVector3d& width,
             const KxGeVector3d& height) override;

  std::vector<KxGePoint3d> inWorld(int count, const KxGePoint3d* points) const;
  void addOutline(std::vector<KxGePoint3d> corners);
  void addArea(const std::vector<KxGePoint3d>& corners);

  const KxGiContextForDbDatabase* context_ = nullptr;
  KxGiGeometrySimplifier* destination_ = nullptr;
  unsigned flags_ = 0;
  KxGiSubEntityTraits traits_;
  bool hasShapeFont_ = false;  // what is being drawn
  std::vector<KxGeMatrix3d> modelToWorld_{KxGeMatrix3d::kIdentity};
};
