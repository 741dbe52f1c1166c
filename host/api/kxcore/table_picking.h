#pragma once

#include "kxbase/array.h"
#include "kxbase/geometry.h"
#include "kxdb/table.h"

// The tables of the current space that are shown at the first of the points, or not farther from it than so
// many pixels; the last one lies on top.
bool kstxQuickSelectTables(int mode, const KxArray<KxGePoint3d>& points, KxArray<KxDbObjectId>& tables,
                           double distance, int option);

// What of a table is at a point, seen along the direction: a cell, or the corner, a row number or a column
// letter of the boxes that the view shows around an edited table. The corner stands for the first cell of its
// fragment; a number gives only a row, which is its place among all numbers, and a letter only a column.
bool kxdbHitTest(const KxDbTable& table, const KxGePoint3d& point, const KxGeVector3d& viewDirection,
                 double xTolerance, double yTolerance, int& row, int& column, int& content,
                 KxDbTable::HitItem& item, int& fragment);
