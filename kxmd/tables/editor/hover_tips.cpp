/*
 * Shows tips for table cells under the resting mouse, along two paths. For tables selected as a
 * whole, setTables gathers links and looks beforehand, and track shows a tip on hover and takes it
 * away when the mouse moves off. For the table being edited, showOfEditedTable uses the ranges and
 * link data that the editor holds. Both find the cell with cellAt and the link with linkOf, and
 * meet in show, which builds the text.
 */
#include "tables/editor/hover_tips.h"

#include <cmath>

#include "access/host_access.h"
#include "access/local_message.h"
#include "kstx/color_dialog.h"
#include "kxbase/registry.h"
#include "kxcore/coordinates.h"
#include "kxcore/tool_tip_service.h"
#include "kxdb/layer.h"
#include "kxdb/linetype.h"
#include "tables/cells/cell_picking.h"
#include "tables/copying/cell_locks.h"
#include "tables/editor/selected_tables.h"
#include "tables/editor/table_editor.h"

// Declared outside the unnamed namespace because the header names this type in the signature of
// show.
struct TipCell {
  TableCellHit hit;
  bool isLocked = false;
};

namespace {

// An empty text takes the current tip away. The result says whether the tip service exists, not
// whether anything is visible.
bool showTip(const KxString& text, const KxGePoint3d& at) {
  auto* service = KxEdToolTipService::cast(kxrxGetService(KxEdToolTipService::kNumber));
  if (service) service->show(text, at, 1);
  return service != nullptr;
}

KxGePoint3d pointAt(const POINT& pixel) { return vrtfPixel2Wcs(pixel.x, pixel.y, nullptr, nullptr); }

std::optional<TipCell> cellAt(KxDbObjectId id, const POINT& pixel) {
  // Over a grip a null id is opened instead, so the cell counts as not found and no tip covers the
  // grip.
  const KxDbObjectPointer<KxDbTable> table(isGripAt(pointAt(pixel)) ? KxDbObjectId() : id);
  if (!table) return std::nullopt;
  const KxGePoint3d onScreen{static_cast<double>(pixel.x), static_cast<double>(pixel.y), 0};
  // Near a line between cells the border wins, which show needs to tell the table from its cells.
  const TableCellHit hit = hitTestTableCell(*table, onScreen, CellHitMode::BordersFirst);
  if (hit.row < 0 || hit.column < 0) return std::nullopt;
  return TipCell{hit, (table->cellState(hit.row, hit.column) & kContentLockBits) != 0};
}

// Range bounds are inclusive. A cell outside all ranges gives a null id.
KxDbObjectId linkOf(const TableLinkRanges& links, const TableCellHit& cell) {
  for (const auto& [link, ranges] : links)
    for (const TableCellRange& range : ranges)
      if (range.topRow <= cell.row && cell.row <= range.bottomRow && range.leftColumn <= cell.column &&
          cell.column <= range.rightColumn)
        return link;
  return {};
}

std::wstring dateText(const KxDbImpDate& date) {
  // Months, days and times are padded to two digits, as in 2024/03/05 07:08:09.
  return text::format(L"%d/%.2d/%.2d %.2d:%.2d:%.2d", date.year(), date.month(), date.day(), date.hour(),
                      date.minute(), date.second());
}

std::wstring linkText(const DataLinkInfo& link, bool isLocked) {
  return text::format(L"%s\n%s%s\n%s%s\n%s%s\n%s%s\n\n", link.toolTip, messageText(45244, L"Last update:"),
                      dateText(link.updateTime), messageText(45245, L"Update status: "), link.statusText,
                      messageText(45246, L"Update type: "), messageText(45249, L"Update from source"),
                      messageText(45247, L"Lock state: "),
                      isLocked ? messageText(45118, L"Content Locked") : messageText(45117, L"Unlocked"));
}

// A button's caption, before its explanation.
std::wstring firstLine(const KxString& text) {
  // If there is no line break, find returns npos and substr yields the whole text.
  return std::wstring(text.view().substr(0, text.view().find(L'\n')));
}

template <typename Record>
KxString nameOf(KxDbObjectId id) {
  const KxDbObjectPointer<Record> record(id);
  return record ? record->getName() : KxString();
}

}  // namespace

void hideHostTip() { showTip(L"", {}); }

