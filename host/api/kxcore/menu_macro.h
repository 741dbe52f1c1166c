#pragma once

// Types a text as a menu item does, behind what was sent before. "^C" cancels what runs, blanks end a word,
// line breaks and ";" a line. Only prompts take it: dialogs and texts that are edited keep it waiting.
void kxedMenuMacro(const wchar_t* text, bool echo, bool immediately);

// Types a text on the command line in the same way, but not before no command runs. Nothing in it is special.
void kxedSendCommand(const wchar_t* text);

// Whether a person answers, and not a script or a program.
bool kxedIsDialogInteractive();
