#pragma once

#include <string>
#include <vector>

#include "host/kxdb/file/drawing_text.h"
#include "kxdb/object.h"

// Files may hold values that no setter's caller would choose, and that can't be worked with: they are
// replaced.
void keepValuesInLimits(KxDbObjectId id);
// Gives these members the values of a new object of the class, or leaves them where that has other ones.
void resetMembers(const KxRxClass& record, ObjectRecord& members, const std::vector<std::size_t>& which);
// The same for numbers that are none, or have no end, in the members of an object. Answers whether it had
// any.
bool replaceEndlessNumbers(const KxRxClass& record, ObjectRecord& members);
// Whether the command at work has given any object such numbers.
bool hasMadeEndlessNumbers(const KxDbDatabase& drawing);
