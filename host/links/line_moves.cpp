/*
 * Pairs the lines of an earlier list with those of the present one, and gives each earlier line
 * its present index or kGone. The passes go from sure to unsure: equal names first, then lines
 * replaced between the same neighbours, and the empty lines at the end. Each pass takes only what
 * the ones before have left open, which moves_ and isTaken_ record, so their order matters. A
 * Matching is good for one run, as its result is moved out.
 */
#include "host/links/line_moves.h"

#include <algorithm>
#include <map>

// A line past the end counts as empty, so moveEmpty may ask the present list about any earlier
// index.
bool NamedLines::isEmpty(std::size_t line) const {
  return line >= names.size() || std::all_of(names[line].begin(), names[line].end(),
                                             [](const std::wstring& name) { return name.empty(); });
}

namespace {

using Names = std::vector<std::wstring>;

class Matching {
 public:
  Matching(const NamedLines& before, const NamedLines& now)
      : before_(before), now_(now), moves_(before.names.size()), isTaken_(now.names.size()) {}

  std::vector<LineMove> runInPlace(const std::vector<bool>& used) {
    // Earlier lines beyond the end of the present list stay gone here.
    for (std::size_t i = 0; i < moves_.size(); ++i)
      if (i < isTaken_.size() && isOpen(i)) pair(i, i, before_.names[i] == now_.names[i]);
    moveEmpty(used);
    return std::move(moves_);
  }
  std::vector<LineMove> run(const std::vector<bool>& used) {
    std::size_t depth = 0;
    for (const NamedLines* lines : {&before_, &now_})
      for (const Names& names : lines->names) depth = std::max(depth, names.size());
    // Take earlier lines A 1, A 2 and B 1. With one name B is paired if it is there once, while
    // the two A wait for the second name. Only the last round pairs lines that are still alike.
    for (std::size_t count = 1; count <= depth; ++count) pairAlike(count, count == depth);
    pairReplaced();
    moveEmpty(used);
    return std::move(moves_);
  }

 private:
  bool isOpen(std::size_t line) const { return moves_[line].to < 0 && !before_.isEmpty(line); }
  bool isNew(std::size_t line) const { return !isTaken_[line] && !now_.isEmpty(line); }
  void pair(std::size_t line, std::size_t to, bool isSure) {
    moves_[line] = {static_cast<int>(to), isSure};
    isTaken_[to] = true;
  }

  // Several of the same names count only where nothing else tells them apart, and keep their order then. A
  // single line without a name is the total, say.
  void pairAlike(std::size_t count, bool areSeveralPaired) {
    std::map<Names, std::pair<std::vector<std::size_t>, std::vector<std::size_t>>> alike;
    const auto first = [&](const Names& names) {
      return Names(names.begin(), names.begin() + static_cast<std::ptrdiff_t>(std::min(count, names.size())));
    };
    for (std::size_t i = 0; i < before_.names.size(); ++i)
      if (isOpen(i)) alike[first(before_.names[i])].first.push_back(i);
    for (std::size_t i = 0; i < now_.names.size(); ++i)
      if (isNew(i)) alike[first(now_.names[i])].second.push_back(i);
    for (const auto& [names, lines] : alike) {
      const auto& [earlier, present] = lines;
      const bool areNamed =
          std::any_of(names.begin(), names.end(), [](const std::wstring& name) { return !name.empty(); });
      const bool areSingle = earlier.size() == 1 && present.size() == 1;
      if (!areSingle && !(areNamed && areSeveralPaired)) continue;
      // With three earlier and two present lines the first two are paired in order, but unsure,
      // and the third stays open.
      for (std::size_t i = 0; i < std::min(earlier.size(), present.size()); ++i)
        pair(earlier[i], present[i], earlier.size() == present.size());
    }
  }

  void pairReplaced() {
    std::size_t after = 0;  // the line below the one that the last neighbour has become
    for (std::size_t i = 0; i < moves_.size(); ++i) {
      if (moves_[i].to >= 0) after = static_cast<std::size_t>(moves_[i].to) + 1;
      if (!isOpen(i)) continue;
      std::vector<std::size_t> replaced, others;
      std::size_t next = i;
      for (; next < moves_.size() && moves_[next].to < 0; ++next)
        if (isOpen(next)) replaced.push_back(next);
      // From A, X, B to A, Y, B the open X has after 1 and end 2, so Y at 1 is the only candidate
      // and X becomes unsure of it. Where the neighbours have changed their order, after may lie
      // beyond end: there are no candidates then, and nothing is paired.
      const std::size_t end =
          next < moves_.size() ? static_cast<std::size_t>(moves_[next].to) : now_.names.size();
      for (std::size_t line = after; line < end; ++line)
        if (isNew(line)) others.push_back(line);
      if (replaced.size() == others.size())
        for (std::size_t k = 0; k < replaced.size(); ++k) pair(replaced[k], others[k], false);
      // The loop goes on with the line at next, whose own move sets after for the following gap.
      i = next - 1;
    }
  }

  void moveEmpty(const std::vector<bool>& used) {
    std::vector<bool> isFree(moves_.size());
    for (std::size_t i = 0; i < isFree.size(); ++i)
      isFree[i] = now_.isEmpty(i) && !(i < isTaken_.size() && isTaken_[i]);
    const auto take = [&](std::size_t line, std::size_t from) {
      const auto found = std::find(isFree.begin() + static_cast<std::ptrdiff_t>(from), isFree.end(), true);
      if (found == isFree.end()) return;
      moves_[line] = {static_cast<int>(found - isFree.begin()), true};
      *found = false;
    };
    std::size_t end = moves_.size();  // of the lines that weren't empty
    while (end > 0 && before_.isEmpty(end - 1)) --end;
    std::size_t lowest = 0;
    for (std::size_t i = 0; i < moves_.size(); ++i) {
      if (!before_.isEmpty(i) || !used[i]) continue;
      // An empty line below one that went to 4 wants 5. After a line that is gone this gives 0,
      // which means no such place, and the search starts at the line's own index instead.
      const std::size_t below = i > 0 ? static_cast<std::size_t>(moves_[i - 1].to + 1) : 0;
      const bool isBetween = i < end && below > 0 && below < isFree.size() && isFree[below];
      take(i, isBetween ? below : std::max(lowest, i));
      // Used lines below the last named one keep their order, as each looks only below the one
      // before it.
      if (i >= end && moves_[i].to >= 0) lowest = static_cast<std::size_t>(moves_[i].to) + 1;
    }
    // Unused empty lines come last, so that they can't take a place from a used one. They stay
    // where they were or are gone.
    for (std::size_t i = 0; i < moves_.size(); ++i)
      if (before_.isEmpty(i) && !used[i] && isFree[i]) moves_[i].to = static_cast<int>(i);
  }

  const NamedLines &before_, &now_;
  std::vector<LineMove> moves_;
  std::vector<bool> isTaken_;
};

}  // namespace

std::vector<LineMove> movesOf(const NamedLines& before, const NamedLines& now,
                              const std::vector<bool>& used) {
  return Matching(before, now).run(used);
}

std::vector<LineMove> movesInPlace(const NamedLines& before, const NamedLines& now,
                                   const std::vector<bool>& used) {
  return Matching(before, now).runInPlace(used);
}
