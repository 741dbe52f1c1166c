#include "kxcore/menu_macro.h"

#include "host/host.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/dialog_wish.h"
#include "host/kxcore/variables.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"

void kxedMenuMacro(const wchar_t* text, bool, bool) {
  constexpr std::wstring_view kCancel = L"^C";
  Host& host = Host::current();
  std::wstring_view rest = text ? text : L"";
  for (; rest.starts_with(kCancel); rest.remove_prefix(kCancel.size())) host.commandLine.cancelCommand();
  if (!rest.empty()) host.machine.user.doesNext(rest);
}

bool kxedIsDialogInteractive() {
  constexpr int kOthers = (static_cast<int>(StartedBy::Script) | static_cast<int>(StartedBy::Lisp) |
                           static_cast<int>(StartedBy::Application)) &
                          ~static_cast<int>(StartedBy::User);
  const Variables& variables = Host::current().variables;
  return DialogWish::isGranted(variables) || !(variables.integer(L"CMDACTIVE") & kOthers);
}
