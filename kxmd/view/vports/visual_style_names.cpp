#include "view/vports/visual_style_names.h"

#include "kxdb/open.h"
#include "kxdb/visual_style.h"

KxString visualStyleDisplayName(const KxString& name) {
  constexpr int kFirstStyle = 12, kLastStyle = 24;  // of the host's own strings
  for (int kind = kFirstStyle; kind <= kLastStyle; ++kind) {
    if (!kxdbIsReservedString(name, kind)) continue;
    const KxString shown = kxdbGetReservedString(kind, true);
    return shown.isEmpty() ? name : shown;
  }
  return name;
}

int renderModeForVisualStyle(KxDbObjectId id, int current) {
  static constexpr struct {
    int type;
    int mode;
  } kModes[] = {{0, 3},  {1, 5},  {2, 4}, {8, 4}, {27, 4}, {3, 6},  {9, 6}, {23, 6},
                {25, 6}, {26, 6}, {4, 0}, {5, 1}, {18, 1}, {24, 1}, {6, 2}};
  const KxDbObjectPointer<KxDbVisualStyle> style(id);
  if (style)
    for (const auto& known : kModes)
      if (known.type == style->type()) return known.mode;
  return current;
}
