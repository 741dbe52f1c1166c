/*
 * Reads and writes colours in the host's variables, which keep them as text.
 */
#include "kxcore/color_variables.h"

#include "host/host.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/color_text.h"
#include "kxbase/status.h"

int kxedGetVarCmColor(const wchar_t* name, KxCmColor& color) {
  const Variables& variables = Host::current().variables;
  const auto value = name && !variables.unreadable.contains(name) ? variables.get(name) : std::nullopt;
  const auto* text = value ? std::get_if<std::wstring>(&*value) : nullptr;
  const auto found = text ? colorFromText(*text) : std::nullopt;
  // The caller's colour stays as it was unless a readable text variable gives one; a null name,
  // another type or an unknown text ends in RTERROR.
  if (found) color = *found;
  return found ? RTNORM : RTERROR;
}

int kxedSetVarCmColor(const wchar_t* name, const KxCmColor& color) {
  return name && Host::current().variables.set(name, colorText(color)) ? RTNORM : RTERROR;
}
