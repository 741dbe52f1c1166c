#pragma once

#include <set>
#include <vector>

#include "host/kxdb/entities/earlier_rows.h"
#include "host/kxdb/entities/table_picture.h"
#include "host/kxgi/entity_boxes.h"
#include "kxdb/table.h"

// How far the cells of a table reach, row by row, so that a change costs only the rows that it touches.
class TableReach {
 public:
  // Looks at the rows that have changed since the last time, and at those whose fields have. False when that
  // isn't enough to know the table.
  bool follow(const KxDbTable& table, const std::set<KxDbObjectId>& changedFields);

  // Where the table lies now.
  EntityBox box(const KxDbTable& table) const;
  // The rows of which the box passes the test.
  RowTest rowsWithin(const KxDbTable& table, const std::function<bool(const EntityBox&)>& matters) const;

 private:
  struct Row {
    Box reach;  // along the table's axes, from the beginning of the row
    std::vector<KxDbObjectId> fields;
    bool showsBlocks = false;
    bool hasOwnLines = false;
  };

  bool isStale(const Row& row, const std::set<KxDbObjectId>& changedFields) const;
  static bool look(const KxDbTable& table, int number, Row& row);
  Box boxIn(const TableGrid& grid, const TableGrid::Fragment& fragment, const TableGrid::Band& band,
            int row) const;

  EarlierRows earlier_;
  std::vector<Row> rows_;
};
