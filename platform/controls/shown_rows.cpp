/*
 * Walks the rows once and looks three ahead for selected ones, with a limit on rows shown and dots
 * for gaps.
 */
#include "platform/controls/shown_rows.h"

std::wstring shownRows(int count, const std::function<bool(int)>& isSelected,
                       const std::function<std::wstring(int)>& text) {
  constexpr int kFirst = 60, kMost = 200, kNear = 3;
  std::wstring all;
  int shown = 0, nearUntil = kFirst, last = -1;
  for (int i = 0; i < count && shown < kMost; ++i) {
    const int ahead = i + kNear;
    // Row 100, if selected, is noticed at 97 and sets nearUntil to 104, so rows 97 to 103 appear.
    if (ahead < count && isSelected(ahead)) nearUntil = std::max(nearUntil, ahead + kNear + 1);
    if (i >= nearUntil) continue;
    if (last != i - 1) all += L"\n      ...";
    last = i;
    ++shown;
    all += (isSelected(i) ? L"\n    > " : L"\n    - ") + text(i);
  }
  if (last < count - 1) all += L"\n      ... " + std::to_wstring(count) + L" in all";
  return all;
}
