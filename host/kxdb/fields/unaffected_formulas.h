#pragma once

#include "host/kxdb/fields/field_results.h"

// Formulas that seem old since a table has changed that they read, though their own cells are as they were
// at the last update. Follows changes from cell to cell instead of from table to table.
class FieldResults::UnaffectedFormulas {
 public:
  explicit UnaffectedFormulas(FieldResults& results) : results_(results) {}

  // Whatever else may be old is so afterwards, and due.
  void spare();

 private:
  using Place = EarlierCells::Place;

  struct Reader {
    KxCellRange cells;
    std::uint64_t formula;
  };
  struct ReadTable {
    std::vector<Reader> readers;
    KxCellRange bounds;                                        // of all that they read
    std::optional<std::map<KxDbObjectId, Place>> fields = {};  // that stand there; made when needed
  };

  void findReaders();
  void findChangedCells(KxDbObjectId id);
  void findOtherFields(KxDbObjectId id, const ReadTable& table);
  bool mayHaveChanged(KxDbObjectId field) const;
  void reach(KxDbObjectId id, const Place& place);
  void reachAll(ReadTable& table);
  void affect(std::uint64_t formula);
  void reachCellOf(const KxDbField& cellField);
  void follow();

  FieldResults& results_;
  std::map<KxDbObjectId, ReadTable> tables_;
  std::vector<std::pair<KxDbObjectId, Place>> reached_;
};
