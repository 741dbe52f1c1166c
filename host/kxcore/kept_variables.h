#pragma once

#include "host/kxcore/variable_row.h"

class KxDbDatabase;

// A drawing and a profile keep the values of variables by their names. None when nothing is kept, or nothing
// that the row allows.
std::optional<Variables::Value> valueInDrawing(const VariableRow& row, const KxDbDatabase& drawing);
bool keepInDrawing(const VariableRow& row, const Variables::Value& value, KxDbDatabase& drawing);

std::optional<Variables::Value> valueInProfile(const VariableRow& row);
void keepInProfile(const VariableRow& row, const Variables::Value& value);
