#pragma once

#include <optional>
#include <string>

#include "kxbase/string.h"

// Where something leads, counter-clockwise from the x axis. The user counts from ANGBASE, and clockwise when
// ANGDIR says so; but a bearing such as N 45d E names its axis itself.
struct Direction {
  double angle;
};

// How far something turns, counter-clockwise. It is never shown as a bearing.
struct Turn {
  double angle;
};

std::optional<Direction> readDirection(const std::wstring& typed);
// A bearing is taken for the turn from where the user counts to there.
std::optional<Turn> readTurn(const std::wstring& typed);

// That of the drawing. Where AUPREC is 0, as it is unless the user sets it, an angle keeps the decimals that
// it has, up to the finest precision.
int precisionFor(Turn turn, int finest);

// In the drawing's units and precision, or in others; up to as many decimals as lengths have.
KxString shown(Direction direction, int units = -1, int precision = -1);
KxString shown(Turn turn, int units = -1, int precision = -1);

// Between the two, where the user counts.
Turn turnTo(Direction direction);
Direction directionAfter(Turn turn);
// As a number that grows the way he counts.
double counted(Direction direction);
