#include "dialogs/rich_edit_runs.h"

#include <algorithm>

int endOfRun(CRichEditCtrl& control, int from, int size, CHARFORMAT2W& format, DWORD members) {
  control.SetSel(from, from + 1);
  control.GetSelectionCharFormat(format);
  const auto isUniform = [&](int end) {
    CHARFORMAT2W common;
    control.SetSel(from, end);
    return (control.GetSelectionCharFormat(common) & members) == (format.dwMask & members);
  };
  int same = from + 1, step = 1;
  while (same < size && isUniform(std::min(same + step, size))) {
    same = std::min(same + step, size);
    step *= 2;
  }
  for (int other = std::min(same + step, size + 1); other - same > 1;) {
    const int middle = same + (other - same) / 2;
    (isUniform(middle) ? same : other) = middle;
  }
  return same;
}
