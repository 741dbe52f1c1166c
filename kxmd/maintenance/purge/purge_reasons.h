#pragma once

#include "maintenance/purge/purge_engine.h"

// Why the objects of a category, or one of them, can't be purged.
KxString categoryReason(std::uint32_t category);
KxString itemReason(const PurgeItem& item, const KxDbDatabase& database);
// What the user reads while nothing is chosen.
KxString reasonHint();
