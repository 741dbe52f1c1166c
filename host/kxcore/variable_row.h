#pragma once

#include <limits>

#include "host/kxcore/variables.h"

// Where the value of a variable is.
enum class VariableKept {
  Session,
  Profile,   // of the user, so that another profile brings another value
  Drawing,   // every drawing has its own
  Beside,    // the same, but commands set it for a moment: what they leave is to be saved, and U passes it by
  Elsewhere  // in what the variable describes; the row only limits it
};

constexpr double kAboveZero = std::numeric_limits<double>::min();
constexpr double kAnyNumber = std::numeric_limits<double>::infinity();

// All that there is to say of a system variable.
struct VariableRow {
  const wchar_t* name;
  Variables::Value initial;  // a value of the same type is wanted
  VariableKept kept = VariableKept::Session;
  double least = -kAnyNumber;
  double most = kAnyNumber;
  bool isReadOnly = false;  // for commands; the host itself sets it
  int type = 0;             // of result buffers, for an RTANG, an RTORINT or an RTPOINT
  // What a text that is set is kept as, or that it is refused. All are kept as they are without it.
  std::optional<std::wstring> (*keptText)(const std::wstring& text) = nullptr;
  KxRxClass* (*namedIn)() = nullptr;  // the table whose records a text of a drawing names

  bool allows(const Variables::Value& value) const;
};
