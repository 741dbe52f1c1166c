#pragma once

#include "maintenance/comparison/compared_sets.h"

// Each draws the sets in their styles, and answers whether they stand there. Entities that were taken are
// gone from the sets.

bool writeComparisonInPlace(const OcmpSettings& settings, ComparedParts& parts, const KxGePoint3d& insertion);
bool writeComparisonToNewDrawing(const OcmpSettings& settings, ComparedParts& parts, const KxString& path);
