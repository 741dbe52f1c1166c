/*
 * The UCS command: a point moves the origin, a keyword turns the system, goes back or returns to
 * the world, and so does Enter for the last. Moves and turns go through change, which builds on
 * the present system.
 */
#include "host/commands/ucs_command.h"

#include "host/commands/own_commands.h"
#include "host/kxcore/complain.h"
#include "kxbase/status.h"
#include "kxcore/prompts.h"
#include "kxcore/ucs.h"

namespace {

constexpr struct {
  const wchar_t* keyword;
  KxGeVector3d axis;
} kAxes[] = {{L"X", {1, 0, 0}}, {L"Y", {0, 1, 0}}, {L"Z", {0, 0, 1}}};

// Multiplied on the right, so the change is meant along the user's own axes. In a system turned 90
// degrees about Z, a new origin of (5, 0, 0) lies at (0, 5, 0) from the old one in the world.
void change(const KxGeMatrix3d& inUcs) {
  KxGeMatrix3d ucsToWorld;
  if (kxedGetCurrentUCS(ucsToWorld) == RTNORM) kxedSetCurrentUCS(ucsToWorld * inUcs);
}

// A word that names no axis does nothing, which lets ucs pass on whatever was chosen, even an
// empty choice.
void turn(const KxString& name) {
  double angle = 0;
  for (const auto& [keyword, axis] : kAxes)
    if (name == keyword && kxedGetAngle(nullptr, L"Specify rotation angle: ", angle) == RTNORM)
      change(KxGeMatrix3d::rotation(angle, axis));
}

// He may have set the present one again.
void goBack() {
  KxGeMatrix3d before, now;
  kxedGetCurrentUCS(before);
  do {
    if (kxedRestorePreviousUCS() != RTNORM) {
      kxutComplain(L"There is no earlier coordinate system.\n");
      return;
    }
    kxedGetCurrentUCS(now);
  } while (now == before);
}

void ucs() {
  KxGePoint3d origin;
  KxString choice;
  kxedInitGet(0, L"World Previous X Y Z");
  const int status = kxedGetPoint(nullptr, L"Specify new origin or [World/Previous/X/Y/Z] <World>: ", origin);
  if (status == RTNORM) change(KxGeMatrix3d::translation(origin.asVector()));
  if (status == RTKWORD) kxedGetInput(choice);
  if (status == RTNONE || choice == L"World") kxedSetCurrentUCS({});
  if (choice == L"Previous") goBack();
  turn(choice);
}

}  // namespace

void addUcsCommand(Commands& commands) { addOwnCommands(commands, {{L"UCS", ucs}}); }
