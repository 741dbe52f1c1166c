/*
 * Gives pointers to two members of KxDbStandIn, chosen by argument type alone.
 */
#pragma once

#include <tuple>

#include "kxdb/stand_in.h"

inline auto membersOf(const KxDbStandIn*) { return std::tuple(&KxDbStandIn::file, &KxDbStandIn::awaited); }
