/*
 * Merges the names of erased objects into a report that holds one entry for a category, and prints
 * each name followed by the total, or a line saying that nothing was found.
 */
#include "maintenance/purge/purge_report.h"

#include <algorithm>

#include "access/local_message.h"
#include "kxcore/print.h"

void addToReport(PurgeReport& report, std::uint32_t category, const KxArray<KxString>& erased) {
  auto entry = std::find_if(report.begin(), report.end(),
                            [&](const PurgeReportEntry& known) { return known.category == category; });
  // insert returns the place of the new entry, so the append below works for a known category and
  // for a new one.
  if (entry == report.end()) entry = report.insert(entry, {category, KxArray<KxString>()});
  entry->names.append(erased);
}

void printErased(std::uint32_t category, const KxArray<KxString>& names) {
  KxString shown;
  purgeCategoryName(category, shown);
  for (const KxString& name : names) kxutPrintf(messageText(32473, L"Deleting %s\"%s\".\n"), shown, name);
  if (names.isEmpty())
    kxutPrintf(messageText(32418, L"\n找不到未参照的%s。\n"), shown);
  else
    kxutPrintf(messageText(32419, L"已删除 %d 个%s。\n"), names.length(), shown);
}
