/*
 * Supplies rows of texts, switches and numbers, most of them kept in the user's profile, some in
 * the drawing or the session. HANDLES is the one read-only row: kxedSetVarEx refuses it before its
 * limits are looked at.
 */
#include "host/kxcore/variable_tables/variable_tables.h"

std::span<const VariableRow> interfaceSettings() {
  using enum VariableKept;
  // TREEMAX starts as an int, since 10000000 does not fit a short. It has no upper limit of its
  // own, so rangeOf() reports "0_2147483647" for it.
  static const VariableRow rows[] = {
      {L"ACTRECPATH", std::wstring(L"C:\\actions"), Profile},
      {L"BLIPMODE", short{0}, Profile, 0, 1},
      {L"DATALINKNOTIFY", short{2}, Profile, 0, 2},
      {L"DCTCUST", std::wstring(), Profile},
      {L"DCTMAIN", std::wstring(L"enu"), Profile},
      {L"DRAGVS", std::wstring(), Session},
      {L"FONTMAP", std::wstring(), Profile},
      {L"FRAME", short{3}, Drawing, 0, 3},
      {L"HANDLES", short{1}, Session, 0, 1, true},
      {L"LAYEREVAL", short{1}, Drawing, 0, 2},
      {L"LAYEREVALCTL", short{1}, Profile, 0, 1},
      {L"LAYERNOTIFY", short{62}, Drawing, -63, 63},
      {L"LIGHTGLYPHDISPLAY", short{1}, Profile, 0, 1},
      {L"LINESMOOTHING", short{0}, Profile, 0, 1},
      {L"LOGFILEPATH", std::wstring(), Profile},
      {L"MODEMACRO", std::wstring(), Session},
      {L"POLARADDANG", std::wstring(), Profile},
      {L"PROJECTNAME", std::wstring(), Drawing},
      {L"PSQUALITY", short{75}, Profile},
      {L"SAVEFILEPATH", std::wstring(), Profile},
      {L"TREEMAX", 10'000'000, Profile, 0},
      {L"XLOADPATH", std::wstring(), Profile},
      {L"XNOTIFYTIME", 300, Profile, 1, 3600},
      {L"XREFNOTIFY", short{2}, Profile, 0, 2},
  };
  return rows;
}
