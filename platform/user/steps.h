#pragma once

#include <functional>
#include <string>

#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "win/window.h"

// What a user's step does in a dialog: "!set ID text", "!click ID", "!click ID x y", "!dblclick ID", "!rclick
// ID", "!check ID",
// "!drop ID files", "!tip ID", "!focus ID", "!tab", "!esc", "!close", Enter or typed text. None when it can't
// be done. A control is named by its number, or by "ok", "cancel" and their like.
std::function<void()> dialogAction(HWND dialog, const Step& step);

// The dialog as the user sees it: its caption and a line for each control that is visible.
std::wstring dialogLook(HWND dialog);

// Lets the user work with a dialog until it is over, and shows it to him whenever it has changed. Answers
// false when he does something else.
bool useDialog(HWND dialog, Channel channel, const std::function<bool()>& isOver);
