/*
 * Works out system variables afresh at each request, from a table of names and functions.
 * sessionVariable finds the row without regard to case and calls its function with the drawing;
 * without a drawing no name has a value.
 */
#include "host/kxcore/session_variables.h"

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/drawing_state.h"
#include "platform/machine/clock.h"
#include "platform/machine/machine.h"

namespace {

using Value = Variables::Value;

// The name of an open document goes before the file name in its database, which serves for
// drawings that have no document.
std::wstring fileOf(const KxDbDatabase& drawing) {
  const Document* document = Host::current().documents.find(&drawing);
  return document ? document->name : std::wstring(drawing.getFilename().view());
}

// "C:\a\b.dwg" gives 5, which splits it into "C:\a\" and "b.dwg". Without a separator npos + 1
// wraps to 0, so the prefix is empty and the name is everything.
std::size_t nameStart(const std::wstring& file) { return file.find_last_of(L"\\/") + 1; }

// In days since noon of the first day of 4713 before our era.
double julianDate() {
  // Julian days change at noon, hence the half for midnight: 43'200 seconds after the start of
  // 1970 give 2'440'588.
  constexpr double kSecondsInDay = 86'400, kStartOf1970 = 2'440'587.5;
  return kStartOf1970 + static_cast<double>(Machine::current().clock.date()) / kSecondsInDay;
}

// One row makes a variable known to both the lookup and the list of names. The functions capture
// nothing, so they fit a plain pointer.
const struct {
  const wchar_t* name;
  Value (*get)(const KxDbDatabase& drawing);
} kComputed[] = {
    {L"DATE", [](const KxDbDatabase&) -> Value { return julianDate(); }},
    {L"DBMOD",
     [](const KxDbDatabase& drawing) -> Value { return static_cast<short>(kxdbGetDbmod(&drawing)); }},
    {L"DWGNAME",
     [](const KxDbDatabase& drawing) -> Value {
       const std::wstring file = fileOf(drawing);
       return file.substr(nameStart(file));
     }},
    {L"DWGPREFIX",
     [](const KxDbDatabase& drawing) -> Value {
       const std::wstring file = fileOf(drawing);
       return file.substr(0, nameStart(file));
     }},
    {L"LOGINNAME", [](const KxDbDatabase&) -> Value { return Host::current().loginName; }},
    {L"UNDOCTL",
     [](const KxDbDatabase& drawing) -> Value {
       return static_cast<short>(drawing.state().journal.control());
     }},
};

}  // namespace

std::optional<Value> sessionVariable(std::wstring_view name, const KxDbDatabase* drawing) {
  for (const auto& row : kComputed)
    if (drawing && text::equalNoCase(row.name, name)) return row.get(*drawing);
  return std::nullopt;
}

std::vector<std::wstring> sessionVariableNames() {
  std::vector<std::wstring> names;
  for (const auto& row : kComputed) names.emplace_back(row.name);
  return names;
}
