#pragma once

#include "kxbase/array.h"
#include "kxdb/object_id.h"
#include "view/vports/view_kinds.h"

// What one viewport of a configuration is to show. A new tile leaves everything as it is.
struct VportsTile {
  std::uint32_t kind2D = kCurrentView;
  std::uint32_t kind3D = kCurrentView;
  KxDbObjectId visualStyle;     // null leaves the viewport's own
  KxDbObjectId viewportRecord;  // of a viewport that there is already
  KxDbObjectId namedView2D;     // only for named views, as the next
  KxDbObjectId namedView3D;

  std::uint32_t kind(bool is3D) const { return is3D ? kind3D : kind2D; }
  // Null for a view of another kind.
  KxDbObjectId namedView(bool is3D) const {
    return kind(is3D) != kNamedView ? KxDbObjectId() : is3D ? namedView3D : namedView2D;
  }
};
using VportsTiles = KxArray<VportsTile>;

KxString tileViewName(const VportsTile& tile, bool is3D);
// A named view brings its visual style along.
void setTileView(VportsTile& tile, bool is3D, std::uint32_t kind, KxDbObjectId namedView);
