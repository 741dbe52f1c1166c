#include "fields/sheet_component.h"

// No file of sheets can be read yet.
bool isSheetViewComponent(const KxString&, const KxString&) { return false; }
