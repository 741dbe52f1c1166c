#pragma once

#include "maintenance/purge/purge_engine.h"

void addToReport(PurgeReport& report, std::uint32_t category, const KxArray<KxString>& erased);

// What was erased in a category, or that it had nothing to purge.
void printErased(std::uint32_t category, const KxArray<KxString>& names);
