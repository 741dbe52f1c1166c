#pragma once

#include <vector>

#include "kxbase/string.h"

// A message that the user may have told not to come again.
struct HiddenMessageEntry {
  KxString category;
  KxString title;
  const wchar_t* valueName;
  bool hidden = false;
  bool matchesFilter = true;
  int checkState = 1;  // 2 when it is to be shown again

  bool isListed() const { return hidden && matchesFilter; }
};

// All that there are, as the current profile has them.
std::vector<HiddenMessageEntry> readHiddenMessages();
void showAgain(const HiddenMessageEntry& message);
