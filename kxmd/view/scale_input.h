#pragma once

// A scale as the user types it: 2, 2x or 2xp. Answers what it counts from, or -1 for any other text.
constexpr int kLimitsScale = 0, kViewScale = 1, kPaperScale = 2, kNoScale = -1;
int parseScaleInput(const wchar_t* text, double& value);
