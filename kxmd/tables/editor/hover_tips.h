#pragma once

#include <map>
#include <optional>

#include "kxbase/array.h"
#include "tables/links/data_links.h"
#include "win/messages.h"

class KxEdTableInplaceEditor;

void hideHostTip();

// Tells of a table's cells when the mouse rests over them: where the data of a linked cell come from, and on
// the lines between the cells that it is a table.
class TableHoverTips {
 public:
  // For tables that are selected as a whole.
  void setTables(const KxArray<KxDbObjectId>& tables);
  // Sees each message of the drawing view; answers whether a tip was all that it was for.
  bool track(const MSG& message);
  bool showOfEditedTable(const KxEdTableInplaceEditor& editor, const POINT& pixel);

 private:
  // How the user sees the table as an object.
  struct Look {
    KxString color, layer, linetype;
  };
  void add(KxDbObjectId id);
  bool showOfSelectedTable(const POINT& pixel);
  bool show(KxDbObjectId table, const POINT& pixel, const struct TipCell& cell,
            const DataLinkInfo* link) const;

  std::map<KxDbObjectId, TableLinkRanges> links_;
  TableLinkMap linkInfos_;              // only grows
  std::map<KxDbObjectId, Look> looks_;  // of tables with links
  bool isShown_ = false;
  std::optional<POINT> lastPlace_;
};
