#pragma once

class KxDbDatabase;

// Fits the dimensions of a layout to what they measure in model space.
void reevaluateTransSpatialDims(KxDbDatabase* database);
