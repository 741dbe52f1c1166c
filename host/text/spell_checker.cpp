#include "host/text/spell_checker.h"

#include "kxcore/spell_checker.h"
#include "platform/machine/machine.h"

namespace {

class SpellChecker final : public CVrSpellChecker {
 public:
  void showOptions(bool settings) override {
    Machine::current().calls.add(L"SpellChecker.showOptions", L"%s",
                                 settings ? L"settings" : L"dictionaries");
  }
};

}  // namespace

CVrUnknown& spellChecker() {
  static SpellChecker checker;
  return checker;
}
