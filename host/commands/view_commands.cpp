#include "host/commands/view_commands.h"

#include "host/host.h"
#include "kxbase/status.h"
#include "kxcore/prompts.h"
#include "kxcore/zoom.h"

namespace {

// Looks at the same target from another side.
void view() {
  static constexpr struct {
    const wchar_t* name;
    KxGeVector3d from;
  } kSides[] = {{L"TOP", {0, 0, 1}},     {L"BOTTOM", {0, 0, -1}}, {L"FRONT", {0, -1, 0}},
                {L"BACK", {0, 1, 0}},    {L"LEFT", {-1, 0, 0}},   {L"RIGHT", {1, 0, 0}},
                {L"SWISO", {-1, -1, 1}}, {L"SEISO", {1, -1, 1}},  {L"NEISO", {1, 1, 1}},
                {L"NWISO", {-1, 1, 1}}};
  IKstxDrawingSurface* surface = kxedGetCurDrawingSurface();
  if (!surface) return;
  KxString side;
  kxedInitGet(RSG_NONULL, L"TOP BOTTOM FRONT BACK LEFT RIGHT SWISO SEISO NEISO NWISO");
  if (kxedGetKword(L"Enter the side to look from: ", side) != RTNORM) return;
  Camera camera(*surface->gsView());
  for (const auto& known : kSides) {
    if (side != known.name) continue;
    const double distance = camera.position.distanceTo(camera.target);
    camera.position = camera.target + known.from.normal() * distance;
    camera.up = known.from.x == 0 && known.from.y == 0 ? KxGeVector3d::kYAxis : KxGeVector3d::kZAxis;
  }
  camera.applyTo(*surface->gsView());
  vrPropagateActiveViewChanges(surface, kxdbHostApplicationServices()->workingDatabase(), false, 0, true,
                               false, nullptr);
}

void ucsIcon() {
  constexpr short kShown = 1;
  KxString state;
  kxedInitGet(RSG_NONULL, L"ON OFF");
  if (kxedGetKword(L"Enter an option [ON/OFF]: ", state) != RTNORM) return;
  Variables& variables = Host::current().variables;
  const int rest = variables.integer(L"UCSICON") & ~kShown;
  variables.set(L"UCSICON", static_cast<short>(state == L"ON" ? rest | kShown : rest));
}

void gridMode() {
  int mode = 0;
  if (kxedGetIntInRange(L"Enter new value for GRIDMODE: ", 0, 1, mode) == RTNORM)
    Host::current().variables.set(L"GRIDMODE", static_cast<short>(mode));
}

}  // namespace

void addViewCommands(Commands& commands) {
  const struct {
    const wchar_t* name;
    KxCommandHandler handler;
  } own[] = {{L"-VIEW", view}, {L"UCSICON", ucsIcon}, {L"GRIDMODE", gridMode}};
  for (const auto& command : own)
    commands.addCommand(L"HOST", command.name, command.name, 0, command.handler, nullptr);
}
