/*
 * Reads and writes the host's system variables through result buffers, with a pair of functions
 * for each kind of value. A read gives nothing when the host refuses or the buffer holds another
 * kind than expected. TemporaryVariable rests on the integer pair and puts the old value back when
 * its scope ends.
 */
#include "access/variables.h"

#include "kxbase/status.h"
#include "kxbase/string.h"
#include "kxcore/variables.h"

std::optional<int> integerVariable(const wchar_t* name) {
  KxResBuf value;
  if (kxedGetVar(name, &value) != RTNORM) return std::nullopt;
  // Freed before the type is checked, so that a variable that turns out to hold a text leaves
  // nothing behind.
  kxutDelBuffer(value.text);
  if (value.type != RTSHORT && value.type != RTLONG) return std::nullopt;
  return value.integer;
}

bool setIntegerVariable(const wchar_t* name, int value) {
  const KxResBuf wanted{.type = RTSHORT, .integer = value};
  return kxedSetVar(name, &wanted) == RTNORM;
}

std::optional<double> realVariable(const wchar_t* name) {
  KxResBuf value;
  if (kxedGetVar(name, &value) != RTNORM) return std::nullopt;
  kxutDelBuffer(value.text);
  if (value.type != RTREAL) return std::nullopt;
  return value.real;
}

int setRealVariable(const wchar_t* name, double value) {
  const KxResBuf wanted{.type = RTREAL, .real = value};
  return kxedSetVar(name, &wanted);
}

std::optional<KxString> textVariable(const wchar_t* name) {
  KxResBuf value;
  if (kxedGetVar(name, &value) != RTNORM || !value.text) return std::nullopt;
  // The copy has to be made before the host's buffer is freed.
  const KxString text = value.text;
  kxutDelBuffer(value.text);
  return text;
}

int setTextVariable(const wchar_t* name, const KxString& value) {
  // The buffer takes a pointer to writable characters, so a local copy lends them until the call
  // is over.
  std::wstring text(value.view());
  const KxResBuf wanted{.type = RTSTR, .text = text.data()};
  return kxedSetVar(name, &wanted);
}

TemporaryVariable::TemporaryVariable(const wchar_t* name, int value)
    : name_(name), before_(integerVariable(name)) {
  if (before_ && *before_ != value) setIntegerVariable(name, value);
}

TemporaryVariable::~TemporaryVariable() {
  // A variable that can't be read now also differs from the old value and is set again.
  if (before_ && integerVariable(name_) != before_) setIntegerVariable(name_, *before_);
}
