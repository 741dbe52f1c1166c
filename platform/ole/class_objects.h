#pragma once

#include "win/dispatch.h"

// Each makes objects of its own classes and answers REGDB_E_CLASSNOTREG for others.
HRESULT createShortcut(const GUID& kind, const IID& id, void** object);
HRESULT createSpreadsheetProgram(const GUID& wanted, const IID& id, void** object);
