#pragma once

#include "host/kxdb/references/external_files.h"

using ShownDrawings = std::vector<ShownDrawing>;

// What a block shows of other drawings: its own, and then all that is inside that.
ShownDrawings drawingsBelow(KxDbObjectId block);

// Whether that isn't what its files hold now.
bool needsReload(KxDbObjectId block);

// The files that a block should show, itself or inside others, and that can't be read now.
KxArray<KxString> missingFilesOf(KxDbObjectId block);

inline void addOnce(KxArray<KxString>& list, const KxString& item) {
  if (!list.contains(item)) list.append(item);
}

// Tells the user of all that a drawing misses, of others that are shown in place of it, and of what leads
// back to it.
void tellOfMissingFiles(const KxDbDatabase& drawing);
// The same for some of its blocks.
void tellOfMissingFiles(const std::vector<KxDbObjectId>& blocks);
// The drawing in whose place that file is shown, directly or inside another one; empty for any other file.
KxString awaitedInPlaceOf(const KxDbDatabase& drawing, std::wstring_view file);
// The drawing's blocks that stand for others, also those that nothing shows.
std::vector<KxDbObjectId> attachedBlocks(const KxDbDatabase& drawing);
// Those of which something is seen.
std::vector<KxDbObjectId> externalBlocks(const KxDbDatabase& drawing);
// Lets go of those that can't be seen any more, whatever is inserted.
void dropUnshownDrawings(KxDbDatabase& drawing);
// Whether a drawing needs that file, itself or inside another one.
bool showsFile(const KxDbDatabase& drawing, std::wstring_view path);
