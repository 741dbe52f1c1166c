/*
 * Tells a listing whether the user has asked for a break, and enters page mode in the ledger when
 * it goes on and gives it back when it goes off.
 */
#include "kxcore/listing.h"

#include "host/host.h"
#include "kxcore/prompts.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"

bool kxedListCancelled() { return kxedUsrBrk() != 0; }
void kxedSetPrintfPageMode(bool on) {
  Ledger& ledger = Machine::current().ledger;
  on ? ledger.take(L"page mode") : ledger.give(L"page mode");
}
