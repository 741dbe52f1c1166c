#pragma once

#include "session/vba/projects.h"

// What stands behind a project's and a module's name. Empty when that can't name a macro.
KxString newMacroName(std::wstring_view typed);

// Makes an empty macro and shows it. False when one of that name stays, because the user wants it or it can't
// be removed: two of them would break the whole module.
bool makeMacro(CVrVBAProject& project, const KxString& name, const KxString& description, HWND asking);
