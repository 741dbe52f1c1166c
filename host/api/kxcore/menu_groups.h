#pragma once

#include "kxbase/string.h"

// Groups of menus and toolbars, each from a customisation file.

// Answers the group's name, or nothing when the file can't be read or its group is loaded already; then
// nothing changes, and the user is told why. A group takes the main one's place unless it comes beside the
// others.
KxString kxedLoadMenuGroup(const wchar_t* file, bool beside);
bool kxedUnloadMenuGroup(const wchar_t* group);

// Or would be, if its file could be read: then it has the name of that, with the folder.
bool kxedIsMenuGroupLoaded(const wchar_t* group);
bool kxedIsMenuFileLoaded(const wchar_t* file);
// The main one is the first. Those that can't be read come last.
int kxedMenuGroupCount();
KxString kxedMenuGroupName(int index);
