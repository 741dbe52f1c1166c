#pragma once

#include <functional>
#include <vector>

#include "kxdb/field.h"

// One of the two texts of a stack, as it stands in contents but with the values of its fields in their
// places.
class StackText {
 public:
  struct Value {
    int begin;
    int end;
    KxDbObjectPointer<KxDbField> field;
  };

  const KxString& text() const { return text_; }
  // Fields that the change leaves alone stay.
  void set(const KxString& text);
  std::vector<Value>& values() { return values_; }

  // The answers to all parts, each a field's value or what stands between them.
  using Convert = std::function<KxString(const KxString& part, Value* value)>;
  KxString converted(const Convert& convert);
  // Puts the answers in the places of the parts.
  void replaceParts(const Convert& convert);

 private:
  KxString text_;
  std::vector<Value> values_;
};
