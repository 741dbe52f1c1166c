/*
 * Fills the lists of views and visual styles and keeps them in step with the tile that is
 * highlighted in the preview. A choice in a list is written into that tile, and choosing a tile or
 * a configuration sets the lists from it. The tiles live in rows, so changes last while the user
 * moves between configurations, except that selecting any row but the first gives its tiles the
 * visual style shown in the list. List rows carry object ids as item data, with a null id for
 * entries that stand for no object.
 */
#include <algorithm>
#include <vector>

#include "access/local_message.h"
#include "access/working_drawing.h"
#include "kxbase/compare.h"
#include "kxdb/database.h"
#include "kxdb/dictionary.h"
#include "kxdb/view_records.h"
#include "kxdb/visual_style.h"
#include "view/vports/new_viewports_page.h"
#include "view/vports/visual_style_names.h"

// The page's lists of views and visual styles, and how they follow the chosen tile.

namespace {

// A list without a selection reports row -1, which gives a null id here.
KxDbObjectId idAt(const CComboBox& list, int row) {
  return row < 0 ? KxDbObjectId() : KxDbObjectId(list.GetItemData(row));
}

void append(CComboBox& list, const KxString& text, KxDbObjectId id = {}) {
  // The data goes to the row that AddString returns, so text and id stay together even if the list
  // sorts its rows.
  list.SetItemData(list.AddString(text), id.number());
}

// Searches from the end and falls back to row 0 when the id isn't found: with five rows and the id
// in row 3 it tests 4, then 3. An empty list gives -1, which clears the selection.
int rowOf(const CComboBox& list, KxDbObjectId id) {
  int row = list.GetCount() - 1;
  while (row > 0 && idAt(list, row) != id) --row;
  return row;
}

struct NamedStyle {
  KxString name;
  KxDbObjectId id;
};

std::vector<NamedStyle> listedStyles(const KxDbDatabase& database) {
  std::vector<NamedStyle> styles;
  const KxDbObjectPointer<KxDbDictionary> dictionary(database.visualStyleDictionaryId());
  if (!dictionary) return styles;
  // Internal styles and entries that can't be opened as a visual style are left out.
  for (const KxDbDictionaryEntry& entry : dictionary->entries())
    if (const KxDbObjectPointer<KxDbVisualStyle> style(entry.id); style && !style->isInternal())
      styles.push_back({entry.name, entry.id});
  // Sorted by the dictionary's names, not by the display names that the list shows later.
  std::stable_sort(styles.begin(), styles.end(), [](const NamedStyle& a, const NamedStyle& b) {
    return kxutCompareString(a.name, b.name) == 1;
  });
  return styles;
}

}  // namespace

// The row of a view that every drawing has is its kind.
void CVrVportsNewDialog::fillViewList(int rowToSelect) {
  viewList_.ResetContent();
  // The setup list is the source of setup3D, so it must be filled and selected before this runs.
  setup3D = setupList_.GetCurSel() > 0;
  // A 2D setup offers just the current view; a 3D setup adds the other kinds below kNamedView.
  const std::uint32_t last = setup3D ? kNamedView - 1 : kCurrentView;
  for (std::uint32_t kind = kCurrentView; kind <= last; ++kind) append(viewList_, presetViewName(kind));

  const KxDbDatabase* database = workingDrawing();
  const KxDbObjectPointer<KxDbViewTable> views(database ? database->symbolTableId(KxDbViewTable::desc())
                                                        : KxDbObjectId());
  for (const KxDbObjectId& id : views ? views->recordIds() : KxArray<KxDbObjectId>())
    if (const KxDbObjectPointer<KxDbViewTableRecord> view(id); view && !view->isPaperspaceView())
      append(viewList_, view->getName(), id);
  // A row kept from the longer 3D list may not exist in the 2D one; the current view is chosen
  // then.
  viewList_.SetCurSel(rowToSelect >= 0 && rowToSelect < viewList_.GetCount() ? rowToSelect : 0);
}

void CVrVportsNewDialog::fillVisualStyleList() {
  visualStyleList_.ResetContent();
  // This row has a null id and so stands for no particular style.
  append(visualStyleList_, presetViewName(kCurrentView));
  if (const KxDbDatabase* database = workingDrawing())
    for (const NamedStyle& style : listedStyles(*database))
      append(visualStyleList_, visualStyleDisplayName(style.name), style.id);
  // Prefers the first real style in row 1 and falls back to row 0 when the drawing has none.
  visualStyleList_.SetCurSel(visualStyleList_.GetCount() > 1 ? 1 : 0);
}

void CVrVportsNewDialog::selectViewListRow(std::uint32_t kind, KxDbObjectId namedView) {
  // A null id means a view of a fixed kind, whose row is the kind itself.
  viewList_.SetCurSel(namedView.isNull() ? static_cast<int>(kind) : rowOf(viewList_, namedView));
}

void CVrVportsNewDialog::selectVisualStyleListRow(KxDbObjectId style) {
  visualStyleList_.SetCurSel(rowOf(visualStyleList_, style));
}

