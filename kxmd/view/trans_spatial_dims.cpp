#include "view/trans_spatial_dims.h"

// Drawings have no dimensions that follow other objects yet.
void reevaluateTransSpatialDims(KxDbDatabase*) {}
