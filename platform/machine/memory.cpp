/*
 * Implements the global memory functions on blocks that are kept in the current machine by handle.
 * Allocating and locking are entered in the ledger under two kinds, and freeing and unlocking take
 * them off again. An unknown handle leaves the ledger alone.
 */
#include "platform/machine/memory.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"

namespace {

constexpr const wchar_t* kLockedMemory = L"locked memory";

GlobalMemory::Block* find(HGLOBAL memory) { return Machine::current().memory.find(memory); }

}  // namespace

HGLOBAL GlobalMemory::add(Block block) {
  // Handles only count up, so one that was freed isn't given out again.
  const HGLOBAL memory = reinterpret_cast<HGLOBAL>(++lastHandle_);
  blocks_.emplace(memory, std::move(block));
  return memory;
}

GlobalMemory::Block* GlobalMemory::find(HGLOBAL memory) {
  const auto found = blocks_.find(memory);
  return found == blocks_.end() ? nullptr : &found->second;
}

HGLOBAL GlobalAlloc(UINT, std::size_t size) {
  Machine::current().ledger.take(kOwnedMemory);
  return Machine::current().memory.add(GlobalMemory::Block(size));
}

std::size_t GlobalSize(HGLOBAL memory) {
  const GlobalMemory::Block* block = find(memory);
  return block ? block->size() : 0;
}

void* GlobalLock(HGLOBAL memory) {
  GlobalMemory::Block* block = find(memory);
  if (!block) return nullptr;
  Machine::current().ledger.take(kLockedMemory);
  // Stays valid while other blocks come and go, as the entries of a map don't move.
  return block->data();
}

BOOL GlobalUnlock(HGLOBAL memory) {
  if (!find(memory)) return FALSE;
  Machine::current().ledger.give(kLockedMemory);
  return TRUE;
}

HGLOBAL GlobalFree(HGLOBAL memory) {
  // A handle given back means failure; null means that it was freed.
  if (!find(memory)) return memory;
  Machine::current().memory.remove(memory);
  Machine::current().ledger.give(kOwnedMemory);
  return nullptr;
}
