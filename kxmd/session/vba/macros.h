#pragma once

#include <functional>

#include "session/vba/code_object.h"

// Calls back for each macro, with its short name ("Module1.Macro"), until that answers true; answers whether
// it did.
using MacroVisitor = std::function<bool(const KxString& shortName, IVbaProcedure& macro)>;
bool walkMacros(IVbaProject& code, const MacroVisitor& visit);

// The full name of the macro that the user means, with its project's file loaded where he names one. Empty
// when that can't be loaded; what he typed when there is no such macro.
KxString resolveMacroName(const KxString& typed);
