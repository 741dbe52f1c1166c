#pragma once

#include "kxbase/string.h"
#include "view/vports/tile.h"

class KxDbDatabase;

// A configuration that a dialog offers.
struct VportsStandardLayout {
  KxString name;
  int arrangement = 0;
  int selectedTile = 0;  // that is chosen first
  int currentTile = 0;   // where the user works, of viewports that the drawing has
  VportsTiles tiles;
};

// Takes the tiles from a configuration of the drawing, also from the active one; none when there is no such
// configuration. False without a drawing.
bool loadTilesFromConfiguration(VportsStandardLayout& layout, KxDbDatabase* database, const KxString& name);

// The active configuration of the working drawing, and then those that every drawing can have. Layouts don't
// offer the last two.
void buildStandardConfigurations(KxArray<VportsStandardLayout>& rows);
constexpr int kLayoutRows = 11;
// The number of viewports to build for a row; 0 for the active configuration, which is there.
int viewportCountOf(const KxArray<VportsStandardLayout>& rows, int row);
// The tile that a row shows as chosen when it comes up.
int firstTileOf(const KxArray<VportsStandardLayout>& rows, int row);
