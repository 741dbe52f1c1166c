/*
 * Takes the background colour of the host's current display context and turns it from a screen
 * colour into an entity colour.
 */
#include "access/view_background.h"

#include "kxcore/environment_colors.h"
#include "kxcore/system.h"
#include "kxdb/screen_color.h"

KxCmEntityColor viewBackgroundColor() {
  const CVrEnvironmentColors* colors = CVrSystem::instance()->vrEnvironmentColors();
  return colorFromScreen(colors->backgroundColor(colors->currentContext()));
}
