/*
 * Supplies rows of integer codes, switches and angles, nearly all stored in the drawing. Drawing
 * and Beside rows are read and written the same way; the difference is that
 * Variables::besideChanges() collects the values of the Beside ones, such as ORTHOMODE. UCSAXISANG
 * alone is kept in the profile.
 */
#include "host/kxcore/variable_tables/variable_tables.h"

std::span<const VariableRow> drawingSettings() {
  using enum VariableKept;
  // The initial value also fixes the type: LUNITS starts as short{2} with limits 1 and 5, so
  // VariableRow::allows() takes short 5 but refuses short 6 and the real 2.0.
  static const VariableRow rows[] = {
      {L"ANGBASE", 0.0, Beside},
      {L"ANGDIR", short{0}, Beside, 0, 1},
      {L"AUNITS", short{0}, Drawing, 0, 4},
      {L"AUPREC", short{0}, Drawing, 0, 8},
      {L"DIMALT", short{0}, Drawing, 0, 1},
      {L"DIMASO", short{1}, Drawing, 0, 1},
      {L"DIMASSOC", short{2}, Drawing, 0, 2},
      {L"DIMLIM", short{0}, Drawing, 0, 1},
      {L"DIMSD1", short{0}, Drawing, 0, 1},
      {L"DIMSD2", short{0}, Drawing, 0, 1},
      {L"DIMSE1", short{0}, Drawing, 0, 1},
      {L"DIMSE2", short{0}, Drawing, 0, 1},
      {L"DIMSHO", short{1}, Drawing, 0, 1},
      {L"DIMSOXD", short{0}, Drawing, 0, 1},
      {L"DIMTIH", short{0}, Drawing, 0, 1},
      {L"DIMTIX", short{0}, Drawing, 0, 1},
      {L"DIMTOFL", short{1}, Drawing, 0, 1},
      {L"DIMTOH", short{0}, Drawing, 0, 1},
      {L"DIMTOL", short{0}, Drawing, 0, 1},
      {L"DIMUPT", short{0}, Drawing, 0, 1},
      {L"FIELDEVAL", short{31}, Drawing, 0, 31},
      {L"FILLMODE", short{1}, Drawing, 0, 1},
      {L"HIDETEXT", short{1}, Drawing, 0, 1},
      {L"INTERSECTIONDISPLAY", short{0}, Drawing, 0, 1},
      {L"LUNITS", short{2}, Drawing, 1, 5},
      {L"LUPREC", short{4}, Drawing, 0, 8},
      {L"LWDISPLAY", short{0}, Drawing, 0, 1},
      {L"ORTHOMODE", short{0}, Beside, 0, 1},
      {L"REGENMODE", short{1}, Beside, 0, 1},
      {L"SNAPANG", 0.0, Drawing},
      {L"UCSAXISANG", 1.5707963267948966, Profile},
  };
  return rows;
}
