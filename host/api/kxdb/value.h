#pragma once

#include <cstdint>
#include <variant>

#include "kxbase/array.h"
#include "kxbase/geometry.h"
#include "kxbase/string.h"
#include "kxdb/object_id.h"

// A value whose type its holder doesn't fix.
using KxDbValue =
    std::variant<int, double, KxGePoint3d, KxString, KxDbSoftPointerId, std::int64_t, KxArray<std::uint8_t>>;
