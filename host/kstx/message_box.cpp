#include "kstx/message_box.h"

#include <string>

#include "win/dialog.h"
#include "win/window.h"

// Also keeps the user from the dialog that asks.
int KxUiMessageBox(const wchar_t* text, const wchar_t* caption, UINT style) {
  return MessageBoxW(GetActiveWindow(), text, caption, style);
}

int KxUiMessageBox2(const wchar_t* caption, const wchar_t* mainText, const wchar_t* details, UINT style) {
  return KxUiMessageBox((std::wstring(mainText) + L"\n\n" + details).c_str(), caption, style);
}
