#pragma once

#include <memory>
#include <string>
#include <vector>

#include <boost/iterator/iterator_facade.hpp>

#include "kxbase/array.h"
#include "kxdb/cell_range.h"
#include "kxdb/color.h"
#include "kxdb/value.h"

// What the rows, the columns and the cells of a table hold.

namespace KxDb {
enum CellContentType : int { kCellContentValue = 1, kCellContentField = 2, kCellContentBlock = 4 };
enum CellBackground : int { kCellBackgroundOfStyle = 0, kCellBackgroundNone = 1, kCellBackgroundColor = 2 };
enum CellMargin : int {
  kCellMarginTop = 1,
  kCellMarginLeft = 2,
  kCellMarginBottom = 4,
  kCellMarginRight = 8,
  kCellMarginHorzSpacing = 16,  // between several contents
  kCellMarginVertSpacing = 32
};

// How several contents of a cell stand: beside one another for as long as there is room, all side by side, or
// one below the other.
enum CellContentLayout : int {
  kCellLayoutFlow = 1,
  kCellLayoutStackedHorizontal = 2,
  kCellLayoutStackedVertical = 4
};
enum GridLine : int { kGridLineTop = 1, kGridLineBottom = 4, kGridLineLeft = 8, kGridLineRight = 32 };

// Bits.
using CellState = int;
constexpr CellState kCellContentLocked = 1;
constexpr CellState kCellLinked = 4;
constexpr CellState kCellFormatLocked = 16;
// What cells have of their own.
constexpr int kOverridesAlignment = 16;
constexpr int kOverridesColor = 64;
constexpr int kOverridesTextHeight = 128;
constexpr int kOverridesGridLine = 1;
}  // namespace KxDb

// How a line between cells looks.
struct KxGridProperty {
  KxCmColor color = KxCmColor(KxCmEntityColor::kByBlock);
  bool isVisible = true;

  friend bool operator==(const KxGridProperty&, const KxGridProperty&) = default;
};

struct KxDbCellEdge {
  KxDb::GridLine line = KxDb::kGridLineTop;
  KxGridProperty look = {};
};

struct KxDbCellContent {
  KxDb::CellContentType type = KxDb::kCellContentValue;
  KxValue value;  // also what a field gave last, for a copy without it
  KxDbHardOwnerId field;
  KxDbHardPointerId block;
  double textHeight = 0;  // that of the cell's style unless it is above 0
  KxCmColor color = KxCmColor(KxCmEntityColor::kByBlock);
  double scale = 1;
  double rotation = 0;
  bool isAutoScaled = false;  // a block as large as its cell has room for
};

struct KxDbCellMargin {
  KxDb::CellMargin kind = KxDb::kCellMarginTop;
  double size = 0;

  friend bool operator==(const KxDbCellMargin&, const KxDbCellMargin&) = default;
};

// A cell that has something of its own.
struct KxDbTableCell {
  int row = 0;
  int column = 0;
  KxDb::CellState state = 0;
  KxString style;
  int alignment = 0;  // from 1 for the upper left to 9; 0 for that of the style
  KxDb::CellBackground background = KxDb::kCellBackgroundOfStyle;
  KxCmColor backgroundColor;
  KxArray<KxDbCellMargin> margins = KxArray<KxDbCellMargin>();
  int dataType = KxValue::kGeneral;
  int unitType = KxValue::kNoUnit;
  KxString format;
  KxArray<KxDbCellContent> contents = KxArray<KxDbCellContent>();
  KxDb::CellContentLayout contentLayout = KxDb::kCellLayoutFlow;
  KxArray<KxDbCellEdge> edges = KxArray<KxDbCellEdge>();
};

class KeptCellPart;
class KxDbCellPart;
class KxDbSharedMembers;

// The cells of a table by rows, and in each row by columns. Copies share what neither of them has changed,
// and so does what is kept of them for undo.
template <>
class KxArray<KxDbTableCell> {
 public:
  class Iterator;

