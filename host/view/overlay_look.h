#pragma once

#include <string>

#include "kxgi/table_overlay.h"

// The cells that the frame of an overlay surrounds, such as "B2:C4", by the row numbers and the column
// letters that stand beside it. Empty when there is no frame.
std::wstring framedCells(const KxGiTableOverlay& overlay);
