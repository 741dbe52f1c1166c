/*
 * Derives a processor counter from the machine's clock. Counter and frequency fit together: 1500
 * ms give 1,500,000,000 ticks, which at 1,000,000,000 a second are 1.5 seconds.
 */
#include "kxcore/processor_time.h"

#include "platform/machine/clock.h"
#include "platform/machine/machine.h"

constexpr std::uint64_t kInMillisecond = 1'000'000;

std::uint64_t kxutRDTSC() {
  return static_cast<std::uint64_t>(Machine::current().clock.now()) * kInMillisecond;
}
std::uint64_t kxutQueryCPUFrequency() { return 1000 * kInMillisecond; }