void TableHoverTips::setTables(const KxArray<KxDbObjectId>& tables) {
  links_.clear();
  looks_.clear();
  for (const KxDbObjectId& id : tables) add(id);
}

void TableHoverTips::add(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbTable> table(id);
  // The entry is made before the tests, so a table without links is still found in links_, but
  // with no ranges. linkOf then gives a null id and no tip appears.
  TableLinkRanges& links = links_[id];
  if (!table || !collectTableLinkRanges(*table, links)) return;
  addTableLinkEntries(id, links, linkInfos_);
  looks_[id] = {kxutColorToStr(table->color()), nameOf<KxDbLayerTableRecord>(table->layerId()),
                nameOf<KxDbLinetypeTableRecord>(table->linetypeId())};
}

bool TableHoverTips::track(const MSG& message) {
  const POINT pixel{GET_X_LPARAM(message.lParam), GET_Y_LPARAM(message.lParam)};
  if (message.message == WM_MOUSEHOVER) return showOfSelectedTable(pixel);
  if (message.message != WM_MOUSEMOVE && message.message != WM_MOUSELEAVE) return false;
  constexpr double kAway = 3;  // pixels
  // The distance is taken from the previous message, as lastPlace_ moves along each time. A step
  // from 100, 100 to 102, 102 is about 2.8 pixels and keeps the tip, while one to 103, 101 is
  // about 3.2 and hides it.
  if (isShown_ && lastPlace_ && std::hypot(pixel.x - lastPlace_->x, pixel.y - lastPlace_->y) > kAway)
    showTip(L"", pointAt(pixel));
  lastPlace_ = pixel;
  return false;
}

bool TableHoverTips::showOfSelectedTable(const POINT& pixel) {
  const KxArray<KxDbObjectId> tables =
      selectedTables().isEmpty() ? KxArray<KxDbObjectId>() : tablesNear(pointAt(pixel));
  // Where several tables lie near the point, the last one found is used. If setTables was not told
  // of it, there is no tip.
  const auto links = tables.isEmpty() ? links_.end() : links_.find(tables.last());
  if (links == links_.end()) return false;
  const auto cell = cellAt(links->first, pixel);
  const KxDbObjectId link = cell ? linkOf(links->second, cell->hit) : KxDbObjectId();
  if (link.isNull()) return false;
  // Link data of selected tables are stored under a key made of table and link, whereas the
  // editor's own map in showOfEditedTable goes by the link alone.
  const auto known = linkInfos_.find(tableLinkKey(links->first, link));
  isShown_ = show(links->first, pixel, *cell, known == linkInfos_.end() ? nullptr : &known->second.info);
  return isShown_;
}

bool TableHoverTips::showOfEditedTable(const KxEdTableInplaceEditor& editor, const POINT& pixel) {
  // The flag stays false even when a tip appears, so track does not hide the tips of the edited
  // table.
  isShown_ = false;
  const auto cell = cellAt(editor.tableId(), pixel);
  if (!cell) return false;
  const auto known = editor.dataLinks().find(linkOf(editor.linkRanges(), cell->hit));
  return show(editor.tableId(), pixel, *cell, known == editor.dataLinks().end() ? nullptr : &known->second);
}

// Inside a cell without a link the text is empty, which clears an older tip. On a border the
// table's name is added, and for a linked cell also colour, layer and linetype if looks_ has them.
bool TableHoverTips::show(KxDbObjectId table, const POINT& pixel, const TipCell& cell,
                          const DataLinkInfo* link) const {
  std::wstring tip = link ? linkText(*link, cell.isLocked) : std::wstring();
  if (cell.hit.isOnBorder) {
    const KxString name = messageText(45132, L"Table");
    tip = link ? text::format(L"%s  %s", tip, name) : text::format(L"%s\r\n\r\n", name);
    if (const auto look = looks_.find(table); link && look != looks_.end())
      tip +=
          text::format(L" \r\n  %s   %s\r\n  %s   %s\r\n  %s   %s", firstLine(messageText(32712, L"Color")),
                       look->second.color, messageText(31837, L"Layer"), look->second.layer,
                       messageText(31839, L"Linetype"), look->second.linetype);
  }
  if (KxEdImpInputPointManager* cursor = kxedGetInputPointMgr(currentViewContext()))
    cursor->clearSelectedPreview();
  return showTip(tip, pointAt(pixel));
}