  int length() const { return starts_.back(); }
  bool isEmpty() const { return length() == 0; }
  Iterator begin() const;
  Iterator end() const;
  const KxDbTableCell& operator[](int i) const;
  // To be changed.
  KxDbTableCell& operator[](int i);
  // The first cell that stands there or further on.
  Iterator from(int row, int column = 0) const;

  int append(const KxDbTableCell& cell);
  KxArray& insertAt(int i, const KxDbTableCell& cell);
  KxArray& removeAt(int i);
  void removeAll() { *this = {}; }
  // From that one on they stand so many rows further down.
  void moveRows(int from, int count);

  // As they are now, to be brought back or compared. That takes next to no room until they change.
  std::shared_ptr<const KxDbSharedMembers> kept() const;
  void bringBack(const KxDbSharedMembers& kept);

 private:
  std::size_t partWith(int i) const;
  KxDbCellPart& own(std::size_t part);
  std::vector<KxDbTableCell>& changing(std::size_t part);
  void add(std::size_t part, std::vector<KxDbTableCell> cells);
  void countFrom(std::size_t part);
  void joinSmallParts();

  std::vector<std::shared_ptr<KxDbCellPart>> parts_;  // none of them is empty
  std::vector<int> starts_{0};                        // of the parts, and of what would follow them
};

// A row or a column.
struct KxDbTableLine {
  double size = 1;
  KxString style;

  friend bool operator==(const KxDbTableLine&, const KxDbTableLine&) = default;
};

class ExchangedTexts;

struct KxDbTableLink {
  KxDbHardPointerId link;
  KxCellRange range;
  std::shared_ptr<const ExchangedTexts> exchanged;  // with the file; none before the first time

  friend bool operator==(const KxDbTableLink&, const KxDbTableLink&) = default;
};

// Cells that stand one after the other.
class KxDbCellPart {
 public:
  explicit KxDbCellPart(std::vector<KxDbTableCell> held) : cells(std::move(held)) {}
  ~KxDbCellPart();
  KxDbCellPart(const KxDbCellPart&) = delete;
  KxDbCellPart& operator=(const KxDbCellPart&) = delete;

  // Before they change: what is kept of them stays as it is.
  void leaveKept();

  std::vector<KxDbTableCell> cells;
  std::shared_ptr<KeptCellPart> kept;         // none when nothing is
  std::shared_ptr<const std::string> record;  // of the cells, wherever their rows stand; may be missing
};

class KxArray<KxDbTableCell>::Iterator
    : public boost::iterator_facade<Iterator, const KxDbTableCell, std::random_access_iterator_tag> {
 public:
  Iterator() = default;
  Iterator(const KxArray& array, std::size_t part, std::size_t cell)
      : array_(&array), part_(part), cell_(cell) {}

 private:
  friend class boost::iterator_core_access;

  int place() const { return array_->starts_[part_] + static_cast<int>(cell_); }
  const KxDbTableCell& dereference() const { return array_->parts_[part_]->cells[cell_]; }
  bool equal(const Iterator& other) const { return part_ == other.part_ && cell_ == other.cell_; }
  void increment() {
    if (++cell_ < array_->parts_[part_]->cells.size()) return;
    ++part_;
    cell_ = 0;
  }
  void decrement() { advance(-1); }
  void advance(std::ptrdiff_t count) {
    const int wanted = place() + static_cast<int>(count);
    part_ = array_->partWith(wanted);
    cell_ = static_cast<std::size_t>(wanted - array_->starts_[part_]);
  }
  std::ptrdiff_t distance_to(const Iterator& other) const { return other.place() - place(); }

  const KxArray* array_ = nullptr;
  std::size_t part_ = 0, cell_ = 0;
};

inline KxArray<KxDbTableCell>::Iterator KxArray<KxDbTableCell>::begin() const { return {*this, 0, 0}; }
inline KxArray<KxDbTableCell>::Iterator KxArray<KxDbTableCell>::end() const {
  return {*this, parts_.size(), 0};
}
inline const KxDbTableCell& KxArray<KxDbTableCell>::operator[](int i) const { return begin()[i]; }
