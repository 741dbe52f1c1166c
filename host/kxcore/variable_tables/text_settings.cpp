/*
 * Supplies rows for text and its editors, kept in the profile or the session and none in the
 * drawing, so a change of drawing leaves their values alone.
 */
#include "host/kxcore/variable_tables/variable_tables.h"

std::span<const VariableRow> textSettings() {
  using enum VariableKept;
  // TSTACKSIZE takes 25 to 125 with both ends included; TEXTEDITOR has no limits, so any short
  // passes.
  static const VariableRow rows[] = {
      {L"FONTALT", std::wstring(L"simplex.shx"), Profile},
      {L"MTEXTAUTOSTACK", short{1}, Profile, 0, 1},
      {L"MTEXTCOLUMN", short{2}, Profile, 0, 2},
      {L"MTEXTED", std::wstring(), Profile},
      {L"MTEXTEDENCODINGTYPE", short{0}, Profile},
      {L"MTEXTFIXED", short{2}, Profile, 0, 2},
      {L"MTEXTTOOLBAR", short{2}, Profile, 0, 2},
      {L"MTJIGSTRING", std::wstring(L"abc"), Profile},
      {L"TEXTED", short{2}, Profile, 0, 2},
      {L"TEXTEDITOR", short{0}},
      {L"TEXTJUSTIFY", std::wstring()},
      {L"TEXTROTATE", 0.0},
      {L"TSPACEFAC", 1.0, Session, 0.25, 4},
      {L"TSPACETYPE", short{1}, Session, 1, 2},
      {L"TSTACKALIGN", short{1}, Profile, 0, 2},
      {L"TSTACKSIZE", short{70}, Profile, 25, 125},
  };
  return rows;
}
