#include "kstx/message_box.h"

#include <string>

#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "win/dialog.h"
#include "win/window.h"

// Also keeps the user from the dialog that asks. What leaves him no choice is a complaint, unless it says
// otherwise.
int KxUiMessageBox(const wchar_t* text, const wchar_t* caption, UINT style) {
  constexpr UINT kButtons = 0xF;
  if ((style & kButtons) == MB_OK && !(style & MB_ICONINFORMATION)) Machine::current().user.hasFailed = true;
  return MessageBoxW(GetActiveWindow(), text, caption, style);
}

int KxUiMessageBox2(const wchar_t* caption, const wchar_t* mainText, const wchar_t* details, UINT style) {
  return KxUiMessageBox((std::wstring(mainText) + L"\n\n" + details).c_str(), caption, style);
}
