#pragma once

#include <functional>

#include "host/kxdb/references/external_drawings.h"
#include "host/kxgi/picture.h"

// Whether anything that an entity shows in a view passes a test. A table is drawn row by row, no further than
// that takes, and without the rows whose boxes don't matter; where no such test is given, all of them do.
bool isAnyPiece(KxDbObjectId entity, const KxGsView& view, const BoxTest& matters,
                const std::function<bool(Picture& piece)>& passes);
