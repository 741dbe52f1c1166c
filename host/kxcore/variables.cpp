/*
 * Finds, checks and stores system variables for the host and for the kxed functions. The
 * constructor indexes the static rows by name; get() reads a row's value from the drawing, profile
 * or session, and asks the session, drawing and view functions for what the rows do not hold.
 * set() checks type and limits, stores by the same division and then tells the editor's reactors.
 * The kxed functions turn result buffers into variants and back, using the present value as the
 * sample of the type wanted.
 */
#include "host/kxcore/variables.h"

#include <cmath>
#include <limits>

#include "host/host.h"
#include "host/kxcore/complain.h"
#include "host/kxcore/drawing_variables.h"
#include "host/kxcore/editor.h"
#include "host/kxcore/kept_variables.h"
#include "host/kxcore/session_variables.h"
#include "host/kxcore/variable_tables/variable_tables.h"
#include "host/kxcore/working_drawing.h"
#include "host/kxdb/named_objects.h"
#include "host/view/view_variables.h"
#include "kxbase/status.h"
#include "kxbase/string.h"
#include "kxcore/variables.h"
#include "kxdb/services.h"
#include "strings/format.h"

namespace {

using Value = Variables::Value;

struct ToResult {
  KxResBuf& result;
  void operator()(short value) const {
    result.type = RTSHORT;
    result.integer = value;
  }
  void operator()(int value) const {
    result.type = RTLONG;
    result.integer = value;
  }
  void operator()(double value) const {
    result.type = RTREAL;
    result.real = value;
  }
  void operator()(const std::wstring& value) const {
    result.type = RTSTR;
    // The result gets its own string, because value belongs to a variant that ends with
    // kxedGetVarEx.
    result.text = kxutNewString(value.c_str());
  }
  void operator()(const KxGePoint3d& value) const {
    result.type = RT3DPOINT;
    result.point = value;
  }
};

// An integer becomes one of the type that is wanted, if it can.
std::optional<Value> fromResult(const KxResBuf& value, const Value& sample) {
  switch (value.type) {
    case RTSHORT:
    case RTLONG:
      if (std::holds_alternative<int>(sample)) return value.integer;
      // The cast changes numbers that do not fit: 40000 becomes -25536, the two differ, and
      // nothing is returned.
      if (value.integer != static_cast<short>(value.integer)) return std::nullopt;
      return static_cast<short>(value.integer);
    case RTREAL:
    case RTANG:
    case RTORINT:
      // Not rounded to an integer: a real meant for a short variable such as ATTDIA stays a
      // double, and allows() refuses it by type.
      return value.real;
    case RTSTR:
      return std::wstring(value.text ? value.text : L"");
    case RTPOINT:
    case RT3DPOINT:
      return value.point;
    default:
      return std::nullopt;
  }
}

// Nothing for variables that take any value of their type, other than integers.
KxString rangeOf(const Variables& variables, const wchar_t* name, const Value& sample) {
  const VariableRow* row = variables.row(name);
  double least = row ? row->least : -kAnyNumber, most = row ? row->most : kAnyNumber;
  // An integer type narrows open limits to its own range, which makes them finite. A real with an
  // infinite limit, such as LTSCALE, gets an empty text.
  if (std::holds_alternative<short>(sample)) {
    least = std::max<double>(least, std::numeric_limits<short>::min());
    most = std::min<double>(most, std::numeric_limits<short>::max());
  } else if (std::holds_alternative<int>(sample)) {
    least = std::max<double>(least, std::numeric_limits<int>::min());
    most = std::min<double>(most, std::numeric_limits<int>::max());
  }
  return std::isfinite(least) && std::isfinite(most) ? text::format(L"%.10g_%.10g", least, most) : L"";
}

bool isInDrawing(const VariableRow& row) {
  return row.kept == VariableKept::Drawing || row.kept == VariableKept::Beside;
}

}  // namespace

bool VariableRow::allows(const Variables::Value& value) const {
  // Elsewhere rows are spared the type test, since their initial value may be left empty.
  if (kept != VariableKept::Elsewhere && value.index() != initial.index()) return false;
  return std::visit(
      [&](const auto& held) {
        // held is a const reference, and without the decay no type would count as arithmetic.
        // Texts and points pass on type alone, and NaN fails the comparison.
        if constexpr (std::is_arithmetic_v<std::decay_t<decltype(held)>>)
          return held >= least && held <= most;
        else
          return true;
      },
      value);
}

