/*
 * Compares paragraph formats within a tolerance and keeps tab stops in ascending order, with find
 * guarding against two at one position before insert places a new one.
 */
#include "text/model/paragraph_format.h"

#include <algorithm>

#include "text/model/tolerance.h"

bool operator==(const TextEditorTabStop& a, const TextEditorTabStop& b) {
  return a.type == b.type && isSame(a.position, b.position);
}

bool operator==(const TextEditorLineSpacing& a, const TextEditorLineSpacing& b) {
  return a.style == b.style && isSame(a.factor, b.factor);
}

int TextEditorTabStops::find(double position) const {
  for (int i = 0; i < count(); ++i)
    if (isSame(stops_[i].position, position)) return i;
  return -1;
}

void TextEditorTabStops::insert(const TextEditorTabStop& stop) {
  const auto isBehind = [&](const TextEditorTabStop& other) {
    return other.position > stop.position + kTolerance;
  };
  stops_.insert(std::find_if(stops_.begin(), stops_.end(), isBehind), stop);
}

// A stop already at the position wins, even if its type differs.
bool TextEditorTabStops::add(double position, unsigned type) {
  if (find(position) >= 0) return false;
  insert({position, type});
  return true;
}

bool TextEditorTabStops::set(int index, double position, unsigned type) {
  if (index == -1) return false;
  const int present = find(position);
  if (present >= 0) {
    if (present != index || stops_[present].type == type) return false;
    stops_[present].type = type;
    return true;
  }
  // The old stop goes before the new one is placed, so its index may change: with stops at 10, 20
  // and 30, moving index 0 to 25 gives 20, 25, 30. An index outside the list, other than -1, adds
  // a stop.
  if (index >= 0 && index < count()) stops_.erase(stops_.begin() + index);
  insert({position, type});
  return true;
}
