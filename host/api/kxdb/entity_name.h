#pragma once

#include "kxbase/resbuf.h"
#include "kxbase/status.h"
#include "kxdb/object_id.h"

// Objects as prompts, selection sets and result buffers name them. Both refuse what names no object.
Kstx::ErrorStatus kxdbGetGdsName(KxGdsName& name, KxDbObjectId id);
Kstx::ErrorStatus kxdbGetObjectId(KxDbObjectId& id, const KxGdsName& name);
// The newest entity of the current space; answers 5100 when there is one.
int kxdbEntLast(KxGdsName& name);
