/*
 * Runs workers on their own threads against the machine's clock, which moves only as far as a test
 * moves it. The first test steps the clock around a worker's waits and watches the posted messages
 * arrive; the second stops many workers at random moments and compares what the ledger holds
 * before and after.
 */
#include "platform/machine/workers.h"
#include "platform/machine/clock.h"
#include "platform/machine/ledger.h"
#include "platform/machine/pump.h"
#include "tests/kxmd/online/worker_test.h"
#include "tests/support/random_numbers.h"

namespace {

TEST_F(WorkerTest, WaitsByTheClockAndIsDoneWhenTheUsersWaitIsOver) {
  Worker worker;
  ASSERT_TRUE(worker.start([&](const std::stop_token& stop) {
    for (int i = 1; i <= 3; ++i) {
      if (SleepUntilStopped(stop, 10'000)) return;
      PostMessageW(window, WM_USER, 0, i);
    }
  }));
  // One unit short of the worker's first wait of 10'000, so the next sleep of 1 completes it.
  machine.pump.sleep(9'999);
  EXPECT_TRUE(heard.empty());
  machine.pump.sleep(1);
  EXPECT_EQ(heard.size(), 1u);
  machine.pump.sleep(60'000);
  EXPECT_EQ(heard.size(), 3u);
  EXPECT_FALSE(worker.isRunning());
  EXPECT_EQ(machine.clock.now(), 70'000);
}

TEST_F(WorkerTest, LeavesNoThreadWhereverItIsStopped) {
  // Counted before the loop, so anything that a round leaves behind shows up in heldSince().
  const auto held = machine.ledger.counts();
  RandomNumbers random;
  for (int i = 0; i < 300; ++i) {
    Worker worker;
    std::atomic<int> steps = 0;
    worker.start([&](const std::stop_token& stop) {
      while (!SleepUntilStopped(stop, 1)) ++steps;
      throw std::runtime_error("an error that nobody else catches");
    });
    if (random() % 2) machine.clock.advance(static_cast<int>(random() % 3));
    if (random() % 2) worker.stop();
  }
  EXPECT_EQ(machine.ledger.heldSince(held), L"");
  EXPECT_FALSE(machine.workers.areBusy());
}

}  // namespace
