#pragma once

#include <vector>

#include "kxbase/array.h"
#include "kxbase/string.h"
#include "kxdb/object_id.h"

// Formulas as the user writes them. Their cells belong to the table in which the formula stands, or to one
// that is named by its number: B3, Sum(A1:C3), Table(123).B3, Table(123).Evaluate(Sum(A1:C3)).

// A table by its number.
std::wstring tableReference(KxDbObjectId table);

// Without the parentheses that enclose all of it, if there are any.
std::wstring_view withinParentheses(std::wstring_view formula);

// Adds the tables of the working drawing that a formula names, as one does that was copied from another
// field.
void addNamedTables(const KxString& formula, KxArray<KxDbObjectId>& tables);

// The formula for a code, where a placeholder for the table stands in the place of its number. Adds the
// tables that the formula names to the used ones, a null id for each that isn't among the known ones.
KxString rewriteTableReferences(const KxString& formula, const KxArray<KxDbObjectId>& known,
                                KxArray<KxDbObjectId>& used);

// With the table's number at the cells that have none, as the formula reads outside of its table.
KxString qualifyTableReferences(const KxString& formula, KxDbObjectId table);
// Without it, where the formula is nothing but one cell or one function of the table.
KxString bareTableReference(const KxString& formula, KxDbObjectId table);

// Operands, operators, blanks, and the parentheses that group them. A function with its arguments is one
// operand.
std::vector<std::wstring_view> tokenizeFormula(std::wstring_view formula);
