#pragma once

#include "maintenance/associativity/point_refs.h"

// For an entity that goes through a viewport, between model and paper, together with others: its annotation
// keeps the size that it had, and what stays behind no longer follows it. The entity is open for writing. The
// linear factor is that with which lengths are shown.
void scaleAnnotationByViewportFactor(KxDbEntity& entity, double factor,
                                     const std::set<KxDbObjectId>& movedIds, bool scaleLinearFactor);
