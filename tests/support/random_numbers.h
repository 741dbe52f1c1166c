#pragma once

#include <random>

// What random tests go by. It is the same in each run; --gtest_random_seed=N --gtest_repeat=M tries M seeds
// from N on, one in each repetition.
unsigned randomSeed();

struct RandomNumbers : std::mt19937 {
  RandomNumbers() : std::mt19937(randomSeed()) {}
};

// Called once, before the tests run.
void giveEachRepetitionASeed();
