#pragma once

#include <memory>

#include "kxdb/table.h"

// Lines that the spreadsheet hides have no place in the table, unless it is fed by a link, which counts them.
enum class HiddenLines { LeaveOut, Keep };

// The copied cells of a spreadsheet as a new table that has yet to be placed. Null when they can't be had, or
// when the user was told why they won't be.
std::unique_ptr<KxDbTable> importSheetAsTable(KxDbDatabase& drawing, HiddenLines hidden);
// The same for a copy from the WPS program.
std::unique_ptr<KxDbTable> importWpsSheetAsTable(KxDbDatabase& drawing);
