#pragma once

#include <atomic>
#include <cstdint>

// An object that counts its users. Whoever makes it is the first.
template <typename Class>
class KxRxObjectImpl : public Class {
 public:
  using Class::Class;

  void addRef() override { ++references_; }
  void release() override {
    if (--references_ == 0) delete this;
  }

 private:
  std::atomic<std::int32_t> references_ = 1;
};
