/*
 * Holds a table's lines, cells, merges, links and breaks, files them and transforms the table as a
 * whole. Cells go to undo as shared parts, to a CellSharingFiler by its own method and to other
 * filers one by one. The grid is derived from the members on demand and thrown away by readMembers
 * and beginShapeChange, so a change of shape starts with the latter.
 */
#include "kxdb/table.h"

#include <algorithm>
#include <cmath>

#include "host/kxdb/cell_values.h"
#include "host/kxdb/entities/cell_members.h"
#include "host/kxdb/entities/cell_sharing.h"
#include "host/kxdb/entities/exchanged_texts.h"
#include "host/kxdb/entities/facing.h"
#include "host/kxdb/entities/fitting_rows.h"
#include "host/kxdb/entities/table_grid.h"
#include "host/kxdb/entities/table_soundness.h"

static auto membersOf(const KxDbTableLine*) {
  return std::tuple(&KxDbTableLine::size, &KxDbTableLine::style);
}
static auto membersOf(const KxCellRange*) {
  return std::tuple(&KxCellRange::topRow, &KxCellRange::leftColumn, &KxCellRange::bottomRow,
                    &KxCellRange::rightColumn);
}
static auto membersOf(const KxDbTableLink*) {
  return std::tuple(&KxDbTableLink::link, &KxDbTableLink::range, &KxDbTableLink::exchanged);
}
static bool isLost(const KxDbTableLink& link) { return link.link.isNull(); }

// Undo gets the parts of the cell list without a copy of each cell. readMember has to branch the
// same way, or the filer would be read in another form than it was written.
static void writeMember(KxDbDwgFiler& filer, const KxArray<KxDbTableCell>& cells) {
  if (filer.filerType() == KxDbDwgFiler::kUndoFiler)
    filer.writeShared(cells.kept());
  else if (auto* sharing = dynamic_cast<CellSharingFiler*>(&filer))
    sharing->writeCells(cells);
  else
    writeMember<KxDbTableCell>(filer, cells);
}
static void readMember(KxDbDwgFiler& filer, KxArray<KxDbTableCell>& cells) {
  if (const auto kept = filer.readShared())
    cells.bringBack(*kept);
  else if (auto* sharing = dynamic_cast<CellSharingFiler*>(&filer))
    sharing->readCells(cells);
  else
    readMember<KxDbTableCell>(filer, cells);
}

// Earlier drawings have texts where a number was written in another way than the cell would.
static void readNumbers(KxArray<KxDbTableCell>& cells) {
  for (int i = 0; i < cells.length(); ++i) {
    // Reading goes through the const operator, since the other one copies a shared part and drops
    // its record even if nothing changes.
    const KxDbTableCell& cell = std::as_const(cells)[i];
    for (int k = 0; cell.dataType == KxValue::kGeneral && k < cell.contents.length(); ++k) {
      const KxString* text = cell.contents[k].value.get<KxString>();
      if (!text || cell.contents[k].type != KxDb::kCellContentValue) continue;
      // Replaced only if cellValue makes something other than text of it.
      if (const KxValue now = cellValue(*text, false); !now.get<KxString>()) cells[i].contents[k].value = now;
    }
  }
}

// In earlier drawings cells got formats from fields alone, and with them the type of what these showed then.
static void forgetTypesOfFields(KxArray<KxDbTableCell>& cells) {
  for (int i = 0; i < cells.length(); ++i) {
    const KxDbTableCell& cell = std::as_const(cells)[i];
    if (cell.format.isEmpty() || cell.dataType == KxValue::kGeneral) continue;
    KxDbTableCell& own = cells[i];
    own.dataType = KxValue::kGeneral;
    own.unitType = KxValue::kNoUnit;
    // The format goes too only where a single field is all the cell holds; beside other contents
    // it stays.
    if (own.contents.length() == 1 && !own.contents[0].field.isNull()) own.format = {};
  }
}

KXRX_DEFINE(KxDbTable, KxDbBlockReference, L"TABLE")

