#pragma once

#include "maintenance/comparison/overlap.h"

// Which stretches of two curves coincide. Answers false, and notes nothing, when none do.
bool overlapLineSegments(const KxGeLineSeg3d& a, const KxGeLineSeg3d& b, const KxGeTol& tolerance,
                         OverlapRecord& ofA, OverlapRecord& ofB);
bool overlapCircularArcs(const KxGeCircArc3d& a, const KxGeCircArc3d& b, const KxGeTol& tolerance,
                         OverlapRecord& ofA, OverlapRecord& ofB);
bool overlapEllipticalArcs(const KxGeEllipArc3d& a, const KxGeEllipArc3d& b, const KxGeTol& tolerance,
                           OverlapRecord& ofA, OverlapRecord& ofB);
// False for curves of different kinds.
bool overlapCurves(const KxGeSimpleCurve3d& a, const KxGeSimpleCurve3d& b, const KxGeTol& tolerance,
                   OverlapRecord& ofA, OverlapRecord& ofB);

// At the middle of its interval.
KxGePoint3d curveMidPoint(const KxGeCurve3d& curve);
