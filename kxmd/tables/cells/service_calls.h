#pragma once

#include <string>

#include "kxbase/array.h"
#include "kxbase/geometry.h"
#include "kxdb/object_id.h"

// Runs an operation of the host's table service on a whole table; on a locked layer it is left alone.
void callTableService(KxDbObjectId tableId, int operation);

// Has the user edit a content of a cell. Answers 91 for a cell whose contents are locked, and the host's
// status when the table can't be changed.
constexpr int kCellIsLocked = 91;
int startCellContentEdit(KxDbObjectId tableId, int row, int column, int fragment, int content);

// The tables that were chosen before any command asks, each once.
void collectPickfirstTables(KxArray<KxDbObjectId>& tables);
void moveTables(const KxArray<KxDbObjectId>& tables, const KxGeVector3d& displacement);

// In the system's own code page, with the zero at its end, which counts; empty for an empty text.
std::string wideToMultiByte(const wchar_t* text);
