#pragma once

#include <map>
#include <optional>
#include <set>
#include <vector>

#include "kxbase/geometry.h"

// Lines, blocks and dimensions as plainly as it can be said: which point hangs on what.
namespace hung_points {

struct Segment {
  KxGePoint3d from, to;
  KxGePoint3d& end(int which) { return which ? to : from; }
};

// A line, or a block with the lines in it; or a dimension with its points and what they hang on.
struct Thing {
  struct Hook {
    int thing, segment, end;
  };
  bool isDimension = false;
  std::vector<Segment> segments = {};
  std::optional<KxGePoint3d> insertion = {};
  KxGePoint3d points[2] = {};
  std::optional<Hook> hooks[2] = {};
};
using Things = std::vector<std::optional<Thing>>;  // in drawing order; none where one was erased
using Chosen = std::set<int>;

inline KxGePoint3d& hung(Things& things, const Thing::Hook& hook) {
  return things[static_cast<std::size_t>(hook.thing)]->segments[static_cast<std::size_t>(hook.segment)].end(
      hook.end);
}
inline std::optional<Thing>& thing(Things& things, int i) { return things[static_cast<std::size_t>(i)]; }

// What dimensions do when a command has changed some things.
inline void follow(Things& things, const Chosen& changed) {
  for (int i = 0; i < static_cast<int>(things.size()); ++i) {
    if (!thing(things, i) || !thing(things, i)->isDimension) continue;
    Thing& dimension = *thing(things, i);
    const auto hangsOnChange = [&](const auto& hook) { return hook && changed.contains(hook->thing); };
    if (hangsOnChange(dimension.hooks[0]) || hangsOnChange(dimension.hooks[1])) {
      for (int p = 0; p < 2; ++p)
        if (dimension.hooks[p]) dimension.points[p] = hung(things, *dimension.hooks[p]);
    } else if (changed.contains(i)) {
      for (auto& hook : dimension.hooks) {
        if (!hook) continue;
        const KxGePoint3d where = hung(things, *hook);
        const auto isThere = [&](const KxGePoint3d& own) { return own.distanceTo(where) < 1e-9; };
        if (!isThere(dimension.points[0]) && !isThere(dimension.points[1])) hook.reset();
      }
    }
  }
}

inline void transform(Things& things, const Chosen& chosen, const KxGeMatrix3d& effect) {
  for (const int i : chosen) {
    Thing& moved = *thing(things, i);
    for (Segment& segment : moved.segments) segment = {effect * segment.from, effect * segment.to};
    for (KxGePoint3d& point : moved.points) point = effect * point;
    if (moved.insertion) moved.insertion = effect * *moved.insertion;
  }
}

// Copies only follow copies.
inline Chosen copy(Things& things, const Chosen& chosen) {
  std::map<int, int> copies;
  for (const int i : chosen) copies.emplace(i, static_cast<int>(things.size() + copies.size()));
  for (const int i : chosen) {
    Thing made = *thing(things, i);
    for (auto& hook : made.hooks)
      if (hook && copies.contains(hook->thing))
        hook->thing = copies[hook->thing];
      else
        hook.reset();
    things.push_back(std::move(made));
  }
  Chosen made;
  for (const auto& [original, number] : copies) made.insert(number);
  return made;
}

inline void erase(Things& things, const Chosen& chosen) {
  for (const int i : chosen) thing(things, i).reset();
  for (std::optional<Thing>& left : things)
    if (left)
      for (auto& hook : left->hooks)
        if (hook && chosen.contains(hook->thing)) hook.reset();
}

}  // namespace hung_points
