/*
 * Ties the two stored members of KxDbFileWay into one tuple.
 */
#pragma once

#include <tuple>

#include "kxdb/file_way.h"

inline auto membersOf(const KxDbFileWay*) { return std::tuple(&KxDbFileWay::path, &KxDbFileWay::way); }
