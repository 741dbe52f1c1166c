#pragma once

#include <cstdint>
#include <optional>

#include "kxbase/geometry.h"
#include "kxbase/string.h"

// Which view a viewport gets: the one it has, one of the six sides, which count as KxDb::OrthographicView
// does, one of the four isometric views, or one that the drawing keeps under a name.
constexpr std::uint32_t kCurrentView = 0, kFirstSide = 1, kLastSide = 6, kNamedView = 11;

inline bool isSideView(std::uint32_t kind) { return kind >= kFirstSide && kind <= kLastSide; }

// From the target to the viewer; only isometric views have one here.
std::optional<KxGeVector3d> isometricDirection(std::uint32_t kind);

// That of the current view for a kind without a name of its own.
KxString presetViewName(std::uint32_t kind);
