#pragma once

#include <functional>
#include <map>
#include <string>

class KxDbField;

// Works out the text of a field from what stands after the evaluator's name in its code.
using FieldEvaluator = std::function<std::wstring(std::wstring_view request, const KxDbField& field)>;

class FieldEvaluators {
 public:
  FieldEvaluators();

  // Empty when the code names no evaluator.
  std::wstring evaluate(std::wstring_view code, const KxDbField& field) const;

  std::map<std::wstring, FieldEvaluator, std::less<>> byName;
};