Variables::Variables() {
  // The map holds pointers into the static tables, and session_ uses the same addresses as keys.
  for (const auto& table : variableTables())
    for (const VariableRow& row : table) rows_.emplace(row.name, &row);
}

const VariableRow* Variables::row(std::wstring_view name) const {
  const auto found = rows_.find(name);
  return found == rows_.end() ? nullptr : found->second;
}

bool Variables::isBesideChanges(std::wstring_view name) const {
  const VariableRow* found = row(name);
  return found && found->kept == VariableKept::Beside;
}

std::vector<Value> Variables::besideChanges(const KxDbDatabase& drawing) const {
  std::vector<Value> values;
  for (const auto& [name, row] : rows_)
    if (row->kept == VariableKept::Beside) values.push_back(kept(*row, &drawing));
  return values;
}

// A drawing variable reads as its initial value when no drawing is given or the drawing stores
// none. A Profile row without a stored value falls back on session_ and then on the initial value.
Value Variables::kept(const VariableRow& row, const KxDbDatabase* drawing) const {
  std::optional<Value> value;
  if (isInDrawing(row)) return drawing ? valueInDrawing(row, *drawing).value_or(row.initial) : row.initial;
  if (row.kept == VariableKept::Profile) value = valueInProfile(row);
  const auto found = session_.find(&row);
  return value ? *value : found == session_.end() ? row.initial : found->second;
}

bool Variables::keep(const VariableRow& row, const Value& wanted, KxDbDatabase* drawing) {
  Value value = wanted;
  // Runs first so that the comparison below sees the stored form: an empty DIMLAYER becomes ".",
  // equals the initial value and needs no write if that is still in force. std::get relies on
  // set() having checked the type.
  if (row.keptText) {
    const auto text = row.keptText(std::get<std::wstring>(wanted));
    if (!text) return false;
    value = *text;
  }
  // An unchanged value counts as success without a write, even for a drawing variable while no
  // drawing is open.
  if (kept(row, drawing) == value) return true;
  if (isInDrawing(row) && drawing) return keepInDrawing(row, value, *drawing);
  if (isInDrawing(row)) {
    kxutComplain(L"%s belongs to drawings, and none is open. It stays as it is.\n", row.name);
    return false;
  }
  if (row.kept == VariableKept::Profile)
    keepInProfile(row, value);
  else
    session_[&row] = value;
  return true;
}

std::optional<Value> Variables::get(std::wstring_view name) const { return get(name, workingDrawing()); }

std::optional<Value> Variables::get(std::wstring_view name, const KxDbDatabase* drawing) const {
  if (const VariableRow* found = row(name); found && found->kept != VariableKept::Elsewhere)
    return kept(*found, drawing);
  if (const auto value = sessionVariable(name, drawing)) return value;
  if (drawing)
    if (const auto value = drawingVariable(*drawing, name)) return value;
  return viewVariable(name);
}

std::vector<KxDbObjectId> Variables::namedObjects(const KxDbDatabase& drawing) const {
  std::vector<KxDbObjectId> named;
  for (const auto& [name, row] : rows_) {
    if (!row->namedIn) continue;
    // namedIn belongs on text rows only, as std::get throws on another type. Names without a
    // record are skipped, and a record named by two variables is listed twice.
    const KxDbObjectId id =
        recordNamed(drawing, row->namedIn(), std::get<std::wstring>(kept(*row, &drawing)));
    if (!id.isNull()) named.push_back(id);
  }
  return named;
}

std::vector<std::wstring> Variables::names() const {
  std::set<std::wstring, text::LessNoCase> names;
  for (const auto& [name, row] : rows_) names.insert(name);
  for (const auto& others : {sessionVariableNames(), drawingVariableNames(), viewVariableNames()})
    names.insert(others.begin(), others.end());
  return {names.begin(), names.end()};
}

// The name must be known and hold a short: an empty optional must not be dereferenced, and an int
// makes std::get throw.
short Variables::integer(std::wstring_view name) const { return std::get<short>(*get(name)); }

