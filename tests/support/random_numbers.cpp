#include "tests/support/random_numbers.h"

#include <gtest/gtest.h>

namespace {

int repetition = 0;

class Repetitions : public testing::EmptyTestEventListener {
  void OnTestIterationStart(const testing::UnitTest&, int iteration) override { repetition = iteration; }
};

}  // namespace

// Random tests find new faults when somebody looks for them, not while others wait for the result.
unsigned randomSeed() {
  const auto first = static_cast<unsigned>(GTEST_FLAG_GET(random_seed));
  return (first == 0 ? 1 : first) + static_cast<unsigned>(repetition);
}

void giveEachRepetitionASeed() { testing::UnitTest::GetInstance()->listeners().Append(new Repetitions); }
