/*
 * Reads and writes a drawing's header variables by name, with values carried as KxDbValue. Both
 * functions expand the list KXDB_HEADER_VARIABLES into one name comparison per variable, and
 * overloading on the variable's type picks the matching toValue or fromValue. Records travel as
 * their names and colours as text, so the two sets of overloads must agree on the spelling.
 */
#include "host/kxdb/variables_by_name.h"

#include <cwchar>

#include "host/kxdb/drawings.h"
#include "kxdb/symbol_table.h"
#include "text/characters.h"

namespace {

KxDbValue toValue(bool value) { return static_cast<int>(value); }
KxDbValue toValue(double value) { return value; }
KxDbValue toValue(const KxGePoint3d& value) { return value; }
KxDbValue toValue(const KxGeVector3d& value) { return KxGePoint3d{value.x, value.y, value.z}; }
// Gives an empty string if the id doesn't lead to a live table record.
KxDbValue toValue(const KxDbObjectId& id) {
  const auto* record = liveObject<KxDbSymbolTableRecord>(id);
  return record ? record->getName() : KxString();
}
KxDbValue toValue(const KxCmColor& color) {
  if (color.isByLayer()) return KxString(L"BYLAYER");
  if (color.isByBlock()) return KxString(L"BYBLOCK");
  if (color.isByACI()) return KxString(text::format(L"%d", color.color() & 0xFFFF));
  return KxString(text::format(L"RGB:%d,%d,%d", color.red(), color.green(), color.blue()));
}

// Each answers whether the value fits, and starts from what the variable holds now.
template <typename Type>
bool fromValue(const KxDbValue& value, Type& result) {
  const auto* held = std::get_if<Type>(&value);
  if (held) result = *held;
  return held != nullptr;
}
// Accepts only the integers 0 and 1. Another number still changes result before it is refused,
// which does no harm as setHeaderVariable drops its copy then.
bool fromValue(const KxDbValue& value, bool& result) {
  const int* number = std::get_if<int>(&value);
  if (number) result = *number != 0;
  return number && (*number == 0 || *number == 1);
}
bool fromValue(const KxDbValue& value, KxGeVector3d& result) {
  const auto* tip = std::get_if<KxGePoint3d>(&value);
  if (tip) result = tip->asVector();
  return tip != nullptr;
}
// The name alone doesn't say which table to search, so the table is taken from the owner of the
// record that the variable refers to now. Without such a live record the value is refused.
bool fromValue(const KxDbValue& value, KxDbObjectId& result) {
  const auto* name = std::get_if<KxString>(&value);
  const auto* present = liveObject<KxDbSymbolTableRecord>(result);
  const auto* table = present ? liveObject<KxDbSymbolTable>(present->ownerId()) : nullptr;
  return name && table && table->getIdAt(*name, result) == Kstx::eOk;
}
bool fromValue(const KxDbValue& value, KxCmColor& result) {
  const auto* typed = std::get_if<KxString>(&value);
  if (!typed) return false;
  int parts[3] = {-1, -1, -1};
  wchar_t more = 0;
  if (typed->compareNoCase(L"BYLAYER") == 0) {
    result = KxCmEntityColor::kByLayer;
  } else if (typed->compareNoCase(L"BYBLOCK") == 0) {
    result = KxCmEntityColor::kByBlock;
  } else if (std::swscanf(*typed, L"RGB:%3d,%3d,%3d%lc", &parts[0], &parts[1], &parts[2], &more) == 3) {
    for (const int part : parts)
      if (part < 0 || part > 255) return false;
    result = KxCmColor();
    result.setRGB(static_cast<std::uint8_t>(parts[0]), static_cast<std::uint8_t>(parts[1]),
                  static_cast<std::uint8_t>(parts[2]));
  } else if (std::swscanf(*typed, L"%3d%lc", &parts[0], &more) == 1 && parts[0] >= 1 && parts[0] <= 255) {
    result = KxCmColor(KxCmEntityColor::kByACI, static_cast<std::uint32_t>(parts[0]));
  } else {
    return false;
  }
  return true;
}

}  // namespace

std::optional<KxDbValue> headerVariable(const KxDbDatabase& database, std::wstring_view name) {
#define KXDB_GET(Type, variable, setter, initial) \
  if (text::equalNoCase(name, L## #variable)) return toValue(database.variable());
  KXDB_HEADER_VARIABLES(KXDB_GET, KXDB_NOTHING)
#undef KXDB_GET
  return std::nullopt;
}

Kstx::ErrorStatus setHeaderVariable(KxDbDatabase& database, std::wstring_view name, const KxDbValue& value) {
#define KXDB_SET(Type, variable, setter, initial)                                    \
  if (text::equalNoCase(name, L## #variable)) {                                      \
    KxDbFieldValue<Type> wanted = database.variable();                               \
    return fromValue(value, wanted) ? database.setter(wanted) : Kstx::eInvalidInput; \
  }
  KXDB_HEADER_VARIABLES(KXDB_SET, KXDB_NOTHING)
#undef KXDB_SET
  return Kstx::eKeyNotFound;
}