KxDbTable::KxDbTable() = default;
KxDbTable::~KxDbTable() = default;

void KxDbTable::writeMembers(KxDbDwgFiler& filer) const {
  KxDbBlockReference::writeMembers(filer);
  filer.writeClass(KxDbTable::desc());
  KXDB_TABLE_MEMBERS(KXDB_WRITE_MEMBER, KXDB_WRITE_MEMBER)
}

void KxDbTable::readMembers(KxDbDwgFiler& filer) {
  KxDbBlockReference::readMembers(filer);
  filer.readClass(KxDbTable::desc());
  KXDB_TABLE_MEMBERS(KXDB_READ_MEMBER, KXDB_READ_MEMBER)
  grid_.reset();
  // Undo brings back a state this table has had, so it is neither converted nor checked.
  const bool isKnown = filer.filerType() == KxDbDwgFiler::kUndoFiler;
  const bool mayBeEarlier = !isKnown && !dynamic_cast<CellSharingFiler*>(&filer);
  // Forgetting comes first: it sets cells back to kGeneral, the only type that readNumbers looks
  // at.
  if (mayBeEarlier) forgetTypesOfFields(cells_);
  if (mayBeEarlier) readNumbers(cells_);
  if (filer.filerStatus() == Kstx::eOk && !isKnown && !isSound()) filer.setFilerStatus(Kstx::eFilerError);
}

bool KxDbTable::isSound() const {
  const TableSoundness check(numRows(), numColumns());
  return check.lines(rows_) && check.lines(columns_) && check.cells(cells_) && check.merges(merges_) &&
         check.links(links_) && check.breaks(breakRows_, topLabelCount_, bottomLabelCount_) &&
         std::isfinite(breakSpacing_) && breakSpacing_ >= 0 && std::isfinite(styleScale_) &&
         styleScale_ > 0 && (flowDirection_ == kRowsRunDown || flowDirection_ == kRowsRunUp);
}

// A reference from here lasts only until the next change of shape or the next reading, which
// delete the grid.
const TableGrid& KxDbTable::grid() const {
  if (!grid_)
    grid_ =
        std::make_unique<TableGrid>(*this, merges_, links_, breakRows_, topLabelCount_, bottomLabelCount_);
  return *grid_;
}

// To be called before rows, columns, merges, links or breaks change. If the change is refused, the
// grid stays.
Kstx::ErrorStatus KxDbTable::beginShapeChange() {
  const Kstx::ErrorStatus status = beginChange();
  if (status == Kstx::eOk) grid_.reset();
  return status;
}

Kstx::ErrorStatus KxDbTable::setFlowDirection(int flow) {
  return flow == kRowsRunDown || flow == kRowsRunUp ? change(flowDirection_, flow) : Kstx::eInvalidInput;
}

KxDbObject* KxDbTable::clone() const {
  auto* copy = static_cast<KxDbTable*>(KxDbBlockReference::clone());
  if (!copy) return nullptr;
  // The copy is expected to have the same cells in the same order, so a running index finds the
  // counterpart.
  int place = 0;
  for (const KxDbTableCell& cell : cells_) {
    for (int k = 0; k < cell.contents.length(); ++k) {
      if (cell.contents[k].type != KxDb::kCellContentField) continue;
      KxDbCellContent& content = copy->cells_[place].contents[k];
      content.type = KxDb::kCellContentValue;
      content.value = value(cell.row, cell.column, k);
    }
    ++place;
  }
  return copy;
}

