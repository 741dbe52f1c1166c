/*
 * Supplies rows for variables that do not depend on the drawing: most are kept in the user's
 * profile and the rest in the session. A change to a Profile row goes through keepInProfile(), one
 * to a Session row into the map session_ in Variables.
 */
#include "host/kxcore/variable_tables/variable_tables.h"

std::span<const VariableRow> editingSettings() {
  using enum VariableKept;
  // A row that ends after its initial value, such as GFANG, is a Session row without limits.
  // MAGFACT names no limits either, so only its type bounds it, and a refused value is answered
  // with "-32768_32767".
  static const VariableRow rows[] = {
      {L"APERTURE", short{10}, Profile, 1, 50},
      {L"ATTDIA", short{0}, Profile, 0, 1},
      {L"ATTIPE", short{0}, Profile, 0, 1},
      {L"ATTREQ", short{1}, Profile, 0, 1},
      {L"AUDITCTL", short{0}, Profile, 0, 1},
      {L"AUTOSNAP", short{63}, Profile, 0, 63},
      {L"DIMJOGANG", 0.7853981633974483},
      {L"DRAGMODE", short{2}, Profile, 0, 2},
      {L"DYNMODE", short{3}, Profile, -3, 3},
      {L"EXPERT", short{0}, Session, 0, 5},
      {L"EXTNAMES", short{1}, Session, 0, 1},
      {L"FILEDIA", short{1}, Profile, 0, 1},
      {L"GFANG", 0.0},
      {L"HPANG", 0.0},
      {L"INPUTHISTORYMODE", short{3}, Profile, 0, 15},
      {L"INSNAME", std::wstring()},
      {L"LOGFILEMODE", short{0}, Profile, 0, 1},
      {L"MAGFACT", short{2}, Profile},
      {L"MAGFADE", short{0}, Profile},
      {L"MAGMODE", short{0}, Profile},
      {L"MAGSIZE", short{1}, Profile},
      {L"NAVVCUBEDISPLAY", short{3}, Profile, 0, 3},
      {L"NCMODE", short{1}, Profile},
      {L"OLEBOXCHECK", short{1}, Profile, 0, 1},
      {L"OLEQUALITY", short{3}, Profile, 0, 3},
      {L"OSMODE", short{4133}, Profile, 0, 32767},
      {L"PICKAUTO", short{1}, Profile, 0, 2},
      {L"PICKBOX", short{3}, Profile, 0, 50},
      {L"PICKFIRST", short{1}, Profile, 0, 1},
      {L"POLARANG", 1.5707963267948966, Profile},
      {L"SAVETIME", short{10}, Profile, 0, 600},
      {L"SDI", short{0}, Profile, 0, 3},
      {L"WMFBKGND", short{0}, Profile, 0, 1},
      {L"WMFFOREGND", short{0}, Profile, 0, 1},
      {L"ZOOMWHEEL", short{0}, Profile, 0, 1},
  };
  return rows;
}
