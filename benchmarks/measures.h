#pragma once

#include <malloc.h>

#include <chrono>

// What limits are found with that a benchmark tells beside its own time.
double milliseconds(const auto& action) {
  const auto start = std::chrono::steady_clock::now();
  action();
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

// In bytes.
inline double memoryInUse() {
  const auto taken = mallinfo2();
  return static_cast<double>(taken.uordblks + taken.hblkhd);
}
