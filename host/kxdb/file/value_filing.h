#pragma once

#include "kxdb/filer.h"
#include "kxdb/value.h"

// How a value is filed as a member of an object.
void writeMember(KxDbDwgFiler& filer, const KxValue& value);
void readMember(KxDbDwgFiler& filer, KxValue& value);
