#pragma once

#include "kxbase/resbuf.h"
#include "kxdb/object_id.h"

class KxDbDatabase;

// System variables by name, in any case. Both answer 5100 when the variable exists and took part.
int kxedGetVar(const wchar_t* name, KxResBuf* result);
// The same as one drawing has them.
int kxedGetVarEx(const wchar_t* name, KxResBuf* result, KxDbDatabase* database);
int kxedSetVar(const wchar_t* name, const KxResBuf* value);

// The object that a drawing's variable names, for example the current layer of CLAYER.
int kxedGetVarObjectID(const wchar_t* name, KxDbObjectId& id, const KxDbDatabase* database);