// Points into rows, so the caller changes the stored tile directly. Null when the preview
// highlights nothing or the row has no tile at that place.
VportsTile* CVrVportsNewDialog::chosenTile() {
  VportsTiles& tiles = rows[selectedRow].tiles;
  const int at = preview_.highlightedTile();
  return at >= 0 && at < tiles.length() ? &tiles[at] : nullptr;
}

void CVrVportsNewDialog::preview(int highlightedTile) {
  const VportsStandardLayout& row = rows[selectedRow];
  preview_.showConfiguration(viewportCountOf(rows, selectedRow), row.arrangement, highlightedTile, setup3D,
                             row.tiles);
}

void CVrVportsNewDialog::onStandardRowSelected(bool forced) {
  POSITION first = configurationList_.GetFirstSelectedItemPosition();
  const int row = first ? configurationList_.GetNextSelectedItem(first) : -1;
  // The list also notifies when a row loses its selection. The dialog's start forces the work,
  // because selectedRow may already equal the row.
  if (row < 0 || (!forced && row == selectedRow)) return;
  selectedRow = row;
  if (isModelSpace_) {
    // Only the standard divisions after the first row can go into a single viewport. For the
    // others the choice returns to the whole display, and appliesToCurrentViewport is read after
    // that.
    const bool canDivideOne = row > 0 && row < kLayoutRows;
    applyToList_.EnableWindow(canDivideOne);
    if (!canDivideOne) applyToList_.SetCurSel(0);
    appliesToCurrentViewport = applyToList_.GetCurSel() > 0;
  } else {
    constexpr int kFirstDivided = 2;
    currentName_.SetWindowText(rows[row].name);
    // Spacing lies between viewports, so it is open only from the first row that divides the area.
    spacingEdit_.EnableWindow(row >= kFirstDivided);
    spacingSpin_.EnableWindow(row >= kFirstDivided);
  }

  VportsTiles& tiles = rows[row].tiles;
  const int tile = firstTileOf(rows, row);
  // The style in the list is carried over to all tiles of the newly chosen row, replacing what
  // they had. The first row keeps the styles of its own tiles.
  if (row > 0)
    for (VportsTile& other : tiles) other.visualStyle = idAt(visualStyleList_, visualStyleList_.GetCurSel());
  // A row without tiles has nothing to show, so the lists go back to their defaults.
  if (tile < tiles.length()) {
    showTile(tile);
  } else {
    viewList_.SetCurSel(0);
    visualStyleList_.SetCurSel(visualStyleList_.GetCount() > 1 ? 1 : 0);
  }
  preview(tile);
}

// The index must be valid for the selected row; the callers check it.
void CVrVportsNewDialog::showTile(int at) {
  const VportsTile& tile = rows[selectedRow].tiles[at];
  selectViewListRow(tile.kind(setup3D), tile.namedView(setup3D));
  selectVisualStyleListRow(tile.visualStyle);
}

void CVrVportsNewDialog::onTileChosen(int tile) {
  if (!chosenTile()) return;
  showTile(tile);
  // Only the first row remembers which tile the user chose last.
  if (selectedRow == 0) rows[0].currentTile = tile;
}

void CVrVportsNewDialog::onSetupChanged() {
  // Comes first because it updates setup3D, which the steps below read. The row passed on is
  // provisional and is replaced if a tile is highlighted afterwards.
  fillViewList(viewList_.GetCurSel());
  const VportsTile* tile = chosenTile();
  preview(tile ? preview_.highlightedTile() : 0);
  // Asked again, since showing the configuration may have changed the highlighted tile.
  if (const VportsTile* shown = chosenTile())
    selectViewListRow(shown->kind(setup3D), shown->namedView(setup3D));
}

void CVrVportsNewDialog::onViewChosen() {
  VportsTile* tile = chosenTile();
  if (!tile) return;
  const int row = viewList_.GetCurSel();
  const KxDbObjectId namedView = idAt(viewList_, row);
  // The row serves as the kind; the id tells a named view from a fixed one. A missing selection of
  // -1 becomes 0.
  setTileView(*tile, setup3D, static_cast<std::uint32_t>(std::max(row, 0)), namedView);
  // The visual style is read back from the tile after a named view was set, so list and caption
  // show what the tile now holds.
  if (!namedView.isNull()) selectVisualStyleListRow(tile->visualStyle);
  if (CVrPreviewTips* captions = preview_.captionsOf(preview_.highlightedTile())) {
    if (!namedView.isNull()) captions->setVisualStyleCaption(tile->visualStyle);
    captions->setViewCaption(tileViewName(*tile, setup3D));
  }
  preview_.Invalidate();
}

void CVrVportsNewDialog::onVisualStyleChosen() {
  VportsTile* tile = chosenTile();
  if (!tile) return;
  // Row 0 stores a null id.
  tile->visualStyle = idAt(visualStyleList_, visualStyleList_.GetCurSel());
  if (CVrPreviewTips* captions = preview_.captionsOf(preview_.highlightedTile()))
    captions->setVisualStyleCaption(tile->visualStyle);
  preview_.Invalidate();
}
