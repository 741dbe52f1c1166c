#pragma once

#include "text/model/mtext_copy.h"

class KxDbDimension;

// What a dimension says, with "<>" for its measured value and placeholders for its fields.
KxString dimensionContents(const KxDbDimension& dimension);
// Takes over the fields, which are closed.
void setDimensionContents(KxDbDimension& dimension, const TakenContents& taken);
