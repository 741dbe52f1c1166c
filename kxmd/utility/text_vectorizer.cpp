#include "utility/text_vectorizer.h"

#include <cstdlib>

#include "access/variables.h"
#include "kxbase/registry.h"
#include "kxdb/hatch_services.h"
#include "kxdb/mtext.h"
#include "kxdb/text.h"
#include "utility/text_polyline.h"

KxGiDrawTextForExplode::KxGiDrawTextForExplode(KxDbEntity& text) {
  constexpr unsigned kAllDetails = 14;
  setDrawFlags(drawFlags() | kAllDetails);
  setDatabase(text.database(), true);
  setContext(this);
  setDrawContext(this);
  output(this);
  if (const auto* line = KxDbText::cast(&text)) normal_ = line->normal();
  if (const auto* lines = KxDbMText::cast(&text)) normal_ = lines->normal();
  setAttributes(&text);
  if (!text.worldDraw(this)) text.viewportDraw(this);
  flush();
}

std::vector<std::unique_ptr<KxDbEntity>> KxGiDrawTextForExplode::takeOutput() {
  currentHatch_ = nullptr;
  return std::move(output_);
}

void KxGiDrawTextForExplode::addOutputEntity(std::unique_ptr<KxDbEntity> entity, const DrawnTraits& traits) {
  if (!entity) return;
  traits.applyTo(*entity);
  output_.push_back(std::move(entity));
}

void KxGiDrawTextForExplode::addPolyline(const std::vector<KxGePoint3d>& points, const DrawnTraits& traits) {
  addOutputEntity(makePolylineFromPoints(points, normal_, traits), traits);
}

void KxGiDrawTextForExplode::flush() {
  if (pendingPolyline_) addPolyline(pendingPolyline_->points, pendingPolyline_->traits);
  pendingPolyline_.reset();
}

void KxGiDrawTextForExplode::polylineOut(int count, const KxGePoint3d* points) {
  if (count < 1) return;
  const DrawnTraits traits(*this);
  if (!pendingPolyline_) {
    pendingPolyline_ = Run{{points, points + count}, traits};
    return;
  }
  Run& pending = *pendingPolyline_;
  if (pending.traits == traits && points[0].isEqualTo(pending.points.back())) {
    pending.points.insert(pending.points.end(), points + 1, points + count);
    return;
  }
  flush();
  addPolyline({points, points + count}, traits);
}

void KxGiDrawTextForExplode::shellProc(int vertexCount, const KxGePoint3d* vertices, int faceListSize,
                                       const int* faceList, const void*, const void*, const void*) {
  flush();
  const bool isFilled = fillMode() && integerVariable(L"TXTHATCH") == 1;
  const DrawnTraits traits(*this);
  for (int at = 0; at < faceListSize;) {
    const int corners = std::abs(faceList[at]);  // below 0 for a hole
    std::vector<KxGePoint3d> points;
    for (int i = at + 1; i <= at + corners && i < faceListSize; ++i)
      if (faceList[i] >= 0 && faceList[i] < vertexCount) points.push_back(vertices[faceList[i]]);
    at += corners + 1;
    if (points.empty()) continue;
    if (isFilled) addSolidFillLoop(points);
    const bool isOpen = points.size() > 2 && !points.back().isEqualTo(points.front());
    if (isOpen) points.push_back(points.front());
    addPolyline(points, traits);
  }
}

void KxGiDrawTextForExplode::addSolidFillLoop(const std::vector<KxGePoint3d>& points) {
  if (points.size() < 3) return;
  const DrawnTraits traits(*this);
  const KxGeMatrix3d toPlane = KxGeMatrix3d::planeToWorld(normal_).inverse();
  const double height = (toPlane * points.front()).z;
  const bool goesOn = currentHatch_ && currentHatch_->color().getRGBM() == traits.color.getRGBM() &&
                      std::abs(currentHatch_->elevation() - height) <= KxGeContext::gTol.equalPoint;
  if (!goesOn) {
    auto hatch = std::make_unique<KxDbHatch>();
    hatch->setNormal(normal_);
    hatch->setPattern(KxDbHatch::kPreDefined, L"SOLID");
    hatch->setElevation(height);
    currentHatch_ = hatch.get();
    addOutputEntity(std::move(hatch), traits);
  }
  KxArray<KxGePoint2d> vertices;
  KxArray<double> bulges;
  for (const KxGePoint3d& point : points) {
    const KxGePoint3d flat = toPlane * point;
    vertices.append(KxGePoint2d{flat.x, flat.y});
    bulges.append(0.0);
  }
  currentHatch_->appendLoop(KxDbHatch::kExternal | KxDbHatch::kPolyline, vertices, bulges);
  KxGePoint2d pair;
  if (auto* services = KxDbHatchServices::cast(kxrxGetService(KxDbHatchServices::kNumber)))
    services->onLoopAdded(*currentHatch_, pair);
}
