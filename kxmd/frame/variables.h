#pragma once

#include <optional>

// A system variable that holds a whole number; none when it can't be read.
std::optional<int> integerVariable(const wchar_t* name);
bool setIntegerVariable(const wchar_t* name, int value);

// Gives a variable another value for a while. One that can't be read is left alone.
class TemporaryVariable {
 public:
  TemporaryVariable(const wchar_t* name, int value);
  ~TemporaryVariable();
  TemporaryVariable(const TemporaryVariable&) = delete;
  TemporaryVariable& operator=(const TemporaryVariable&) = delete;

 private:
  const wchar_t* name_;
  std::optional<int> before_;  // when it was changed
};
