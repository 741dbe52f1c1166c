/*
 * Cuts an entity at the ends of the stretches noted with it and sorts the pieces into unique and
 * common ones. Cuts joins the stretches that overlap and keeps a sorted list of cutting places,
 * then tells for two neighboring places whether the curve between them is common. splitByOverlap
 * walks along these places, makes a part of each unique piece and gathers neighboring common
 * pieces into one.
 */
#include <algorithm>

#include "access/turns.h"
#include "maintenance/comparison/overlap.h"

namespace {

// Where a curve is cut, one place behind the other.
class Cuts {
 public:
  // Needs at least one stretch in entity.found, as the list of places must not be empty when its
  // ends are added.
  Cuts(const CKxOverlapEnt& entity, const KxGeCurve3d& curve);

  const std::vector<double>& params() const { return params_; }
  bool isCommon(double lower, double upper) const;

 private:
  // Places that lie closer together than any piece may be long are one.
  bool isApart(double lower, double upper) const {
    return curve_.length(lower, upper) > entity_.tolerance.equalPoint;
  }
  void joinCommon();
  void closeRing(double start);
  void addEnds(const KxGeInterval& interval);

  const CKxOverlapEnt& entity_;
  const KxGeCurve3d& curve_;
  // Has no ends at which it would be cut anyway.
  const bool isRing_;
  std::vector<double> params_;
  std::vector<std::pair<double, double>> common_;
};

Cuts::Cuts(const CKxOverlapEnt& entity, const KxGeCurve3d& curve)
    : entity_(entity),
      curve_(curve),
      isRing_(curve.kind() != KxGeEntity3d::kComposite && curve.isClosed(entity.tolerance)) {
  joinCommon();
  KxGeInterval interval;
  curve.getInterval(interval);
  std::vector<double> all;
  for (const KxArray<double>* found : {&entity.found.starts, &entity.found.ends})
    for (const double param : *found)
      all.push_back(isRing_ ? param - kFullTurn * std::floor((param - interval.lowerBound) / kFullTurn)
                            : std::clamp(param, interval.lowerBound, interval.upperBound));
  std::sort(all.begin(), all.end());
  for (const double param : all)
    if (params_.empty() || isApart(params_.back(), param)) params_.push_back(param);
  if (isRing_)
    closeRing(params_.front());
  else
    addEnds(interval);
}

void Cuts::closeRing(double start) {
  if (params_.size() > 1 && !isApart(params_.back(), start + kFullTurn)) params_.pop_back();
  params_.push_back(start + kFullTurn);
}

// The ends of the curve replace cuts that lie too close to them, so the parts keep the exact ends.
void Cuts::addEnds(const KxGeInterval& interval) {
  if (!isApart(interval.lowerBound, params_.front())) params_.erase(params_.begin());
  params_.insert(params_.begin(), interval.lowerBound);
  if (params_.size() > 1 && !isApart(params_.back(), interval.upperBound)) params_.pop_back();
  params_.push_back(interval.upperBound);
}

// One behind the other, and apart.
void Cuts::joinCommon() {
  const OverlapRecord& found = entity_.found;
  std::vector<std::pair<double, double>> all;
  for (int i = 0; i < found.starts.length(); ++i)
    if (found.starts[i] <= found.ends[i]) all.emplace_back(found.starts[i], found.ends[i]);
  std::sort(all.begin(), all.end());
  // Sorted by start, a stretch can only touch the last one joined: 0 to 4, 3 to 6 and 8 to 9
  // become 0 to 6 and 8 to 9.
  for (const auto& [start, end] : all)
    if (common_.empty() || start > common_.back().second)
      common_.emplace_back(start, end);
    else
      common_.back().second = std::max(common_.back().second, end);
}

bool Cuts::isCommon(double lower, double upper) const {
  const auto holds = [&](double param) {
    // The first stretch that starts behind param; as they are apart, only the one before it can
    // hold param.
    const auto next =
        std::upper_bound(common_.begin(), common_.end(), param,
                         [](double value, const auto& stretch) { return value < stretch.first; });
    return next != common_.begin() && param <= std::prev(next)->second;
  };
  const double middle = (lower + upper) / 2;
  // The stretches were cut at their ends, so the middle speaks for the whole piece. On a ring they
  // keep their parameters as found, which may be a turn away from those of the cuts.
  return holds(middle) || (isRing_ && (holds(middle + kFullTurn) || holds(middle - kFullTurn)));
}

void append(OverlapParts& parts, CKxOverlapEnt::Part part) {
  if (part) parts.push_back(std::move(part));
}

}  // namespace

void splitByOverlap(const CKxOverlapEnt& entity, OverlapParts& unique, OverlapParts* common) {
  // Points are done here too, as they have no stretches; below, the geometry must be a curve.
  if (entity.found.whole || entity.found.starts.isEmpty()) {
    if (!entity.found.whole) append(unique, entity.createWhole());
    if (entity.found.whole && common) append(*common, entity.createWhole());
    return;
  }
  const Cuts cuts(entity, static_cast<const KxGeCurve3d&>(entity.geEntity()));
  const std::vector<double>& params = cuts.params();
  double runStart = params.front();
  const auto endRun = [&](double at) {
    if (common && runStart < at) append(*common, entity.createPart(runStart, at));
  };
  for (std::size_t i = 1; i < params.size(); ++i) {
    // A common piece just lengthens the run. Cuts at 0, 2, 4, 6 and 10 with 2 to 6 common give
    // unique parts 0 to 2 and 6 to 10, and one common part 2 to 6.
    if (cuts.isCommon(params[i - 1], params[i])) continue;
    endRun(params[i - 1]);
    append(unique, entity.createPart(params[i - 1], params[i]));
    runStart = params[i];
  }
  // A run may reach the last cut. For a ring that is common all round it spans a full turn, for
  // which createPart returns the closed curve.
  endRun(params.back());
}
