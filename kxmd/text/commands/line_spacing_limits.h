#pragma once

constexpr double kLeastLineSpacing = 0.25, kMostLineSpacing = 4;  // factors

// From one line to the next at a factor of 1.
constexpr double lineStep(double textHeight) { return textHeight * 5 / 3; }
// The distance that a factor gives, as the user reads it.
double lineSpacingLimit(double textHeight, double factor);
// Tells the user the limits when the distance lies outside.
bool checkLineSpacingDistance(double distance, double textHeight);
