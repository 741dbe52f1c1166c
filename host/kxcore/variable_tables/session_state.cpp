/*
 * Supplies rows whose values last no longer than the session, except LASTPOINT, which is kept
 * elsewhere. Read-only rows such as CMDACTIVE are refused to callers of kxedSetVarEx, but
 * Variables::set() does not test the flag, so the host can still change them through it.
 */
#include "host/kxcore/variable_tables/variable_tables.h"

std::span<const VariableRow> sessionState() {
  // Named fields let a row set isReadOnly without spelling out the limits.
  static const VariableRow rows[] = {
      {.name = L"BLOCKEDITOR", .initial = short{0}, .isReadOnly = true},
      {.name = L"CMDACTIVE", .initial = short{0}, .isReadOnly = true},
      {.name = L"CMDDIALOG", .initial = short{0}},
      {.name = L"CMDECHO", .initial = short{1}, .least = 0, .most = 1},
      {.name = L"CMDNAMES", .initial = std::wstring(), .isReadOnly = true},
      {.name = L"COMPASS", .initial = short{0}, .least = 0, .most = 1},
      {.name = L"ERRNO", .initial = short{0}},
      {.name = L"GRIDMODE", .initial = short{0}, .least = 0, .most = 1},
      {.name = L"LASTANGLE", .initial = 0.0, .isReadOnly = true},
      {.name = L"LASTPOINT", .initial = KxGePoint3d(), .kept = VariableKept::Elsewhere},
      {.name = L"UCSICON", .initial = short{3}, .least = 0, .most = 3},
      {.name = L"UCSNAME", .initial = std::wstring(), .isReadOnly = true},
      {.name = L"VPMAXIMIZEDSTATE", .initial = short{0}, .isReadOnly = true},
  };
  return rows;
}
