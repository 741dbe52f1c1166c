#include "kstx/message_box.h"

#include "win/dialog.h"

int KxUiMessageBox(const wchar_t* text, const wchar_t* caption, UINT style) {
  return MessageBoxW(nullptr, text, caption, style);
}
