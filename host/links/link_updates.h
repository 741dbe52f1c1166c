#pragma once

#include <vector>

#include "kxdb/cell_range.h"
#include "kxdb/object_id.h"

enum class LinkDirection { FromFile = 1, ToFile = 2 };

// Brings the cells of links up to date with their files, or the files with the cells, and tells the user of
// each link how that went. A link for which it fails changes nothing. False when he was asked and said No.
bool exchangeData(const std::vector<KxDbObjectId>& links, LinkDirection direction);

// Each link that feeds a cell of the range; that of the whole table without one.
std::vector<KxDbObjectId> linksOf(KxDbObjectId table, const KxCellRange& range = {});
// In the order in which the drawing keeps them.
std::vector<KxDbObjectId> linksOf(const class KxDbDatabase& drawing);
