/*
 * Gives formulas new cell names when cells move, or when formulas are copied. CellRenaming copies
 * a formula bit by bit and asks a Move where the cells of each argument are now; callers differ in
 * their Move and in the table in which they say the formula stood. Computing the new code is apart
 * from storing it, so the same path also serves to list the cells that a formula names. A name
 * without a table is read in the table where the formula stood and written for the one where it
 * stands.
 */
#include "host/kxdb/fields/moved_cells.h"

#include <algorithm>
#include <set>

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/entities/table_soundness.h"
#include "host/kxdb/fields/field_code.h"
#include "host/kxdb/fields/formula.h"
#include "host/kxdb/fields/formula_fields.h"
#include "host/kxdb/fields/named_cells.h"
#include "host/kxdb/fields/text_field.h"
#include "kxcore/extras.h"
#include "kxdb/cell_names.h"
#include "kxdb/database.h"
#include "kxdb/field.h"
#include "kxdb/table.h"
#include "strings/characters.h"
#include "strings/formula_numbers.h"

namespace {

// Cells in their table.
struct Place {
  KxDbObjectId table;
  KxCellRange cells;
};

// Where cells are now that a formula names, a single one never in several places. Nowhere when it needn't
// name them any more, and none when it has to tell that they are gone.
using Places = std::optional<std::vector<Place>>;
using Move =
    std::function<Places(const Place& before, const NamedCells::Argument& named, const NamedCells& all)>;

// Copies a formula, and gives the cells that have moved new names on the way.
class CellRenaming {
 public:
  // The tables are those in which the formula stood and stands.
  CellRenaming(std::wstring_view formula, KxDbObjectId tableBefore, KxDbObjectId table, const Move& move)
      : rest_(formula), tableBefore_(tableBefore), table_(table), move_(move) {}

  std::wstring run() {
    while (!rest_.empty()) {
      // Where this is zero, as at a sign, one character is copied, so that the loop gets on.
      const std::size_t word = text::lengthOfWord(rest_);
      // Numbers come first and are copied whole, so that letters and digits within them aren't
      // taken for a cell.
      if (text::isDigit(rest_[0]) || (rest_[0] == L'.' && rest_.size() > 1 && text::isDigit(rest_[1])))
        copy(lengthOfNumber(rest_));
      else if (const auto cells = word > 0 ? leadingCells(rest_) : std::nullopt)
        rename(*cells);
      else if (text::equalNoCase(rest_.substr(0, word), L"Table"))
        copy(rest_.size());  // nobody can say whose cells the others are
      else
        copy(std::max<std::size_t>(word, 1));
    }
    return result_;
  }

 private:
  // What one table contributes, its names joined by commas as a function takes them.
  struct Part {
    KxDbObjectId table;
    std::wstring cells;
  };

  void copy(std::size_t length) {
    result_ += rest_.substr(0, length);
    rest_.remove_prefix(length);
  }

  // Builds two versions at once: inPlace keeps the writing of the formula, while parts sorts the
  // cells by table. Which one is used shows only after the last argument.
  void rename(const NamedCells& named) {
    const KxDbObjectId before = named.table.value_or(tableBefore_);
    std::vector<Part> parts;  // a table for each
    // The texts of the arguments are views into the text of the whole, so the distance between
    // their pointers is an offset.
    const auto lengthUpTo = [](std::wstring_view from, const NamedCells::Argument& argument) {
      return static_cast<std::size_t>(argument.text.data() - from.data());
    };
    std::wstring inPlace(named.text.substr(0, lengthUpTo(named.text, named.arguments.front())));
    std::wstring_view rest = named.text;
    for (const NamedCells::Argument& argument : named.arguments) {
      // For the first argument this is what stands before it, such as "Sum(", which inPlace
      // already has.
      const std::wstring_view comma = rest.substr(0, lengthUpTo(rest, argument));
      rest.remove_prefix(comma.size() + argument.text.size());
      // An argument without a range isn't asked about, and counts as gone.
      const Places now = argument.range ? move_({before, *argument.range}, argument, named) : std::nullopt;
      if (now && now->empty()) continue;
      const std::wstring cells = now ? namesOf(*now, argument) : kGoneCells;
      const KxDbObjectId table = now ? now->front().table : before;
      // When Sum(A1:A2,B1) loses its first range, nothing has been written yet as B1 comes up, so
      // the comma goes as well and Sum(B1) remains.
      if (!parts.empty()) inPlace += comma;
      inPlace += cells;
      const auto found =
          std::find_if(parts.begin(), parts.end(), [&](const Part& part) { return part.table == table; });
      if (found == parts.end())
        parts.push_back({table, cells});
      else
        found->cells += L"," + cells;
    }
    // With every argument dropped, the function would stand empty. It has to say that its cells
    // are gone.
    if (parts.empty()) {
      parts.push_back({before, kGoneCells});
      inPlace += kGoneCells;
    }
    // The old wording fits if all cells lie in the table that it means: the one it names, or else
    // the one where the formula stands now. A formula that has moved together with its cells thus
    // needs no Table(), but one whose cells stayed behind does.
    const bool isTableSame = parts.size() == 1 && parts[0].table == named.table.value_or(table_);
    result_ += isTableSame ? inPlace + std::wstring(rest) : written(std::wstring(named.function), parts);
    rest_.remove_prefix(named.text.size());
  }

