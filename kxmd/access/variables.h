#pragma once

#include <optional>

#include "kxbase/string.h"

// A system variable that holds a whole number; none when it can't be read.
std::optional<int> integerVariable(const wchar_t* name);
bool setIntegerVariable(const wchar_t* name, int value);

// The same for a number with decimals, where setting answers the host's status, and for a text.
std::optional<double> realVariable(const wchar_t* name);
int setRealVariable(const wchar_t* name, double value);
std::optional<KxString> textVariable(const wchar_t* name);
int setTextVariable(const wchar_t* name, const KxString& value);

// Gives a variable another value for a while. One that can't be read is left alone.
class TemporaryVariable {
 public:
  TemporaryVariable(const wchar_t* name, int value);
  ~TemporaryVariable();
  TemporaryVariable(const TemporaryVariable&) = delete;
  TemporaryVariable& operator=(const TemporaryVariable&) = delete;

 private:
  const wchar_t* name_;
  std::optional<int> before_;
};
