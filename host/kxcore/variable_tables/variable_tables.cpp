/*
 * Joins the tables into one list, built on the first call, from which the Variables constructor
 * indexes the rows by name.
 */
#include "host/kxcore/variable_tables/variable_tables.h"

const std::vector<std::span<const VariableRow>>& variableTables() {
  static const std::vector<std::span<const VariableRow>> tables{
      draftingSettings(), drawingSettings(), editingSettings(), interfaceSettings(), objectSettings(),
      optionSettings(),   sessionState(),    textSettings(),    variableLimits(),
  };
  return tables;
}
