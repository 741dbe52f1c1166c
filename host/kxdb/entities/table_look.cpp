/*
 * Settles how cells look by laying a cell's own values over those of a named cell style. The free
 * lookOf() finds that style and scales it once, and CellLook keeps the result and falls back on
 * it.
 */
#include "host/kxdb/entities/table_look.h"

#include <algorithm>

#include "host/kxdb/drawings.h"
#include "kxdb/database.h"
#include "strings/one_of.h"

namespace {

// The drawing's current style stands in for a table's own.
const KxDbTableStyle* styleOf(const KxDbTable& table) {
  const auto* own = liveObject<KxDbTableStyle>(table.tableStyle());
  return own || !table.database() ? own : liveObject<KxDbTableStyle>(table.database()->tablestyle());
}

}  // namespace

Kstx::ErrorStatus KxDbTable::getCellStyles(KxArray<KxString>& names) const {
  names.removeAll();
  const KxDbTableStyle* style = styleOf(*this);
  if (!style) return Kstx::eNullObjectId;
  for (const KxDbTableCellStyle& cells : style->cellStyles()) names.append(cells.name);
  return Kstx::eOk;
}

bool hasCellStyle(const KxDbTable& table, const KxString& style) {
  KxArray<KxString> names{L"_TITLE", L"_HEADER", L"_DATA"};  // of a table that isn't in a drawing yet
  // Clears the three names above before it fills the list, so a table with a style knows only the
  // names in that style.
  if (styleOf(table)) table.getCellStyles(names);
  return text::isOneOf(style.view(), names);
}

double CellLook::textHeight(int content) const {
  const bool isThere = cell_ && content >= 0 && content < cell_->contents.length();
  const double own = isThere ? cell_->contents[content].textHeight : 0;
  return own > 0 ? own : style_.textHeight;
}

double CellLook::margin(KxDb::CellMargin kind) const {
  if (cell_)
    for (const KxDbCellMargin& margin : cell_->margins)
      if (margin.kind == kind) return margin.size;
  return style_.margin;
}

KxDbTableCellStyle lookOf(const KxDbTable& table, const KxString& name) {
  KxDbTableCellStyle look;
  // Without a match the default look stays, and it is scaled below like a found one.
  if (const KxDbTableStyle* style = styleOf(table))
    for (const KxDbTableCellStyle& cells : style->cellStyles())
      if (name.compareNoCase(cells.name.view()) == 0) look = cells;
  // Only style values are scaled: at scale 2 a style height of 2.5 becomes 5, while a cell's own
  // 2.5 stays.
  look.textHeight *= table.styleScale();
  look.margin *= table.styleScale();
  if (look.textStyle.isNull() && table.database()) look.textStyle = table.database()->textstyle();
  return look;
}
