/*
 * Makes and frees chained result buffers, each counted in the machine's ledger.
 */
#include "kxbase/resbuf.h"

#include "kxbase/string.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"

namespace {
constexpr const wchar_t* kResultBuffer = L"result buffer";
}

KxResBuf* kxutNewRb(int type) {
  Machine::current().ledger.take(kResultBuffer);
  auto* buffer = new KxResBuf;
  buffer->type = type;
  return buffer;
}

// Frees everything from this buffer to the end, texts included.
void kxutRelRb(KxResBuf* chain) {
  while (chain) {
    // Read now, as the link goes with the buffer.
    KxResBuf* next = chain->next;
    kxutDelBuffer(chain->text);
    delete chain;
    Machine::current().ledger.give(kResultBuffer);
    chain = next;
  }
}
