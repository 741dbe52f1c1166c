#pragma once

#include "view/vports/tile.h"

class KxDbDatabase;
class KxDbObject;
class KxDbViewport;
class KxDbViewportTableRecord;

// Give a viewport of model space or of a layout the view and the visual style of its tile.
void applyTileToRecord(const VportsTile& tile, bool is3D, KxDbViewportTableRecord& record);
// What the tile leaves open comes from the viewport of model space that it stands for, or else from the
// active one.
void applyTileToViewport(const VportsTile& tile, bool is3D, KxDbViewport& viewport,
                         const KxDbDatabase* database);
// The view also is the record's when that is wanted; grid, snap and icon always are. False when there is no
// such record.
bool copyRecordSettingsToViewport(KxDbViewport& viewport, KxDbObjectId record, bool copyVisualStyle,
                                  bool copyView);

// A viewport of either kind shows the named view. False when there is none, and for an object that isn't a
// viewport.
bool applyNamedView(KxDbObject& viewport, KxDbObjectId view);
// The layers and the annotation scale that were saved with a named view.
void restoreViewLayerStateAndScale(KxDbDatabase* database, KxDbObjectId view);
// The last named view among the first tiles; null when there is none.
KxDbObjectId lastNamedView(const VportsTiles& tiles, int count, bool is3D);
