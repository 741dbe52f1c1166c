/*
 * Supplies rows kept mostly in the session, with colours held as text. Limits include their ends,
 * so GFCLRLUM takes both 0.0 and 1.0, while kAboveZero makes HPSCALE refuse 0.0.
 */
#include "host/kxcore/variable_tables/variable_tables.h"

std::span<const VariableRow> objectSettings() {
  using enum VariableKept;
  static const VariableRow rows[] = {
      {L"GFCLR1", std::wstring(L"RGB:0,0,255")},
      {L"GFCLR2", std::wstring(L"RGB:255,255,153")},
      {L"GFCLRLUM", 1.0, Session, 0, 1},
      {L"GFCLRSTATE", short{0}, Session, 0, 1},
      {L"HPNAME", std::wstring(L"ANSI31")},
      {L"HPSCALE", 1.0, Session, kAboveZero},
      {L"OBJECTISOLATIONMODE", short{0}, Profile, 0, 1},
      {L"TXTHATCH", short{0}, Profile, 0, 2},
      {L"XEDIT", short{1}, Drawing, 0, 1},
  };
  return rows;
}
