#pragma once

#include <array>

#include "kxdb/color.h"
#include "kxdb/object_id.h"

class KxDbDatabase;

// The sets of a comparison's result, in the order in which everything keeps them: what only the base has,
// what only the compared side has, and what both have.
constexpr std::size_t kComparedSets = 3;

// How one of them is drawn.
struct ComparedSetStyle {
  KxCmColor color;
  KxDbObjectId linetype;
  KxDbObjectId layer;
};

// As the drawing keeps them, or the usual ones.
struct OcmpSettings {
  explicit OcmpSettings(KxDbDatabase& drawing);

  std::array<ComparedSetStyle, kComparedSets> styles;
  KxDbDatabase& database;
};

// Only what differs from the usual is kept.
void saveOcmpSettings(const OcmpSettings& settings);
