/*
 * Files a table's cells as one copy of the whole array, followed by a count and, for each cell
 * that holds an id other than null, its place and its members. Reading starts from the copy and
 * lays the filed cells over it.
 */
#include "host/kxdb/entities/cell_sharing.h"

#include "host/kxdb/entities/cell_members.h"
#include "host/kxdb/file/written_members.h"

namespace {

class HeardIds : public WrittenMembers {
 public:
  bool any = false;

 private:
  void writeId(KxDbReference, KxDbObjectId id) override { any = any || !id.isNull(); }
};

bool leadsAnywhere(const KxDbTableCell& cell) {
  HeardIds ids;
  writeMember(ids, cell);
  return ids.any;
}

}  // namespace

void CellSharingFiler::writeCells(const KxArray<KxDbTableCell>& cells) {
  *written_ = cells;
  std::vector<int> leading;
  int place = 0;
  for (const KxDbTableCell& cell : cells) {
    if (leadsAnywhere(cell)) leading.push_back(place);
    ++place;
  }
  // If the second and fourth of five cells hold ids, this writes 2, then 1 and that cell, then 3
  // and that cell.
  writeInt(static_cast<int>(leading.size()));
  for (const int each : leading) {
    writeInt(each);
    writeMember(*this, cells[each]);
  }
}

void CellSharingFiler::readCells(KxArray<KxDbTableCell>& cells) {
  cells = shared_;
  int count = 0;
  readInt(count);
  for (int i = 0; i < count && filerStatus() == Kstx::eOk; ++i) {
    int place = 0;
    readInt(place);
    KxDbTableCell cell;
    readMember(*this, cell);
    // A cell that broke off halfway is dropped, and the shared one stays.
    if (filerStatus() == Kstx::eOk) cells[place] = cell;
  }
}
