#pragma once

#include <span>

#include "host/kxcore/variable_row.h"

// A table for each subject. Who adds one lists it in variable_tables.cpp too.
std::span<const VariableRow> draftingSettings();
std::span<const VariableRow> drawingSettings();
std::span<const VariableRow> editingSettings();
std::span<const VariableRow> objectSettings();
std::span<const VariableRow> optionSettings();
std::span<const VariableRow> interfaceSettings();
std::span<const VariableRow> sessionState();
std::span<const VariableRow> textSettings();
// Of variables that are kept with what they describe.
std::span<const VariableRow> variableLimits();

const std::vector<std::span<const VariableRow>>& variableTables();
