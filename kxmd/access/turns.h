#pragma once

#include <numbers>

constexpr double kQuarterTurn = std::numbers::pi / 2, kHalfTurn = std::numbers::pi,
                 kFullTurn = 2 * std::numbers::pi;
