#pragma once

#include "kxbase/string.h"
#include "kxdb/object_id.h"

class Commands;
class KxDbDatabase;

// The host's own commands that bring blocks and other drawings into a drawing.
void addBlockCommands(Commands& commands);

// One that the user can insert. Null also for the model and the sheets, which would then show themselves.
KxDbObjectId findBlock(const KxDbDatabase& drawing, const KxString& name);
