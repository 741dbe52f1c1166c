#pragma once

#include "host/kxdb/file/record_filer.h"
#include "kxdb/table_cells.h"

// Takes the cells of a table as they are, and as values only those that lead to other objects.
class CellSharingFiler : public RecordFiler {
 public:
  CellSharingFiler(std::vector<StoredValue>& values, KxArray<KxDbTableCell>& shared)
      : RecordFiler(values), written_(&shared), shared_(shared) {}
  // Only for reading.
  CellSharingFiler(const std::vector<StoredValue>& values, const KxArray<KxDbTableCell>& shared)
      : RecordFiler(values), shared_(shared) {}

  void writeCells(const KxArray<KxDbTableCell>& cells);
  void readCells(KxArray<KxDbTableCell>& cells);

 private:
  KxArray<KxDbTableCell>* written_ = nullptr;
  const KxArray<KxDbTableCell>& shared_;
};
