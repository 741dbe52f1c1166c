/*
 * Keeps the number of the color scheme in the profile and gives it out as the style of the
 * application's look. Notices and a look that is set go into the log of calls and nowhere else.
 */
#include "host/frame/color_scheme.h"

#include "host/host.h"
#include "host/kxcore/system.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"

CVrColorScheme::~CVrColorScheme() = default;

int ColorScheme::currentScheme() const {
  // The dark scheme stands where the profile has no number.
  int scheme = darkScheme();
  Host::current().system.profileValues.readInt(L"General", L"ColorScheme", scheme);
  return scheme;
}

void ColorScheme::setCurrentScheme(int scheme) {
  Host::current().system.profileValues.writeInt(L"General", L"ColorScheme", scheme);
}

void ColorScheme::notify(int notice) {
  Machine::current().calls.add(L"CVrColorScheme::notify", L"%d", notice);
}

bool kxuiGetAppLook(KxUiAppLook& look) {
  // Filled in even when the answer is false.
  look.style = Host::current().part<ColorScheme>().currentScheme();
  return Machine::current().calls.answer(L"kxuiGetAppLook", 0) != 0;
}

void kxuiSetAppLook(const KxUiAppLook& look) {
  // The profile stays as it is, so kxuiGetAppLook() goes on giving the scheme and not this style.
  Machine::current().calls.add(L"kxuiSetAppLook", L"%d", look.style);
}
