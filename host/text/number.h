#pragma once

#include <optional>
#include <string_view>

constexpr double kLargestNumber = 1e9;

// The number that the whole text is, as format codes write it; none when it is anything else or too large.
std::optional<double> numberIn(std::wstring_view text);
