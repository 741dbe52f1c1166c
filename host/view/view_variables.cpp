/*
 * Reads and sets the system variables that describe the current document's views. Each row of one
 * table pairs a name with a getter and, where the variable can be set, a setter; both work on the
 * document's SurfaceViews. The public functions look up the document and the row first, and give
 * an empty optional when either is missing.
 */
#include "host/view/view_variables.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/view/drawing_view.h"
#include "host/view/kept_view.h"
#include "kxcore/coordinates.h"
#include "kxcore/zoom.h"

namespace {

using Value = Variables::Value;

// A camera that nobody has placed stands just before its target, and most of the drawing would be behind it.
void standBack(Camera& camera) {
  constexpr double kUnplaced = 1, kExact = 1e-6, kFilmHeight = 24;
  const KxGeVector3d sight = camera.position - camera.target;
  // The distance from which the lens sees the whole field height, by similar triangles: a field of
  // 48 with a lens length of 50 gives 48 * 50 / 24 = 100.
  const double distance = camera.fieldHeight * camera.lens.length / kFilmHeight;
  // Only a camera one unit from its target is moved, and only outwards along its line of sight, so
  // a placed camera stays where it is.
  if (std::abs(sight.length() - kUnplaced) < kExact && distance > kUnplaced)
    camera.position = camera.target + sight.normal() * distance;
}

Value asPoint(const KxGeVector3d& vector) { return KxGePoint3d() + vector; }

const struct {
  const wchar_t* name;
  Value (*get)(SurfaceViews&);
  // Null for a variable that can only be read.
  bool (*set)(SurfaceViews&, const Value&);
} kTable[] = {
    {L"CVPORT", [](SurfaceViews& views) -> Value { return static_cast<short>(views.currentNumber()); },
     [](SurfaceViews& views, const Value& value) {
       const short* number = std::get_if<short>(&value);
       return number && views.activate(*number);
     }},
    {L"PERSPECTIVE",
     [](SurfaceViews& views) -> Value { return static_cast<short>(views.current().isPerspective()); },
     [](SurfaceViews& views, const Value& value) {
       const short* on = std::get_if<short>(&value);
       // On paper perspective can be switched off but not on.
       if (!on || *on < 0 || *on > 1 || (*on && views.isOnPaper())) return false;
       Camera camera(views.current());
       // Only on the change from parallel to perspective; setting 1 again must not move the
       // camera.
       if (*on && !camera.isPerspective) standBack(camera);
       camera.isPerspective = *on != 0;
       camera.applyTo(views.current());
       Document& document = *Host::current().documents.current();
       // Carries the new camera into the drawing and lets the one before it go on the history.
       vrPropagateActiveViewChanges(&document.view.surface, document.database.get(), false, 0, true, false,
                                    nullptr);
       return true;
     }},
    {L"VIEWCTR", [](SurfaceViews& views) -> Value { return kxdbWcs2Ucs(views.current().target()); }, nullptr},
    {L"VIEWDIR",
     [](SurfaceViews& views) {
       return asPoint(kxdbWcs2Ucs(views.current().position() - views.current().target()));
     },
     nullptr},
    {L"VIEWTWIST",
     [](SurfaceViews& views) -> Value {
       const double twist = twistOf(views.current());
       // Brings a negative angle into the range from 0 to a full turn: -pi/2 becomes 3pi/2.
       return twist < 0 ? twist + 2 * std::numbers::pi : twist;
     },
     nullptr},
    {L"VIEWSIZE", [](SurfaceViews& views) -> Value { return views.current().fieldHeight(); }, nullptr},
};

const auto* find(std::wstring_view name) {
  const auto* found = std::find_if(std::begin(kTable), std::end(kTable),
                                   [&](const auto& row) { return text::equalNoCase(row.name, name); });
  return found == std::end(kTable) ? nullptr : found;
}

SurfaceViews* currentViews() {
  Document* document = Host::current().documents.current();
  return document ? &document->view.surface.views : nullptr;
}

}  // namespace

std::optional<Value> viewVariable(std::wstring_view name) {
  SurfaceViews* views = currentViews();
  const auto* row = find(name);
  return views && row ? std::optional(row->get(*views)) : std::nullopt;
}

std::vector<std::wstring> viewVariableNames() {
  std::vector<std::wstring> names;
  for (const auto& row : kTable) names.emplace_back(row.name);
  return names;
}

std::optional<bool> setViewVariable(std::wstring_view name, const Value& value) {
  SurfaceViews* views = currentViews();
  const auto* row = find(name);
  if (!views || !row) return std::nullopt;
  // False means that the variable exists but refused the value or can only be read; an unknown
  // name has already given an empty optional.
  return row->set && row->set(*views, value);
}
