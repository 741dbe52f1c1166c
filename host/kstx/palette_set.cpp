#include "kstx/palette_set.h"

#include "platform/machine/call_log.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"

CKdUiPaletteSet::~CKdUiPaletteSet() = default;

void EnablePeleteSetMenuExcludeRibbon(BOOL enable) {
  Ledger& ledger = Machine::current().ledger;
  enable ? ledger.give(L"disabled palette menus") : ledger.take(L"disabled palette menus");
}

BOOL RibbonPeleteSetIsVisible() {
  return static_cast<BOOL>(Machine::current().calls.answer(L"RibbonPeleteSetIsVisible", TRUE));
}