bool Variables::set(std::wstring_view name, const Value& value) { return set(name, value, workingDrawing()); }

bool Variables::set(std::wstring_view name, const Value& value, KxDbDatabase* drawing) {
  const VariableRow* limits = row(name);
  // Empty means that nobody has taken the name yet, false that the value was refused, true that it
  // was kept. LWDISPLAY set to short 2 exceeds its limit of 1, so done is false, the later setters
  // are skipped and the reactors hear of the failure. If done is still empty at the end, they are
  // not told.
  std::optional<bool> done;
  if (limits && !limits->allows(value))
    done = false;
  else if (limits && limits->kept != VariableKept::Elsewhere)
    done = keep(*limits, value, drawing);
  if (!done && drawing) done = setDrawingVariable(*drawing, name, value);
  if (!done) done = setViewVariable(name, value);
  if (!done) return false;
  const std::wstring systemName = text::upper(name);
  Host::current().editor.reactors.walk(
      [&](KxEditorReactor* reactor) { reactor->systemVariableChanged(systemName.c_str(), *done); });
  return *done;
}

int kxedGetVar(const wchar_t* name, KxResBuf* result) { return kxedGetVarEx(name, result, workingDrawing()); }

int kxedGetVarEx(const wchar_t* name, KxResBuf* result, KxDbDatabase* database) {
  const Variables& variables = Host::current().variables;
  const auto value = name && result ? variables.get(name, database) : std::nullopt;
  if (!value || variables.unreadable.contains(name)) return RTERROR;
  std::visit(ToResult{*result}, *value);
  // Comes after the visit, which sets type from the variant: CHAMFERD goes from RTREAL to RTORINT.
  if (const VariableRow* row = variables.row(name); row && row->type) result->type = row->type;
  return RTNORM;
}

int kxedGetVarEx(KxDbDatabase* database, const wchar_t* name, KxResBuf* result) {
  return kxedGetVarEx(name, result, database);
}

int kxedSetVar(const wchar_t* name, const KxResBuf* value) { return kxedSetVarEx(name, value, nullptr, 0); }

int kxedSetVarEx(const wchar_t* name, const KxResBuf* value, KxString* refusal, int options) {
  return kxedSetVarEx(workingDrawing(), name, value, refusal, options != 0);
}

int kxedSetVarEx(KxDbDatabase* database, const wchar_t* name, const KxResBuf* value, KxString* refusal,
                 bool) {
  // Stays empty for unknown and read-only names; only a value that is not accepted can bring a
  // range, such as "0_1" for ATTDIA.
  if (refusal) *refusal = L"";
  Variables& variables = Host::current().variables;
  const auto present = name && value ? variables.get(name, database) : std::nullopt;
  if (!present || vrdbIsReadOnlySysvar(name)) return RTERROR;
  const auto wanted = fromResult(*value, *present);
  if (wanted && variables.set(name, *wanted, database)) return RTNORM;
  if (refusal) *refusal = rangeOf(variables, name, *present);
  return RTERROR;
}

// Variables listed as unreadable count as present here, though kxedGetVarEx fails on them.
bool kxedHasVar(const wchar_t* name) { return name && Host::current().variables.get(name); }

bool kxedGetLastVar(KxString& name, bool& isNamedByHost) {
  Variables& variables = Host::current().variables;
  name = variables.last;
  // Reading clears the flag, so a second call gives the same name with isNamedByHost false.
  isNamedByHost = std::exchange(variables.isLastTyped, false);
  return !name.isEmpty();
}

void kxedSetLastVar(const wchar_t* name, bool isNamedByHost) {
  Variables& variables = Host::current().variables;
  // A null name empties last, and kxedGetLastVar then returns false.
  variables.last = text::upper(name ? name : L"");
  variables.isLastTyped = isNamedByHost;
}

void kxDbSetLASTPOINT(KxDbDatabase* drawing, const KxGePoint3d& point) {
  // Goes past Variables::set(), so the walk over the reactors there does not run.
  if (drawing) setDrawingVariable(*drawing, L"LASTPOINT", point);
}

bool vrdbIsReadOnlySysvar(const wchar_t* name) {
  // Null and unknown names do not count as read-only.
  const VariableRow* row = name ? Host::current().variables.row(name) : nullptr;
  return row && row->isReadOnly;
}
