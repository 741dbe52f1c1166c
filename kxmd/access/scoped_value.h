#pragma once

#include <utility>

// Gives a variable another value for as long as this lives.
template <typename Type>
class ScopedValue {
 public:
  ScopedValue(Type& variable, Type value) : variable_(variable), before_(std::exchange(variable, value)) {}
  ~ScopedValue() { variable_ = before_; }
  ScopedValue(const ScopedValue&) = delete;
  ScopedValue& operator=(const ScopedValue&) = delete;

 private:
  Type& variable_;
  const Type before_;
};
