/*
 * Supplies the rows of configurations that a dialog offers. buildStandardConfigurations makes them
 * from a fixed table and then fills the first with the viewports of the active configuration. The
 * other functions treat row 0 differently, because its tiles stand for existing records while
 * those of the other rows are still to be built.
 */
#include "view/vports/standard_layouts.h"

#include <initializer_list>

#include "access/host_access.h"
#include "access/local_message.h"
#include "access/working_drawing.h"
#include "kxcore/general_services.h"
#include "kxdb/open.h"
#include "kxdb/view_records.h"
#include "view/vports/configurations.h"

namespace {

// The name of the first stands for the active configuration.
const struct {
  // The order of the rows matters: the active configuration must be at 0, and the last two must be
  // those that lie beyond kLayoutRows.
  std::uint32_t nameId;
  const wchar_t* name;
  int arrangement;
  int selectedTile;
  // Its length is also the number of tiles. The row with {1, 8} makes two tiles, of kinds 1 and 8.
  std::initializer_list<std::uint32_t> kinds3D;
} kRows[] = {{30003, L"*活动模型配置*", 0, 0, {}},        {30004, L"单个", 0, 0, {0}},
             {30005, L"两个:  垂直", 1, 0, {1, 8}},       {30006, L"两个:  水平", 0, 1, {8, 1}},
             {30007, L"三个:  右", 5, 0, {3, 1, 8}},      {30008, L"三个:  左", 4, 2, {3, 1, 8}},
             {30009, L"三个:  上", 2, 2, {1, 3, 8}},      {30010, L"三个:  下", 3, 1, {3, 1, 8}},
             {30011, L"三个:  垂直", 1, 0, {8, 3, 1}},    {30012, L"三个:  水平", 0, 2, {8, 1, 3}},
             {30013, L"四个:  相等", 0, 1, {3, 6, 8, 1}}, {30014, L"四个:  右", 2, 1, {6, 8, 1, 3}},
             {30015, L"四个:  左", 1, 3, {1, 8, 6, 3}}};

}  // namespace

bool loadTilesFromConfiguration(VportsStandardLayout& layout, KxDbDatabase* database, const KxString& name) {
  // Checked before the tiles are removed, so the layout stays as it was.
  if (!database) return false;
  layout.tiles.removeAll();
  const KxEdGeneralServices* services = hostGeneralServices();
  const KxDbObjectId current = services ? services->currentViewport(database) : KxDbObjectId();
  VportsConfigurationSet set;
  collectConfigurations(set, database);
  const int found =
      isActiveConfigurationName(name) ? activeConfigurationIndex(set) : findConfiguration(set, name);
  if (found < 0) return true;
  for (const KxDbObjectId& id : set.configurations[found].ids) {
    const KxDbObjectPointer<KxDbViewportTableRecord> record(id);
    // The length before appending is the index this tile will get: for the third id it is 2.
    if (id == current) layout.currentTile = layout.tiles.length();
    VportsTile tile;
    tile.viewportRecord = id;
    // A record that can't be opened still gives a tile, with a null visual style, so the tiles
    // keep the order of the ids.
    if (record) tile.visualStyle = record->visualStyle();
    layout.tiles.append(tile);
  }
  return true;
}

void buildStandardConfigurations(KxArray<VportsStandardLayout>& rows) {
  rows.removeAll();
  for (const auto& known : kRows) {
    VportsStandardLayout row;
    row.name = messageText(known.nameId, known.name);
    row.arrangement = known.arrangement;
    row.selectedTile = known.selectedTile;
    for (const std::uint32_t kind : known.kinds3D) {
      VportsTile tile;
      // Only the 3D kind is set. In 2D the tile keeps the current view.
      tile.kind3D = kind;
      row.tiles.append(tile);
    }
    rows.append(row);
  }
  loadTilesFromConfiguration(rows[0], workingDrawing(), viewportActiveNameStr);
}

int viewportCountOf(const KxArray<VportsStandardLayout>& rows, int row) {
  // The preview takes 0 as the sign to place the tiles by the corners of their records.
  return row == 0 ? 0 : rows[row].tiles.length();
}

int firstTileOf(const KxArray<VportsStandardLayout>& rows, int row) {
  // When nothing was loaded, 0 is not below a length of 0, and the row's own selectedTile is used.
  const bool isLoaded = row == 0 && rows[0].currentTile < rows[0].tiles.length();
  return isLoaded ? rows[0].currentTile : rows[row].selectedTile;
}
