#pragma once

#include <gtest/gtest.h>

#include <random>

// What a random test goes by. It does the same in each run: --gtest_random_seed=N --gtest_repeat=M tries
// others.
struct RandomNumbers : std::mt19937 {
  RandomNumbers() : std::mt19937(static_cast<unsigned>(testing::UnitTest::GetInstance()->random_seed())) {}
};
