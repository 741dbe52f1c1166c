#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "kxdb/hatch.h"
#include "utility/drawn_traits.h"

// Takes what a text draws, and makes entities of it.
class KxGiDrawTextForExplode : public KxGiBaseVectorizer,
                               public KxGiContextForDbDatabase,
                               public KxGiGeometrySimplifier {
 public:
  // Of a text that is open for reading.
  explicit KxGiDrawTextForExplode(KxDbEntity& text);

  int regenType() const override { return 5; }
  void polylineOut(int count, const KxGePoint3d* points) override;
  void shellProc(int vertexCount, const KxGePoint3d* vertices, int faceListSize, const int* faceList,
                 const void* edgeData, const void* faceData, const void* vertexData) override;

  // All that was drawn, in its order.
  std::vector<std::unique_ptr<KxDbEntity>> takeOutput();

 private:
  // Points that may go on, with the traits with which they began.
  struct Run {
    std::vector<KxGePoint3d> points;
    DrawnTraits traits;
  };

  void addOutputEntity(std::unique_ptr<KxDbEntity> entity, const DrawnTraits& traits);
  void addPolyline(const std::vector<KxGePoint3d>& points, const DrawnTraits& traits);
  void flush();
  void addSolidFillLoop(const std::vector<KxGePoint3d>& points);

  std::vector<std::unique_ptr<KxDbEntity>> output_;
  KxDbHatch* currentHatch_ = nullptr;  // among the output
  KxGeVector3d normal_ = KxGeVector3d::kZAxis;
  std::optional<Run> pendingPolyline_;
};
