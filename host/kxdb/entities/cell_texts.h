#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "host/text/mtext_state.h"
#include "kxdb/mtext.h"
#include "kxdb/table.h"

// A rectangle in a table: from its beginning along a row, and from row to row.
struct CellBox {
  double along, down, width, height;
};

// The merged block that a cell lies in, or the cell alone.
KxCellRange blockAt(const KxDbTable& table, int row, int column);

// Where a fragment shows a cell, with the whole of its merged block; among the rows of its own fragment when
// the given one doesn't show it.
CellBox boxOf(const KxDbTable& table, int row, int column, int fragment = -1);

// The corner of the box that a reader sees at its upper left, whatever way the rows run.
KxGePoint3d upperLeft(const KxDbTable& table, const CellBox& box);

// What a content of a cell shows, with format codes.
KxString cellContents(const KxDbTable& table, int row, int column, int content);

// One content of a cell as a text that fills the box's width between the cell's margins.
std::unique_ptr<KxDbMText> cellText(const KxDbTable& table, int row, int column, int content,
                                    const CellBox& box);

// All texts of a cell, one below the other.
struct CellTexts {
  CellTexts(const KxDbTable& table, int row, int column, const CellBox& box);

  std::vector<std::unique_ptr<KxDbMText>> texts;
  double height = 0;  // with the margins

 private:
  std::optional<UnchangedText> measured_;  // the last one, until it is moved
};
