#pragma once

#include "host/kxdb/file/object_record.h"

// Marks the classes and structs in the members of an object from a drawing of version 1, which had no marks.
// False when they don't fit the class.
bool markVersion1(const KxRxClass* objectClass, std::vector<StoredValue>& values);
