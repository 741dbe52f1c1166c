/*
 * Converts formulas between the number signs of the session's user and the form that drawings
 * keep, and words the message for a typed one that is ambiguous or no formula.
 */
#include "host/kxdb/fields/typed_formula.h"

#include "host/kxdb/fields/formula.h"
#include "platform/strings/regional_numbers.h"
#include "strings/format.h"
#include "strings/formula_numbers.h"
#include "strings/width.h"

static text::FormulaSigns ownSigns() {
  const text::NumberSigns& own = text::ownNumberSigns();
  return {own.decimal, own.thousands};
}

TypedFormula::TypedFormula(std::wstring_view typed) {
  const text::FormulaToStore read(typed, ownSigns());
  // Set even where there is a problem, so whoever uses it has to look at problem first. Doubt goes
  // before syntax: the user then sees both readings of the number.
  stored = read.stored;
  // Cells take 1.000 for a thousand there, and formulas have always taken it for one.
  if (!read.inDoubt.empty())
    problem = text::format(L"%s in the formula may be %s or %s. Type one of these.", read.inDoubt,
                           read.inDoubtStored, shownFormula(read.inDoubt));
  else if (!isFormula(stored))
    problem = text::format(
        L"\"%s\" can't be read. Cells have names such as B2 or B2:C4, not points, and numbers are such as "
        L"%s.",
        text::inPlainWidth(typed), shownFormula(L"1.5"));
}

std::wstring shownFormula(std::wstring_view stored) { return text::formulaToShow(stored, ownSigns()); }
