/*
 * Turns the text of a menu macro into input as if the user had sent it: ";" becomes a line end,
 * "^C" a cancel, and other characters behind "^" are dropped with it. Also sends plain command
 * text and tells whether a command should show its dialog.
 */
#include "kxcore/menu_macro.h"

#include <string>
#include <utility>

#include "host/host.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/dialog_wish.h"
#include "host/kxcore/variables.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"

// What is sent while no command runs starts one. It must not answer another that the user has typed ahead.
void kxedMenuMacro(const wchar_t* text, bool, bool) {
  SentText& sent = Machine::current().user.sent;
  const bool startsCommand = !Host::current().commandLine.isCommandActive();
  std::wstring typed;
  for (std::wstring_view rest = text ? text : L""; !rest.empty(); rest.remove_prefix(1)) {
    // A "^" at the very end has nothing behind it and stays ordinary text.
    const bool isControl = rest.front() == L'^' && rest.size() > 1;
    if (!isControl) {
      typed += rest.front() == L';' ? L'\n' : rest.front();
      continue;
    }
    rest.remove_prefix(1);
    if (rest.front() != L'C' && rest.front() != L'c') continue;  // others change only what is shown
    // What was gathered goes out before the cancel, to keep the order. "^C^CLINE;" thus sends two
    // cancels, then "LINE" and a line end.
    sent.add(std::exchange(typed, {}), startsCommand);
    sent.addCancel();
  }
  sent.add(typed, startsCommand);
}

void kxedSendCommand(const wchar_t* text) { Machine::current().user.sent.add(text ? text : L"", true); }

bool kxedIsDialogInteractive() {
  // The bits of StartedBy::User are taken out, so that a command of the user doesn't count as
  // started by something else.
  constexpr int kOthers = (static_cast<int>(StartedBy::Script) | static_cast<int>(StartedBy::Lisp) |
                           static_cast<int>(StartedBy::Application)) &
                          ~static_cast<int>(StartedBy::User);
  const Variables& variables = Host::current().variables;
  return DialogWish::isGranted(variables) || !(variables.integer(L"CMDACTIVE") & kOthers);
}
