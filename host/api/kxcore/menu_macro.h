#pragma once

// Types a text as a menu item does. Each "^C" at its start cancels what runs; the rest follows when that has
// ended.
void kxedMenuMacro(const wchar_t* text, bool echo, bool immediately);

// Whether a person answers, and not a script or a program.
bool kxedIsDialogInteractive();
