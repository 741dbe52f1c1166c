#include "host/kxcore/selection.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "host/host.h"
#include "kxbase/status.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxdb/block.h"
#include "kxdb/curves.h"

namespace {

constexpr double kAperture = 0.5;

double distance(const KxDbLine& line, const KxGePoint3d& point) {
  const KxGeVector3d along = line.endPoint() - line.startPoint();
  const double length = along.dotProduct(along);
  const double at = length > 0 ? (point - line.startPoint()).dotProduct(along) / length : 0;
  return point.distanceTo(line.startPoint() + along * std::clamp(at, 0.0, 1.0));
}

double distance(const KxDbCircle& circle, const KxGePoint3d& point) {
  const KxGeVector3d out = point - circle.center();
  const double above = out.dotProduct(circle.normal().normal());
  const double inPlane = std::sqrt(std::max(0.0, out.dotProduct(out) - above * above));
  return std::hypot(inPlane - circle.radius(), above);
}

double distance(KxDbEntity& entity, const KxGePoint3d& point) {
  if (const auto* line = KxDbLine::cast(&entity)) return distance(*line, point);
  if (const auto* circle = KxDbCircle::cast(&entity)) return distance(*circle, point);
  return std::numeric_limits<double>::infinity();
}

KxArray<KxDbObjectId> entities(const KxDbDatabase& database) {
  const KxDbObjectPointer<KxDbBlockTableRecord> space(database.currentSpaceId());
  return space ? space->entityIds() : KxArray<KxDbObjectId>();
}

}  // namespace

KxDbObjectId entityAt(const KxDbDatabase& database, const KxGePoint3d& point) {
  KxDbObjectId nearest;
  double least = kAperture;
  for (const KxDbObjectId id : entities(database)) {
    const KxDbObjectPointer<KxDbEntity> entity(id);
    const double away = entity ? distance(*entity, point) : kAperture;
    if (away >= least) continue;
    least = away;
    nearest = id;
  }
  return nearest;
}

std::vector<KxDbObjectId> Selection::ask() {
  const KxDbDatabase* database = kxdbHostApplicationServices()->workingDatabase();
  if (!database) return {};
  std::vector<KxDbObjectId> chosen;
  const auto add = [&](KxDbObjectId id) {
    if (!id.isNull() && !id.isErased() && std::find(chosen.begin(), chosen.end(), id) == chosen.end())
      chosen.push_back(id);
  };
  for (;;) {
    kxedInitGet(0, L"ALL Last Previous");
    KxGePoint3d point;
    const int status = kxedGetPoint(nullptr, L"Select objects: ", point);
    if (status == RTNONE) break;
    if (status != RTNORM && status != RTKWORD) return {};
    const std::size_t before = chosen.size();
    const std::wstring keyword = status == RTKWORD ? Host::current().prompts.lastInput : L"";
    const KxArray<KxDbObjectId> all = entities(*database);
    if (keyword == L"ALL") std::for_each(all.begin(), all.end(), add);
    if (keyword == L"Last" && !all.isEmpty()) add(all.last());
    if (keyword == L"Previous") std::for_each(previous.begin(), previous.end(), add);
    if (keyword.empty()) add(entityAt(*database, point));
    kxutPrintf(L"%d found\n", chosen.size() - before);
  }
  previous = chosen;
  return chosen;
}
