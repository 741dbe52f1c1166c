/*
 * Turns the key steps for Esc and Enter into the plain answers of those names, unless the focus is
 * on a control that accepts typing.
 */
#include "platform/user/wait.h"

#include "platform/controls/control.h"
#include "platform/machine/machine.h"
#include "platform/machine/windows.h"
#include "win/window.h"

bool hasFieldWithFocus() {
  const auto focus = Machine::current().windows.find(GetFocus());
  return focus && focus->control && focus->control->action(L"type", L"");
}

Step asAnswer(const Step& step) {
  const bool isEither = step.verb == L"key" && (step.argument == L"esc" || step.argument == L"enter");
  return isEither && !hasFieldWithFocus() ? Step{step.argument} : step;
}
