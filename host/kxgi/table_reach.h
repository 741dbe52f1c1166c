#pragma once

#include <memory>
#include <optional>
#include <set>
#include <vector>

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
  // What the texts of all rows are laid out by.
  struct Basis {
    explicit Basis(const KxDbTable& table);
    friend bool operator==(const Basis&, const Basis&) = default;

    KxArray<KxDbTableLine> columns;
    KxDbObjectId style;
    KxGeVector3d direction, normal;
    int flow;
    double scale;
  };
  struct Row {
    Box reach;  // along the table's axes, from the beginning of the row
    std::vector<KxDbObjectId> fields;
    bool showsBlocks = false;
    bool hasOwnLines = false;
  };

  bool isStale(const Row& row, const std::set<KxDbObjectId>& changedFields) const;
  std::vector<int> earlierRows(const KxDbTable& table, const KxDbSharedMembers& cells) const;
  void leaveChangedBlocks(const KxDbTable& table, std::vector<int>& earlier) const;
  static bool look(const KxDbTable& table, int number, Row& row);
  Box boxIn(const TableGrid& grid, const TableGrid::Fragment& fragment, const TableGrid::Band& band,
            int row) const;

  std::optional<Basis> basis_;
  KxArray<KxDbTableLine> lines_;
  KxArray<KxCellRange> merges_;
  std::shared_ptr<const KxDbSharedMembers> cells_;
  std::vector<Row> rows_;
};
