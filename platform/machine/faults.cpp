/*
 * Collects faults in the order in which they come and lets expected ones be taken off again.
 */
#include "platform/machine/faults.h"

#include <algorithm>

void Faults::add(std::wstring_view text) {
  faults_.emplace_back(text);
  // The listener is called last, when the fault is already in the list.
  if (listener) listener(faults_.back());
}

bool Faults::take(std::wstring_view part) {
  const auto found = std::find_if(faults_.begin(), faults_.end(),
                                  [&](const std::wstring& f) { return f.find(part) != std::wstring::npos; });
  if (found == faults_.end()) return false;
  faults_.erase(found);
  return true;
}
