/*
 * Shows one message box for each of two reasons to refuse a name; the callers do the checking.
 */
#include "view/vports/name_messages.h"

#include "access/local_message.h"
#include "kstx/message_box.h"

void showUnsupportedCharacters() {
  KxUiMessageBox(
      messageText(30039, L"名称 包含不支持的字符。\n不支持以下字符:\n          \\<>/?\":;*|,=`       "),
      nullptr, 0);
}

void showNameTooLong() { KxUiMessageBox(messageText(30071, L"名称 不能长于 255 个字符。"), nullptr, 0); }
