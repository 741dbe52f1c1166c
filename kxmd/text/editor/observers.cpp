/*
 * Passes the news of an edit on to a list of registered observers, in the order in which they were
 * added. Adding one again changes nothing, so each hears a call once.
 */
#include "text/editor/observers.h"

#include <algorithm>

void InplaceObservers::add(InplaceObserver& observer) {
  if (std::find(observers_.begin(), observers_.end(), &observer) == observers_.end())
    observers_.push_back(&observer);
}

void InplaceObservers::update(unsigned changes) const {
  for (InplaceObserver* observer : observers_) observer->update(changes);
}

void InplaceObservers::enable(bool on) const {
  for (InplaceObserver* observer : observers_) observer->enable(on);
}

// Stops at the first observer that claims the window, and answers false when there are none.
bool InplaceObservers::ownsWindow(HWND window) const {
  return std::any_of(observers_.begin(), observers_.end(),
                     [&](InplaceObserver* observer) { return observer->ownsWindow(window); });
}

void InplaceObservers::afterCharInput() const {
  for (InplaceObserver* observer : observers_) observer->afterCharInput();
}