  // All in one table.
  static std::wstring namesOf(const std::vector<Place>& places, const NamedCells::Argument& like) {
    std::wstring names;
    for (const Place& place : places) {
      if (!names.empty()) names += L",";
      // A range that hasn't moved keeps its text to the letter, which lets an untouched formula
      // come out equal and remain unwritten.
      names += place.cells == like.range ? like.text : nameOf(place.cells, like);
    }
    return names;
  }
  // A range keeps its colon even when a single cell is left of it, such as B2:B2, so that it goes
  // on being treated as a range.
  static std::wstring nameOf(const KxCellRange& cells, const NamedCells::Argument& like) {
    const std::wstring first = nameOf(cells.topRow, cells.leftColumn, like.first);
    return like.hasColon ? first + L":" + nameOf(cells.bottomRow, cells.rightColumn, like.last) : first;
  }
  // Rows count from 0 here and from 1 in names: row 4 of column B with a fixed row becomes B$5.
  static std::wstring nameOf(int row, int column, NamedCells::Fixed fixed) {
    return (fixed.column ? L"$" : L"") + columnLetters(column) + (fixed.row ? L"$" : L"") +
           std::to_wstring(row + 1);
  }

  // A function takes cells of one table only.
  std::wstring written(const std::wstring& function, const std::vector<Part>& parts) const {
    // Averages can't be added up. With 2 in one table and 4 and 6 in another they would give 2 + 5
    // = 7, whereas the sum 12 through the count 3 gives 4.
    if (parts.size() > 1 && text::equalNoCase(function, L"Average"))
      return L"(" + written(L"Sum", parts) + L"/" + written(L"Count", parts) + L")";
    std::wstring sum;
    for (const Part& part : parts) {
      const std::wstring call = function.empty() ? part.cells : function + L"(" + part.cells + L")";
      if (!sum.empty()) sum += L"+";
      if (part.table == table_)
        sum += call;
      else
        sum += text::format(
            function.empty() ? L"Table(%%<\\_ObjId %llu>%%).%s" : L"Table(%%<\\_ObjId %llu>%%).Evaluate(%s)",
            part.table.number(), call);
    }
    // Brackets hold the sum together where the formula goes on with * or /.
    return parts.size() > 1 ? L"(" + sum + L")" : sum;
  }

