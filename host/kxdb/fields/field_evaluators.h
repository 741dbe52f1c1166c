#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "kxbase/status.h"
#include "kxdb/value.h"

class KxDbDatabase;
class KxDbField;

// What an evaluator found out: a value, or why there is none and what is shown instead.
struct FieldResult {
  FieldResult(Kstx::ErrorStatus failure, const KxValue& instead = {}) : status(failure), value(instead) {}
  template <typename Value>
  requires(std::constructible_from<KxValue, Value> && !std::same_as<Value, Kstx::ErrorStatus>)
      FieldResult(const Value& found)
      : value(found) {}

  Kstx::ErrorStatus status = Kstx::eOk;
  KxValue value;
};

// A field's code taken apart.
struct FieldRequest {
  std::wstring evaluator;  // empty when the code names none
  std::wstring request;    // what it is asked for, without the format
};
FieldRequest requestOf(const KxDbField& field);

// A field that is worked out, with the drawing that it speaks of, if any.
struct EvaluatedField {
  const KxDbField& field;
  KxDbDatabase* drawing;

  operator const KxDbField&() const { return field; }
};

// For a field whose source can't be reached: what it showed last, or what is shown instead when that was
// nothing.
FieldResult lastResult(const KxDbField& field, Kstx::ErrorStatus status, const KxValue& instead = {});

// Works out a field from what stands after the evaluator's name in its code, without the format.
using FieldEvaluator = std::function<FieldResult(std::wstring_view request, const EvaluatedField& asked)>;

class FieldEvaluators {
 public:
  FieldEvaluators();

  // What the field would say now, with its format, after all that it reads. A field that stands in no drawing
  // speaks of the given one.
  FieldResult evaluate(const KxDbField& field, KxDbDatabase* drawing = nullptr) const;
  // The same by what the others say already.
  FieldResult attempt(const KxDbField& field, KxDbDatabase* drawing) const;

  std::map<std::wstring, FieldEvaluator, std::less<>> byName;
};
