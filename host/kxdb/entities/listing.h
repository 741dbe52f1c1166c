#pragma once

#include "kxbase/geometry.h"
#include "kxbase/string.h"
#include "kxdb/curves.h"

class KxDbLayerTableRecord;

// What LIST shows of an entity, a line each. Points and directions are those of the user's coordinate system.

KxString shownLength(double value);
// Between two things.
// From where the user counts angles.
KxString shownDirection(const KxGeVector3d& direction);
// Of what is turned by an angle in the plane of a normal.
KxString shownRotation(const KxGeVector3d& normal, double rotation);
// Colour, linetype and whatever else all entities have, where it isn't the usual one.
void listSettings(const KxDbEntity& entity);
// None for one with plain lines.
std::wstring unusualLinetype(const KxDbLayerTableRecord& layer);
void listPoint(const wchar_t* name, const KxGePoint3d& point);
void listVector(const wchar_t* name, const KxGeVector3d& vector);
// Three numbers as they are.
void listNumbers(const wchar_t* name, const KxGePoint3d& numbers);
// The ends of an arc, against the clock as the user sees it.
void listEnds(const KxDbCurvePiece& arc);
// The vertices of a polyline, with the arcs between them.
void listVertices(const KxArray<KxGePoint3d>& vertices, const KxArray<KxDbCurvePiece>& pieces);
// The corners of a box around an outline.
void listExtents(const KxArray<KxDbCurvePiece>& outline);
