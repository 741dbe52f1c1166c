#pragma once

#include <map>
#include <memory>
#include <string>

#include "platform/machine/shared_folder.h"
#include "win/types.h"

// Memory that programs find by its name.
class NamedMemory {
 public:
  explicit NamedMemory(SharedFolder& folder) : folder_(folder) {}
  ~NamedMemory();
  NamedMemory(const NamedMemory&) = delete;
  NamedMemory& operator=(const NamedMemory&) = delete;

  // A size of 0 means memory that is there already. Null when it can't be had.
  HANDLE open(std::wstring_view name, std::size_t size);
  bool close(HANDLE handle) { return handles_.erase(handle) > 0; }

  void* map(HANDLE handle, std::size_t offset, std::size_t size);
  bool unmap(const void* view);

 private:
  class Memory;
  struct View {
    std::size_t size;
    std::shared_ptr<Memory> memory;
  };

  SharedFolder& folder_;
  std::uintptr_t lastHandle_ = 0x5000000;
  std::map<HANDLE, std::shared_ptr<Memory>> handles_;
  std::map<const void*, View> views_;
};