  std::wstring_view rest_;
  std::wstring result_;
  KxDbObjectId tableBefore_, table_;
  // A reference, like the view of the formula above: both have to live until run() is done.
  const Move& move_;
};

// Asks in which table the cells of a formula stood that has moved itself.
using TableBefore = std::function<KxDbObjectId(const KxDbField& formula)>;

std::wstring renamedCode(const KxDbField& field, const Move& move, const TableBefore& tableBefore) {
  // Must stay alive, as the request below is a view into it.
  const KxString whole = field.getFieldCode();
  std::wstring code(whole.view());
  if (!(field.evaluatorId() == kFormulaEvaluator)) return code;
  const std::wstring_view request = FieldCode(whole.view()).request;
  // The offset is measured in the original and used in its copy, which is still the same up to
  // this replacement.
  return code.replace(static_cast<std::size_t>(request.data() - whole.view().data()), request.size(),
                      CellRenaming(request, tableBefore(field), objectWithField(field), move).run());
}

void rewriteFormula(const KxDbField& field, const Move& move, const TableBefore& tableBefore) {
  const std::wstring now = renamedCode(field, move, tableBefore);
  // Fields whose code stays the same, those that are no formulas among them, aren't opened at all.
  if (field.getFieldCode() == now) return;
  if (const KxDbObjectPointer<KxDbField> open(field.objectId(), KxDb::kForWrite); open)
    open->rewriteCode(now);
}

// As copies of formulas name cells.
Move shiftedBy(int rows, int columns) {
  // Ends fixed by a $ stay: one row down, A$1:A3 becomes A$1:A4. The numbers are captured by value
  // because the Move outlives this call.
  return [=](const Place& before, const NamedCells::Argument& named, const NamedCells&) -> Places {
    Place now = before;
    if (!named.first.row) now.cells.topRow += rows;
    if (!named.last.row) now.cells.bottomRow += rows;
    if (!named.first.column) now.cells.leftColumn += columns;
    if (!named.last.column) now.cells.rightColumn += columns;
    const auto& [top, left, bottom, right] = now.cells;
    // A copy that would have to name a cell above or left of the table says that it is gone, as B1
    // does one row up.
    return std::min({top, left, bottom, right}) < 0 ? std::nullopt : Places({now});
  };
}

NamedByFormula inFormula(const Place& place, const NamedCells::Argument& named, const NamedCells& all) {
  // One end is fixed and the other isn't, as in $B$2:B5, so that the range grows from copy to
  // copy.
  const bool isRunning = named.first.row != named.last.row || named.first.column != named.last.column;
  NamedByFormula cells{place.table, place.cells, {}, !all.function.empty(), named.first.row, isRunning};
  // Just for a range: all ranges of the same function, this one included. Single cells beside them
  // aren't listed.
  for (const NamedCells::Argument& argument : all.arguments)
    if (named.hasColon && argument.hasColon && argument.range) cells.sum.push_back(*argument.range);
  return cells;
}

void rewriteFormulas(const KxDbDatabase& drawing, const Move& move, const TableBefore& tableBefore) {
  for (const KxDbObjectId id : drawing.state().fields)
    if (const auto* field = liveObject<KxDbField>(id)) rewriteFormula(*field, move, tableBefore);
}

// A range with those of its rows or columns that have gone on along it, where nothing stands between.
KxCellRange withMovedLines(const KxCellRange& cells, const KxCellRange& moved, const KxDbTable& table,
                           int rows, int columns) {
  // Rows count only if the move is straight up or down and covers the full width of the range, and
  // columns likewise. A slanting move leaves the range as it is.
  const bool areRows = columns == 0 && moved.leftColumn <= cells.leftColumn &&
                       moved.rightColumn >= cells.rightColumn,
             areColumns = rows == 0 && moved.topRow <= cells.topRow && moved.bottomRow >= cells.bottomRow;
  if (!doRangesMeet(cells, moved) || (!areRows && !areColumns)) return cells;
  // The part of the range that has moved, at its new place. If A4:A5 of A2:A5 go down by two rows,
  // this is A6:A7 and the range becomes A2:A7.
  const KxCellRange lines{std::max(cells.topRow, moved.topRow) + rows,
                          std::max(cells.leftColumn, moved.leftColumn) + columns,
                          std::min(cells.bottomRow, moved.bottomRow) + rows,
                          std::min(cells.rightColumn, moved.rightColumn) + columns};
  const KxCellRange all = rangeAround(cells, lines);
  const KxArray<KxDbTableCell>& filled = table.cells();
  // Had they gone down by three, row 6 would lie between: any text in A6 then keeps the range at
  // A2:A5, since the formula would count a cell it never named. Empty cells don't matter.
  const bool isAnythingBetween = std::any_of(filled.begin(), filled.end(), [&](const KxDbTableCell& cell) {
    const KxCellRange place = cellAt(cell.row, cell.column);
    return isRangeWithin(place, all) && !isRangeWithin(place, cells) && !isRangeWithin(place, lines) &&
           !table.textString(cell.row, cell.column).isEmpty();
  });
  return isAnythingBetween ? cells : all;
}

}  // namespace

