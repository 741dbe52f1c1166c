/*
 * Turns a few points into a dense path along a cubic spline. smoothPath drops repeated neighbours,
 * measures the distances, has bendsAt solve for the second derivatives, and samples each stretch
 * in sixteen even steps. The list must hold at least one point; a single one comes back twice.
 */
#include "host/kxdb/curves/smooth_path.h"

#include <algorithm>

namespace {

// The second derivatives at the points, with the distances between them as the parameter. They come from a
// system of equations with three unknowns in each.
std::vector<KxGeVector3d> bendsAt(const std::vector<KxGePoint3d>& points,
                                  const std::vector<double>& lengths) {
  std::vector<KxGeVector3d> bends(points.size());
  std::vector<double> shares(points.size());  // of the next bend in each
  // Forward elimination, with the bend at both ends left at zero. For (0,0), (1,0), (1,1) both
  // lengths are 1, whole is 4, turn is (-6,6) and the middle bend becomes (-1.5,1.5).
  for (std::size_t i = 1; i + 1 < points.size(); ++i) {
    const double before = lengths[i - 1], after = lengths[i];
    const double whole = 2 * (before + after) - before * shares[i - 1];
    const KxGeVector3d turn =
        (points[i + 1] - points[i]) * (6 / after) - (points[i] - points[i - 1]) * (6 / before);
    bends[i] = (turn - bends[i - 1] * before) * (1 / whole);
    shares[i] = after / whole;
  }
  // Back substitution runs from the end, as each bend needs the finished one after it.
  for (std::size_t i = lengths.size(); i-- > 1;) bends[i] = bends[i] - bends[i + 1] * shares[i];
  return bends;
}

}  // namespace

std::vector<KxGePoint3d> smoothPath(std::vector<KxGePoint3d> through) {
  constexpr int kSteps = 16;
  const auto isSame = [](const auto& a, const auto& b) { return a.distanceTo(b) == 0; };
  // Equal neighbours would give a length of zero, by which bendsAt divides.
  through.erase(std::unique(through.begin(), through.end(), isSame), through.end());
  std::vector<double> lengths;
  for (std::size_t i = 1; i < through.size(); ++i) lengths.push_back(through[i - 1].distanceTo(through[i]));
  const std::vector<KxGeVector3d> bends = bendsAt(through, lengths);
  std::vector<KxGePoint3d> path{through.front()};
  if (lengths.empty()) path.push_back(through.front());
  for (std::size_t i = 0; i < lengths.size(); ++i) {
    const double sixth = lengths[i] * lengths[i] / 6;
    for (int step = 1; step < kSteps; ++step) {
      const double to = static_cast<double>(step) / kSteps, from = 1 - to;
      path.push_back(through[i] + (through[i + 1] - through[i]) * to +
                     (bends[i] * (from * from * from - from) + bends[i + 1] * (to * to * to - to)) * sixth);
    }
    // The given point itself, free of rounding.
    path.push_back(through[i + 1]);
  }
  return path;
}
