/*
 * Keeps two wishes as bits of the variable CMDDIALOG: 1 for the next command and 2 for the one
 * that runs. A DialogWish turns the first into the second when it is made, and when it ends it
 * brings back the running bit of the command around it.
 */
#include "host/kxcore/dialog_wish.h"

#include "host/host.h"
#include "host/kxcore/variables.h"
#include "kxcore/init_dialog.h"

namespace {

constexpr const wchar_t* kName = L"CMDDIALOG";
constexpr int kOfNext = 1, kOfThis = 2;

void change(Variables& variables, int value) {
  if (variables.integer(kName) != value) variables.set(kName, static_cast<short>(value));
}

}  // namespace

DialogWish::DialogWish(Variables& variables) : variables_(variables), before_(variables.integer(kName)) {
  change(variables_, before_ & kOfNext ? kOfThis : 0);
}

// If the value was 1, the command runs with 2. Should it ask for dialogs in the next one, the
// value becomes 3, and 1 is left at the end.
DialogWish::~DialogWish() { change(variables_, (variables_.integer(kName) & kOfNext) | (before_ & kOfThis)); }

bool DialogWish::isGranted(const Variables& variables) { return variables.integer(kName) & kOfThis; }

bool kxedInitDialog(bool useDialog) {
  Variables& variables = Host::current().variables;
  const int before = variables.integer(kName);
  change(variables, useDialog ? before | kOfNext : before & ~kOfNext);
  return before != 0;
}
