/*
 * Answers the user's input timings from the machine's settings, and keeps account in the ledger of
 * a changed caret blink time.
 */
#include "win/user_settings.h"

#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/user_settings.h"

UINT GetDoubleClickTime() { return Machine::current().settings.doubleClickTime; }
UINT GetCaretBlinkTime() { return Machine::current().settings.caretBlinkTime; }

// Whoever changes it is to give the user his own value back.
BOOL SetCaretBlinkTime(UINT milliseconds) {
  const UINT usual = UserSettings().caretBlinkTime;
  UINT& now = Machine::current().settings.caretBlinkTime;
  Ledger& ledger = Machine::current().ledger;
  // Only leaving the usual value and coming back to it count: 530 to 200 takes, 200 to 300 does
  // nothing, 300 to 530 gives back.
  if (now == usual && milliseconds != usual) ledger.take(L"caret blink time");
  if (now != usual && milliseconds == usual) ledger.give(L"caret blink time");
  now = milliseconds;
  return TRUE;
}
