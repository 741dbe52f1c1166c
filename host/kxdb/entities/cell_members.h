/*
 * Gives, for the structs that make up a table cell, tuples of pointers to their members, so that
 * general code can go through them without knowing the types. The argument has no name and is
 * never read: its pointer type alone picks the overload, and a null pointer will do. A member left
 * out of its tuple goes unnoticed by such code.
 */
#pragma once

#include "host/kxdb/file/member_walk.h"
#include "host/kxdb/file/value_filing.h"
#include "kxdb/table_cells.h"

// How the cells of a table are filed.

inline auto membersOf(const KxDbCellContent*) {
  using Content = KxDbCellContent;
  return std::tuple(&Content::type, &Content::value, &Content::field, &Content::block, &Content::textHeight,
                    &Content::color, &Content::scale, &Content::rotation, &Content::isAutoScaled);
}
inline auto membersOf(const KxDbCellMargin*) {
  return std::tuple(&KxDbCellMargin::kind, &KxDbCellMargin::size);
}
inline auto membersOf(const KxGridProperty*) {
  return std::tuple(&KxGridProperty::color, &KxGridProperty::isVisible);
}
inline auto membersOf(const KxDbCellEdge*) { return std::tuple(&KxDbCellEdge::line, &KxDbCellEdge::look); }
inline auto membersOf(const KxDbTableCell*) {
  using Cell = KxDbTableCell;
  return std::tuple(&Cell::row, &Cell::column, &Cell::state, &Cell::style, &Cell::alignment,
                    &Cell::background, &Cell::backgroundColor, &Cell::margins, &Cell::dataType,
                    &Cell::unitType, &Cell::format, &Cell::contents, &Cell::contentLayout, &Cell::edges);
}