Kstx::ErrorStatus KxDbTable::transformBy(const KxGeMatrix3d& transform) {
  if (!transform.isUniScaledOrtho()) return Kstx::eCannotScaleNonUniformly;
  const Kstx::ErrorStatus status = beginShapeChange();
  if (status != Kstx::eOk) return status;
  const double scale = transform.scale();
  for (KxArray<KxDbTableLine>* lines : {&rows_, &columns_})
    for (KxDbTableLine& line : *lines) line.size *= scale;
  // A mere move or turn leaves the cells alone, so their parts can stay shared.
  for (int i = 0; scale != 1 && i < cells_.length(); ++i) {
    KxDbTableCell& cell = cells_[i];
    for (KxDbCellMargin& margin : cell.margins) margin.size *= scale;
    for (KxDbCellContent& content : cell.contents) {
      content.textHeight *= scale;
      if (content.type == KxDb::kCellContentBlock) content.scale *= scale;
    }
  }
  styleScale_ *= scale;
  breakSpacing_ *= scale;
  const KxGeVector3d along = transform * direction();
  // A mirrored table lies on its back.
  const KxGeVector3d across = transform * normal().crossProduct(direction());
  // For a table along x that faces z, mirroring in x gives along (-1, 0, 0) and across (0, 1, 0),
  // so the normal becomes (0, 0, -1).
  setNormal(along.crossProduct(across).normal());
  setDirection(along.normal());
  return setPosition(transform * position());
}

Kstx::ErrorStatus KxDbTable::setScaleFactors(const KxGeVector3d& factors) {
  if (std::abs(factors.x) != std::abs(factors.y)) return Kstx::eCannotScaleNonUniformly;
  // Factors are absolute, so the table is scaled by their ratio to the present ones: from 2 to 3
  // means 1.5. A present factor of 0 gives no finite ratio and is refused, as is a new one of 0.
  const double along = factors.x / scaleFactors().x, across = factors.y / scaleFactors().y;
  if (!std::isfinite(along) || along == 0) return Kstx::eInvalidInput;
  const KxGeMatrix3d toOwn = KxGeMatrix3d::translation(position().asVector()) *
                             KxGeMatrix3d::planeToWorld(normal()) *
                             KxGeMatrix3d::rotation(rotation(), KxGeVector3d::kZAxis);
  // Depth is scaled by the same amount as width, as transformBy accepts only uniform transforms.
  // The signs stay in the plane, where a negative factor mirrors.
  const KxGeMatrix3d scaled =
      KxGeMatrix3d::alignment({}, {along, 0, 0}, {0, across, 0}, {0, 0, std::abs(along)});
  // Scaling happens in the table's own axes about its position, which therefore stays put. The
  // base class gets the factors only if this succeeds.
  const Kstx::ErrorStatus status = transformBy(toOwn * scaled * toOwn.inverse());
  return status == Kstx::eOk ? KxDbBlockReference::setScaleFactors(factors) : status;
}

double KxDbTable::rotation() const { return angleInPlane(direction(), normal()); }

Kstx::ErrorStatus KxDbTable::setRotation(double angle) {
  return setDirection(KxGeMatrix3d::planeToWorld(normal()) *
                      KxGeVector3d{std::cos(angle), std::sin(angle), 0});
}

bool KxDbTable::hasSubSelection() const { return getSubSelection() != KxCellRange(); }

// Rows that are gone meanwhile aren't selected any more.
KxCellRange KxDbTable::getSubSelection() const {
  // If the top left cell is gone, nothing is selected. Otherwise the range is cut: rows 3 to 6
  // become 3 to 4 in a table that now has five rows.
  if (!has(subSelection_.topRow, subSelection_.leftColumn)) return {};
  KxCellRange selected = subSelection_;
  selected.bottomRow = std::min(selected.bottomRow, numRows() - 1);
  selected.rightColumn = std::min(selected.rightColumn, numColumns() - 1);
  return selected;
}

Kstx::ErrorStatus KxDbTable::setSubSelection(const KxCellRange& range) {
  // The default range is let through to clear the selection; others must lie inside, with their
  // corners in order.
  const bool isInside = has(range.topRow, range.leftColumn) && has(range.bottomRow, range.rightColumn) &&
                        range.topRow <= range.bottomRow && range.leftColumn <= range.rightColumn;
  if (!isInside && range != KxCellRange()) return Kstx::eOutOfRange;
  subSelection_ = range;
  return Kstx::eOk;
}
