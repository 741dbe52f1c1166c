/*
 * Registers itself with a picture service for as long as it lives, and has check answer -1 once
 * more than two seconds have passed since construction.
 */
#include "maintenance/references/bedit_interrupt.h"

#include "kxcore/processor_time.h"

KxBeditInterrupt::KxBeditInterrupt(KxGiPictureService* service) : start_(kxutRDTSC()), owner_(service) {
  if (owner_) owner_->setInterrupt(this);
}

KxBeditInterrupt::~KxBeditInterrupt() {
  if (owner_) owner_->setInterrupt(nullptr);
}

std::uint64_t KxBeditInterrupt::elapsedMilliseconds() const {
  // Multiplying before dividing keeps the milliseconds that a whole number of seconds would lose.
  return (kxutRDTSC() - start_) * 1000 / kxutQueryCPUFrequency();
}

int KxBeditInterrupt::check() {
  constexpr std::uint64_t kMost = 2000;
  if (elapsedMilliseconds() <= kMost) return 0;
  isStopped_ = true;
  return -1;
}
