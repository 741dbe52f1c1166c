/*
 * Answers whether a case-sensitive search from the text's start finds the expression.
 */
#include "kxcore/expressions.h"

#include "strings/expression.h"

bool kxutRegexMatch(const KxString& text, const KxString& expression) {
  return text::ExpressionSearch(expression.view(), text::Case::Match, text.view()).next(0).has_value();
}
