#pragma once

#include "maintenance/associativity/point_refs.h"
#include "maintenance/associativity/snap_location.h"

// Finds all points anew after their geometry changed, and gives up references whose geometry has no such
// point any more. The ids are those of the changed objects.
void refreshNearPointParams(KxDbDimAssoc& association, const KxArray<KxDbObjectId>& changedIds,
                            AssocPoints& points, SnapStart start = SnapStart::Parameter);

// A block that was an external reference and belongs to the drawing now isn't looked up in another one.
void dropStaleXrefHandles(KxDbDimAssoc& association, KxDbObjectId block, int index);

// Puts the points of radial and diametric dimensions onto the arc about whose centre they lie.
void evaluateAssocPointRefs(const KxDbDimAssoc& association, AssocPoints& points);

// Only a parameter that differs is written.
void storeNearPointParam(KxDbDimAssoc& association, int index, double param);
