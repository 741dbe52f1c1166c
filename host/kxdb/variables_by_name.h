#pragma once

#include <optional>
#include <string_view>

#include "kxdb/database.h"
#include "kxdb/value.h"

// The drawing's variables by their system names, in any case. Layers and the like are given by name, colours
// as text, switches as 0 and 1.
std::optional<KxDbValue> headerVariable(const KxDbDatabase& database, std::wstring_view name);
// eKeyNotFound for an unknown name, eInvalidInput for a value of another type or one that names nothing.
Kstx::ErrorStatus setHeaderVariable(KxDbDatabase& database, std::wstring_view name, const KxDbValue& value);
