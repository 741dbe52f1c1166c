/*
 * Prints viewport configurations with the corners of their viewports. A listing starts with the
 * active configuration, if there is one, and goes on with the others or with the one that the
 * pattern names.
 */
#include "access/local_message.h"
#include "kxcore/print.h"
#include "kxdb/open.h"
#include "kxdb/view_records.h"
#include "view/vports/configurations.h"

void printConfiguration(const VportsConfiguration& configuration, bool fromMainPrompt) {
  // Only a listing from the main prompt singles out the current configuration and shows its
  // viewport numbers; otherwise it is printed under its name like the rest.
  const bool isCurrent = fromMainPrompt && isActiveConfigurationName(configuration.name);
  if (isCurrent)
    kxutPrintf(messageText(30050, L"\n当前配置:"));
  else
    kxutPrintf(messageText(30053, L"\n配置“%s”: "), configuration.name);
  for (const KxDbObjectId& id : configuration.ids) {
    const KxDbObjectPointer<KxDbViewportTableRecord> record(id);
    // A record that can't be opened is left out, and the rest still print.
    if (!record) continue;
    const KxGePoint2d low = record->lowerLeftCorner(), high = record->upperRightCorner();
    if (isCurrent) kxutPrintf(messageText(30051, L"\nid# %d"), record->number());
    kxutPrintf(messageText(30052, L"\n   角点: %.4f,%.4f %.4f,%.4f"), low.x, low.y, high.x, high.y);
  }
}

void listConfigurations(const VportsConfigurationSet& set, const KxString& pattern, bool fromMainPrompt) {
  const int active = activeConfigurationIndex(set);
  if (active >= 0) printConfiguration(set.configurations[active], fromMainPrompt);
  if (pattern.isEmpty() || pattern == L"*") {
    for (int i = 0; i < set.configurations.length(); ++i)
      if (i != active) printConfiguration(set.configurations[i], fromMainPrompt);
    return;
  }
  const int found = findConfiguration(set, pattern);
  if (found >= 0)
    printConfiguration(set.configurations[found], fromMainPrompt);
  else
    kxutPrintf(messageText(30054, L"\n未找到匹配的视口配置。"));
}
