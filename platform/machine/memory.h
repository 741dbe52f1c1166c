#pragma once

#include <map>
#include <vector>

#include "platform/machine/named_memory.h"
#include "win/memory.h"

// Blocks of memory by their handles, and what the user's programs share.
class GlobalMemory {
 public:
  using Block = std::vector<BYTE>;

  HGLOBAL add(Block block);
  // Null for a handle that is none.
  Block* find(HGLOBAL memory);
  void remove(HGLOBAL memory) { blocks_.erase(memory); }

  SharedFolder shared;
  NamedMemory named{shared};

 private:
  std::map<HGLOBAL, Block> blocks_;
  std::uintptr_t lastHandle_ = 0x2000000;
};

// Whoever allocates memory has to free it or to hand it on.
constexpr const wchar_t* kOwnedMemory = L"global memory";
