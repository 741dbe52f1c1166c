/*
 * Names the view of a tile and changes it, for 2D and 3D separately.
 */
#include "view/vports/tile.h"

#include "kxdb/open.h"
#include "kxdb/view_records.h"

KxString tileViewName(const VportsTile& tile, bool is3D) {
  if (tile.kind(is3D) != kNamedView) return presetViewName(tile.kind(is3D));
  // A named view that can't be opened gives an empty name.
  const KxDbObjectPointer<KxDbViewTableRecord> view(tile.namedView(is3D));
  return view ? view->getName() : KxString();
}

void setTileView(VportsTile& tile, bool is3D, std::uint32_t kind, KxDbObjectId namedView) {
  (is3D ? tile.kind3D : tile.kind2D) = namedView.isNull() ? kind : kNamedView;
  (is3D ? tile.namedView3D : tile.namedView2D) = namedView;
  const KxDbObjectPointer<KxDbViewTableRecord> view(namedView);
  // For other kinds the id is null, and the visual style stays.
  if (view) tile.visualStyle = view->visualStyle();
}
