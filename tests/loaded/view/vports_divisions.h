#pragma once

#include <vector>

#include "kxbase/geometry.h"

// The arrangements that can be chosen, as plain rectangles in the display. The current viewport gets the
// last.
struct PlainDivision {
  const wchar_t* option;  // of -VPORTS, when it has it
  int row;                // in the dialog's list, counted from 1
  struct Place {
    double left, low, right, high;
    KxGeVector3d from;  // where the 3D setup looks from
  };
  std::vector<Place> places;
};

inline constexpr KxGeVector3d kTop{0, 0, 1}, kFront{0, -1, 0}, kRight{1, 0, 0}, kSouthEast{1, -1, 1};
inline constexpr double kThird = 1.0 / 3;

inline const std::vector<PlainDivision> kDivisions{
    {L"2 v", 3, {{0, 0, .5, 1, kTop}, {.5, 0, 1, 1, kSouthEast}}},
    {L"2 h", 4, {{0, 0, 1, .5, kSouthEast}, {0, .5, 1, 1, kTop}}},
    {L"3 r", 5, {{0, .5, .5, 1, kFront}, {0, 0, .5, .5, kTop}, {.5, 0, 1, 1, kSouthEast}}},
    {L"3 l", 6, {{.5, .5, 1, 1, kFront}, {.5, 0, 1, .5, kTop}, {0, 0, .5, 1, kSouthEast}}},
    {L"3 a", 7, {{0, 0, .5, .5, kTop}, {.5, 0, 1, .5, kFront}, {0, .5, 1, 1, kSouthEast}}},
    {L"3 b", 8, {{.5, .5, 1, 1, kFront}, {0, .5, .5, 1, kTop}, {0, 0, 1, .5, kSouthEast}}},
    {L"3 v",
     9,
     {{0, 0, kThird, 1, kSouthEast}, {kThird, 0, 2 * kThird, 1, kFront}, {2 * kThird, 0, 1, 1, kTop}}},
    {L"3 h",
     10,
     {{0, 0, 1, kThird, kSouthEast}, {0, kThird, 1, 2 * kThird, kTop}, {0, 2 * kThird, 1, 1, kFront}}},
    {L"4",
     11,
     {{.5, .5, 1, 1, kFront}, {0, .5, .5, 1, kRight}, {0, 0, .5, .5, kSouthEast}, {.5, 0, 1, .5, kTop}}},
    {nullptr,
     12,
     {{0, kThird, .25, 2 * kThird, kRight},
      {.25, 0, 1, 1, kSouthEast},
      {0, 0, .25, kThird, kTop},
      {0, 2 * kThird, .25, 1, kFront}}},
    {nullptr,
     13,
     {{.75, 0, 1, kThird, kTop},
      {0, 0, .75, 1, kSouthEast},
      {.75, kThird, 1, 2 * kThird, kRight},
      {.75, 2 * kThird, 1, 1, kFront}}},
};
