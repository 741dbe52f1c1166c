#pragma once

#include <memory>

#include "kxdb/table.h"

class ExchangedTexts;

// What cells knew of a list that they, or some of them, show already, as they are to know it when they are
// linked to it as one range. What stands beside them finds its rows by that. None for cells that show another
// list, or none.
std::shared_ptr<const ExchangedTexts> knownWhenLinkedAgain(const KxDbTable& table, const KxCellRange& cells,
                                                           KxDbObjectId link);