// For moves within one table, where the formulas are taken to stand in the table they stood in
// before. Formulas in other objects of the drawing are followed up too, as they may name these
// cells.
void followMovedCells(const KxDbTable& table, const CellMove& move) {
  if (!table.database()) return;
  for (const KxDbObjectId id : table.database()->state().fields) {
    const auto* field = liveObject<KxDbField>(id);
    if (!field) continue;
    const auto moveWithin = [&](const Place& before, const NamedCells::Argument& named,
                                const NamedCells& all) -> Places {
      if (before.table != table.objectId()) return std::vector{before};
      std::vector<Place> now;
      // One range may come back as several pieces, which are then written side by side with
      // commas.
      for (const KxCellRange& cells : move(*field, inFormula(before, named, all)))
        now.push_back({before.table, cells});
      // A range gets shorter without a word, down to nothing where others are named beside it.
      return now.empty() && !named.hasColon ? std::nullopt : Places(now);
    };
    rewriteFormula(*field, moveWithin, objectWithField);
  }
}

// To be called when the cells already stand at their new place, since the target table is searched
// for what lies between. Only formulas in the drawing that the cells come from are rewritten.
void kxdbFollowMovedCells(KxDbObjectId from, const KxCellRange& moved, const KxDbTable& to, int rows,
                          int columns, const KxArray<KxDbObjectId>& fields) {
  KxDbDatabase* drawing = from.database();
  if (!drawing || !to.database()) return;
  // Formulas can't name a table in another drawing, so cells that went there are gone for those
  // left behind.
  const bool haveLeft = drawing != to.database();
  const auto shifted = [&](const KxCellRange& cells) {
    return KxCellRange{cells.topRow + rows, cells.leftColumn + columns, cells.bottomRow + rows,
                       cells.rightColumn + columns};
  };
  const std::set<KxDbObjectId> movedFields(fields.begin(), fields.end());
  const auto move = [&](const Place& before, const NamedCells::Argument& named, const auto&) -> Places {
    if (before.table != from) return std::vector{before};
    // Cells that haven't moved as a whole stay named where they were. Just a range within the same
    // table may stretch after its moved lines.
    if (!isRangeWithin(before.cells, moved))
      return std::vector{named.hasColon && from == to.objectId()
                             ? Place{from, withMovedLines(before.cells, moved, to, rows, columns)}
                             : before};
    return haveLeft ? std::nullopt : Places({Place{to.objectId(), shifted(before.cells)}});
  };
  // A formula that moved along already stands in the new table, but its names without a table
  // still mean the old one. The list has the outermost fields, hence the way up from the formula.
  rewriteFormulas(*drawing, move, [&](const KxDbField& formula) {
    const KxDbField* outermost = outermostField(formula);
    return outermost && movedFields.contains(outermost->objectId()) ? from : objectWithField(formula);
  });
}

void kxdbShiftCopiedFormulas(KxDbObjectId id, int rows, int columns) {
  const auto* field = liveObject<KxDbField>(id);
  if (!field) return;
  rewriteFormula(*field, shiftedBy(rows, columns), objectWithField);
  // Formulas may lie within a text field, so the shift goes down through all children. A field
  // that isn't a formula keeps its code.
  for (const KxDbObjectId& child : field->childIds()) kxdbShiftCopiedFormulas(child, rows, columns);
}

std::vector<NamedByFormula> cellsNamedBy(const KxDbField& formula) {
  std::vector<NamedByFormula> found;
  if (!(formula.evaluatorId() == kFormulaEvaluator)) return found;
  // Answers each place unchanged and notes it on the way; the code that results is dropped. Names
  // behind a table that can't be read aren't found, as the rest is copied there without a look.
  const Move look = [&](const Place& place, const NamedCells::Argument& named,
                        const NamedCells& all) -> Places {
    found.push_back(inFormula(place, named, all));
    return std::vector{place};
  };
  renamedCode(formula, look, objectWithField);
  return found;
}
