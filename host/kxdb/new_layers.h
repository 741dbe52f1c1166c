#pragma once

#include "kxbase/string.h"
#include "kxdb/object_id.h"

class KxDbDatabase;
class KxDbIdMapping;

// Layers that came into a drawing and that nobody has looked at yet are not reconciled. LAYEREVALCTL and
// LAYEREVAL say which count, and LAYERNOTIFY on which occasions the user is told of them.
enum class LayerOccasion {
  Plotting = 1,
  Opening = 2,
  Reloading = 4,
  Restoring = 8,
  Saving = 16,
  Inserting = 32
};

bool workingDrawingHasNewLayers();
// To be called for copies from another drawing.
void markBroughtLayers(const KxDbIdMapping& copies);
// A layer that the user makes himself. Null when the drawing can't have it.
KxDbObjectId addOwnLayer(const KxDbDatabase& drawing, const KxString& name);
void tellOfNewLayers(const KxDbDatabase* drawing, LayerOccasion occasion);
