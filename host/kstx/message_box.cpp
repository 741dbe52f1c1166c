#include "kstx/message_box.h"

#include "win/dialog.h"
#include "win/window.h"

// Also keeps the user from the dialog that asks.
int KxUiMessageBox(const wchar_t* text, const wchar_t* caption, UINT style) {
  return MessageBoxW(GetActiveWindow(), text, caption, style);
}
