#pragma once

#include <chrono>

// How long a test waits for what never comes before it fails, so that it doesn't hang. It says nothing about
// how fast anything has to be.
constexpr std::chrono::minutes kPatience{2};
