#pragma once

#include "host/kxdb/fields/field_evaluators.h"

class KxDbTable;
struct KxDbTableCell;

constexpr const wchar_t* kFormulaEvaluator = L"AcExpr";
constexpr const wchar_t* kNoResult = L"####";

// A formula over cells of tables. In a drawing, one without a result shows ####.
FieldResult evaluateFormula(std::wstring_view request, const EvaluatedField& asked);

// A property of an object that is gone has none, nor has a formula that shows ####.
bool hasNoResult(const KxDbField& field);

// The table whose cells a formula names without saying which. While the text of a cell is edited, it belongs
// to none, and its formulas still mean that one.
KxDbObjectId tableOfFormula(const KxDbField& formula);

// What formulas take a cell for that has something: a number however it is written, or a text. None where its
// fields have no result.
std::optional<KxValue> countedValue(const KxDbTable& table, const KxDbTableCell& cell);

// The only field of a cell that shows nothing else, however the whole looks; null when there is none such.
const KxDbField* soleFieldOf(const KxDbField& cellField);
// The same for a cell, which needn't be there.
const KxDbField* soleFieldOf(const KxDbTable& table, int row, int column);
// Whether there are no format codes around it either.
bool isNothingButField(const KxDbField& cellField);
