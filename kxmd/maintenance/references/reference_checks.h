#pragma once

#include "kxbase/string.h"
#include "kxcore/reference_edit.h"
#include "maintenance/references/reference_path.h"

enum class RefEditUse { Begin = 0, ChangeSet = 1, End = 2 };
// Answers whether the command must stop, of which the user then knows.
bool refEditCommandAllowed(CVrReferenceEditManager& manager, RefEditUse use);

CVrReferenceEditManager* currentReferenceEdits();

// The external reference by which the path leads into another drawing decides. Otherwise the reason names it.
bool checkXrefEditable(const ReferencePath& path, KxString& reason);

// The external references of the path whose files have changed since they were read, with their name.
void findXrefsToReload(const ReferencePath& path, KxString& name, KxArray<KxDbObjectId>& ids);

// False when the user declines to edit a block whose constraints are ignored meanwhile.
bool confirmConstraintsIgnored(KxDbObjectId reference);

void printCancelled();
// OK or Cancel, above the main window. The user hears that Cancel ends the command.
bool confirmOnMainWindow(const KxString& text);
