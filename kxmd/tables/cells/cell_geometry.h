#pragma once

#include <optional>

#include "tables/cells/table_breaks.h"

using TablePoints = KxArray<KxGePoint3d>;

// How a table lies in space. Rows follow one another along the advance.
struct TableAxes {
  explicit TableAxes(const KxDbTable& table);

  // Of the four corners that the host gives for a cell: where its row starts.
  int originCorner() const { return rowsRunDown ? 0 : 2; }

  bool rowsRunDown;
  KxGeVector3d direction;
  KxGeVector3d normal;
  KxGeVector3d advance;
};

double rowHeights(const KxDbTable& table, int first, int last);
double rowHeights(const KxDbTable& table, const KxArray<int>& rows);
double columnWidths(const KxDbTable& table, int first, int last);

// The corner at which the row of a cell starts; none when the host has no place for the cell.
std::optional<KxGePoint3d> originOfCell(const KxDbTable& table, const TableAxes& axes, int row, int column);

struct CellQuad {
  int row = -1;
  int column = -1;
  TablePoints corners;
};

// Of a cell in rows that start at the given point with the first of them: in the order of the host's extents.
// Empty for a cell that doesn't exist.
TablePoints cellCornersFromOrigin(const KxDbTable& table, const KxGePoint3d& start, int row, int column,
                                  int firstRow);
// Around the cell, whose row starts at the given point.
TablePoints cellQuadFromCorner(const KxDbTable& table, const TableAxes& axes, const KxGePoint3d& origin,
                               int row, int column);

bool isPointInCellQuad(const CellQuad& quad, const KxGePoint3d& point);
// Of points in order; its edges belong to it.
bool isPointInConvexPolygon(const KxGePoint3d& point, const TablePoints& polygon);

// Of the aperture around a point on the screen.
double pickSquareSize();
// Whether an edge passes within it.
bool isPointOnCellBorder(const CellQuad& quad, const KxGePoint3d& point);
// A segment inside the square doesn't cross it.
bool segmentCrossesPickSquare(const KxGePoint3d& middle, double size, const KxGePoint3d& start,
                              const KxGePoint3d& end);

// All that a fragment shows, as a rectangle.
struct FragmentOutline {
  KxGePoint3d start;
  double width = 0;
  double height = 0;
  TablePoints corners;  // the start, along the row, along the advance, and the one that is left
};
std::optional<FragmentOutline> fragmentOutline(const KxDbTable& table, const TableBreaks& breaks,
                                               int fragment);

// The point of the outline nearest to the one where a drag ended, just inside.
KxGePoint3d dragCrossingPoint(const KxDbTable& table, const FragmentOutline& outline, const KxGePoint3d& end);

// Millimetres in the units of the current drawing.
double metricLength(double millimetres);
