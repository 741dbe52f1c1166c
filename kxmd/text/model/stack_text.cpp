/*
 * Keeps a text and the places of the field values in it in step. set() finds out which values a
 * new text leaves untouched, while replaceParts() builds the text anew from the answers to its
 * parts. Values have to be in text order and must not overlap, since converted() goes through them
 * from front to back.
 */
#include "text/model/stack_text.h"

#include <algorithm>

void StackText::set(const KxString& text) {
  const std::wstring_view old = text_.view(), now = text.view();
  const auto size = [](std::wstring_view of) { return static_cast<int>(of.size()); };
  const int shorter = std::min(size(old), size(now));
  const int sameStart = static_cast<int>(std::ranges::mismatch(old, now).in1 - old.begin());
  int sameEnd = 0;
  // The limit keeps both sides from claiming the same character. From aa to aaa the start takes
  // both, so nothing is left for the end.
  while (sameEnd < shorter - sameStart && old[old.size() - sameEnd - 1] == now[now.size() - sameEnd - 1])
    ++sameEnd;

  const int grown = size(now) - size(old);
  // Drops the values that the changed stretch reaches into.
  std::erase_if(values_, [&](const Value& value) {
    return value.end > sameStart && value.begin < size(old) - sameEnd;
  });
  // What is left and ends behind sameStart lies in the unchanged end. From a12b to xa12b the value
  // 12 moves from 1-3 to 2-4.
  for (Value& value : values_)
    if (value.end > sameStart) {
      value.begin += grown;
      value.end += grown;
    }
  text_ = text;
}

KxString StackText::converted(const Convert& convert) {
  std::wstring result;
  int at = 0;
  const auto add = [&](int end, Value* value) {
    const KxString part = text_.view().substr(at, end - at);
    // An empty value is still passed on, so that replaceParts() doesn't lose its field.
    if (value || !part.isEmpty()) result += convert(part, value).view();
    at = end;
  };
  for (Value& value : values_) {
    add(value.begin, nullptr);
    add(value.end, &value);
  }
  add(text_.length(), nullptr);
  return result;
}

void StackText::replaceParts(const Convert& convert) {
  std::vector<Value> moved;
  int length = 0;
  // The new places gather in moved because converted() is still going through values_. When 12 in
  // a12b is answered with 345, its place goes from 1-3 to 1-4.
  text_ = converted([&](const KxString& part, Value* value) {
    const KxString replaced = convert(part, value);
    if (value) moved.push_back({length, length + replaced.length(), std::move(value->field)});
    length += replaced.length();
    return replaced;
  });
  values_ = std::move(moved);
}
