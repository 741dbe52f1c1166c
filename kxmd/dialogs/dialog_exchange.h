#pragma once

#include <cstdint>

class CDataExchange;

// Fields of a dialog that hold a number within a range. A bad entry is named in a message box and fails the
// exchange, which keeps the dialog open.
void ddxIntInRange(CDataExchange& exchange, int controlId, std::int32_t& value, std::int32_t min,
                   std::int32_t max, bool nonZero);
void ddxRealInRange(CDataExchange& exchange, int controlId, double& value, double min, double max);
// In the drawing's units of length.
void ddxDistanceInRange(CDataExchange& exchange, int controlId, double& value, double min, double max);
