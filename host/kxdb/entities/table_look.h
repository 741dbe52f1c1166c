#pragma once

#include "kxdb/table.h"
#include "kxdb/table_style.h"

// How the cells of a style look, as the table's own style says; like plain data when it has none of that
// name.
KxDbTableCellStyle lookOf(const KxDbTable& table, const KxString& style);

// How one cell looks: as it says itself, and else as its style does.
class CellLook {
 public:
  CellLook(const KxDbTable& table, int row, int column)
      : cell_(table.findCell(row, column)), style_(lookOf(table, table.cellStyle(row, column))) {}

  KxDbObjectId textStyle() const { return style_.textStyle; }
  double textHeight(int content) const;
  int alignment() const { return cell_ && cell_->alignment > 0 ? cell_->alignment : style_.alignment; }
  double margin(KxDb::CellMargin kind) const;
  // Whether it shows a colour behind its contents.
  bool isFilled() const {
    return isLikeStyle() ? style_.hasBackground : cell_->background != KxDb::kCellBackgroundNone;
  }
  KxCmColor background() const {
    return cell_ && cell_->background == KxDb::kCellBackgroundColor ? cell_->backgroundColor
                                                                    : style_.background;
  }

 private:
  bool isLikeStyle() const { return !cell_ || cell_->background == KxDb::kCellBackgroundOfStyle; }

  const KxDbTableCell* cell_;
  const KxDbTableCellStyle style_;
};

bool hasCellStyle(const KxDbTable& table, const KxString& style);
