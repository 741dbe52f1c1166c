#include "kxdb/open.h"
#include "tables/editor/table_editor.h"
#include "tables/overlay/indicators.h"

void KxEdTableInplaceEditor::refreshLinksAndIndicators(const KxDbTable& table) {
  linkRanges_.clear();
  collectTableLinkRanges(table, linkRanges_);
  refreshDataLinkCache();
  buildTableIndicators(table, overlay_.drawable, true, fragment_);
}

// What is known of a link stays when it no longer feeds the table.
void KxEdTableInplaceEditor::refreshDataLinkCache() {
  for (const auto& [id, ranges] : linkRanges_) {
    const KxDbObjectPointer<KxDbDataLink> link(id);
    DataLinkInfo info;
    if (link && fillDataLinkInfo(*link, info, LinksWanted::DataExtractionsToo) && !info.path.isEmpty())
      dataLinks_[id] = info;
  }
}
