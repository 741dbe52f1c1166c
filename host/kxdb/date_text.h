#pragma once

#include <string>
#include <string_view>

#include "kxdb/imp_date.h"

// A date by a picture such as "d MMMM yyyy, HH:mm". The regional pictures %x, %c and %X, with a # for the
// long form, read the same everywhere.
std::wstring dateText(const KxDbImpDate& date, std::wstring_view picture);
