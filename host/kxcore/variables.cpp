#include "host/kxcore/variables.h"

#include "host/host.h"
#include "host/kxcore/drawing_variables.h"
#include "host/kxcore/editor.h"
#include "host/kxcore/session_variables.h"
#include "host/view/view_variables.h"
#include "kxbase/status.h"
#include "kxbase/string.h"
#include "kxcore/variables.h"
#include "kxdb/services.h"

namespace {

struct Row {
  const wchar_t* name;
  Variables::Value initial;
};

const Row kTable[] = {
    {L"ANGDIR", short{0}},
    {L"APERTURE", short{10}},
    {L"AUDITCTL", short{0}},
    {L"AUNITS", short{0}},
    {L"AUPREC", short{0}},
    {L"AUTOSNAP", short{63}},
    {L"CMDACTIVE", short{0}},
    {L"CMDDIALOG", short{0}},
    {L"CMDECHO", short{1}},
    {L"CMDNAMES", std::wstring()},
    {L"DYNMODE", short{3}},
    {L"ERRNO", short{0}},
    {L"FILEDIA", short{1}},
    {L"FONTALT", std::wstring(L"simplex.shx")},
    {L"INPUTHISTORYMODE", short{3}},
    {L"LASTPOINT", KxGePoint3d()},
    {L"LOGFILEMODE", short{0}},
    {L"LUNITS", short{2}},
    {L"LUPREC", short{4}},
    {L"MAGFACT", short{2}},
    {L"MAGFADE", short{0}},
    {L"MAGMODE", short{0}},
    {L"MAGSIZE", short{1}},
    {L"ORTHOMODE", short{0}},
    {L"OSMODE", short{4133}},
    {L"REGENMODE", short{1}},
    {L"SAVETIME", short{10}},
    {L"SDI", short{0}},
    {L"UCSNAME", std::wstring()},
    {L"VPMAXIMIZEDSTATE", short{0}},
    {L"ZOOMWHEEL", short{0}},
    {L"NCMODE", short{1}},
    {L"NAVVCUBEDISPLAY", short{3}},
    {L"BLOCKEDITOR", short{0}},
    {L"COMPASS", short{0}},
    {L"GRIDMODE", short{0}},
    {L"UCSICON", short{3}},
    {L"ANGBASE", 0.0},
    {L"EXPERT", short{0}},
    {L"EXTNAMES", short{1}},
    {L"TEXTROTATE", 0.0},
    {L"TSPACETYPE", short{1}},
    {L"TSPACEFAC", 1.0},
    {L"TEXTJUSTIFY", std::wstring()},
    {L"MTEXTCOLUMN", short{2}},
    {L"MTJIGSTRING", std::wstring(L"abc")},
    {L"ATTIPE", short{0}},
    {L"PICKFIRST", short{1}},
    {L"MTEXTAUTOSTACK", short{1}},
    {L"MTEXTED", std::wstring()},
    {L"MTEXTEDENCODINGTYPE", short{0}},
    {L"MTEXTFIXED", short{2}},
    {L"MTEXTTOOLBAR", short{2}},
    {L"TEXTED", short{2}},
    {L"TEXTEDITOR", short{0}},
    {L"TSTACKALIGN", short{1}},
    {L"TSTACKSIZE", short{70}},
    {L"PICKBOX", short{3}},
    {L"DIMJOGANG", 0.7853981633974483},
    {L"GFANG", 0.0},
    {L"HPANG", 0.0},
    {L"LASTANGLE", 0.0},
    {L"POLARANG", 1.5707963267948966},
    {L"SNAPANG", 0.0},
    {L"UCSAXISANG", 1.5707963267948966},
    {L"DIMALT", short{0}},
    {L"DIMASO", short{1}},
    {L"DIMLIM", short{0}},
    {L"DIMSD1", short{0}},
    {L"DIMSD2", short{0}},
    {L"DIMSE1", short{0}},
    {L"DIMSE2", short{0}},
    {L"DIMSHO", short{1}},
    {L"DIMSOXD", short{0}},
    {L"DIMTIH", short{0}},
    {L"DIMTIX", short{0}},
    {L"DIMTOFL", short{1}},
    {L"DIMTOH", short{0}},
    {L"DIMTOL", short{0}},
    {L"DIMUPT", short{0}},
    {L"HIDETEXT", short{1}},
    {L"INTERSECTIONDISPLAY", short{0}},
    {L"LWDISPLAY", short{0}},
    {L"WMFBKGND", short{0}},
    {L"WMFFOREGND", short{0}},
};

struct ToResult {
  KxResBuf& result;
  void operator()(short value) const {
    result.type = RTSHORT;
    result.integer = value;
  }
  void operator()(double value) const {
    result.type = RTREAL;
    result.real = value;
  }
  void operator()(const std::wstring& value) const {
    result.type = RTSTR;
    result.text = kxutNewString(value.c_str());
  }
  void operator()(const KxGePoint3d& value) const {
    result.type = RT3DPOINT;
    result.point = value;
  }
};

std::optional<Variables::Value> fromResult(const KxResBuf& value) {
  switch (value.type) {
    case RTSHORT:
    case RTLONG:
      if (value.integer != static_cast<short>(value.integer)) return std::nullopt;
      return static_cast<short>(value.integer);
    case RTREAL:
    case RTANG:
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

}  // namespace

Variables::Variables() {
  for (const Row& row : kTable) values_.emplace(row.name, row.initial);
}

std::optional<Variables::Value> Variables::get(std::wstring_view name) const {
  return get(name, kxdbHostApplicationServices()->workingDatabase());
}

std::optional<Variables::Value> Variables::get(std::wstring_view name, const KxDbDatabase* drawing) const {
  if (const auto value = sessionVariable(name, drawing)) return value;
  if (drawing)
    if (const auto value = drawingVariable(*drawing, name)) return value;
  if (const auto value = viewVariable(name)) return value;
  const auto found = values_.find(name);
  return found == values_.end() ? std::nullopt : std::optional(found->second);
}

std::vector<std::wstring> Variables::names() const {
  std::set<std::wstring, text::LessNoCase> names;
  for (const auto& [name, value] : values_) names.insert(name);
  for (const auto& others : {sessionVariableNames(), drawingVariableNames(), viewVariableNames()})
    names.insert(others.begin(), others.end());
  return {names.begin(), names.end()};
}

short Variables::integer(std::wstring_view name) const { return std::get<short>(values_.find(name)->second); }

bool Variables::set(std::wstring_view name, const Value& value) {
  KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  std::optional<bool> done = drawing ? setDrawingVariable(*drawing, name, value) : std::nullopt;
  if (!done) done = setViewVariable(name, value);
  if (const auto found = values_.find(name); !done && found != values_.end()) {
    done = found->second.index() == value.index();
    if (*done) found->second = value;
  }
  if (!done) return false;
  const std::wstring systemName = text::upper(name);
  Host::current().editor.reactors.walk(
      [&](KxEditorReactor* reactor) { reactor->systemVariableChanged(systemName.c_str(), *done); });
  return *done;
}

int kxedGetVar(const wchar_t* name, KxResBuf* result) {
  return kxedGetVarEx(name, result, kxdbHostApplicationServices()->workingDatabase());
}

int kxedGetVarEx(const wchar_t* name, KxResBuf* result, KxDbDatabase* database) {
  const Variables& variables = Host::current().variables;
  const auto value = name && result ? variables.get(name, database) : std::nullopt;
  if (!value || variables.unreadable.contains(name)) return RTERROR;
  std::visit(ToResult{*result}, *value);
  return RTNORM;
}

int kxedSetVar(const wchar_t* name, const KxResBuf* value) {
  const auto wanted = name && value ? fromResult(*value) : std::nullopt;
  return wanted && Host::current().variables.set(name, *wanted) ? RTNORM : RTERROR;
}
