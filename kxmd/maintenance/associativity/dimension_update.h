#pragma once

#include "maintenance/associativity/point_refs.h"

// Finds where all references have their points now. Those that can't be found any more are given up.
void updateNearPointParams(KxDbDimAssoc& association, AssocPoints& points, bool store);

// Gives up references to what no longer tells the association of its changes, as for the copy of a dimension
// that was copied alone. Answers whether there were any.
bool dropLostPointRefs(KxDbDimAssoc& association, bool report);
// The same without a word for a dimension or leader, which mustn't be open, in a drawing that was made of
// copies.
void freeFromLostGeometry(KxDbObjectId id);

// Has a dimension on paper show the lengths of the model, whatever the scale of its viewport. Answers 1 when
// a reference decided what to do.
int updateAssocDimlfac(const KxDbDimAssoc& association);
// For a new dimension like this one, which gets the scale of its own viewport.
double factorForOthers(const KxDbDimension& dimension);

// Moves the dimension or leader to the points.
void applyDimAssocPoints(const KxDbDimAssoc& association, const AssocPoints& points);

// Whether two computed places are one, however far they lie from the origin.
bool isSamePlace(const KxGePoint3d& a, const KxGePoint3d& b);
