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
#include "kxdb/cell_names.h"
#include "kxdb/database.h"
#include "kxdb/field.h"
#include "kxdb/table.h"
#include "strings/characters.h"

namespace {

// Cells in their table.
struct Place {
  KxDbObjectId table;
  KxCellRange cells;
};

// Where cells are now; none when nothing is left of them.
using Move = std::function<std::optional<Place>(const Place& before)>;

// Copies a formula, and gives the cells that have moved new names on the way.
class CellRenaming {
 public:
  // The tables are those in which the formula stood and stands.
  CellRenaming(std::wstring_view formula, KxDbObjectId tableBefore, KxDbObjectId table, const Move& move)
      : rest_(formula), tableBefore_(tableBefore), table_(table), move_(move) {}

  std::wstring run() {
    while (!rest_.empty()) {
      const std::size_t word = lengthOfWord(rest_);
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
  struct Part {
    KxDbObjectId table;
    std::wstring cells;
  };

  void copy(std::size_t length) {
    result_ += rest_.substr(0, length);
    rest_.remove_prefix(length);
  }

  void rename(const NamedCells& named) {
    const KxDbObjectId before = named.table.value_or(tableBefore_);
    std::vector<Part> parts;  // a table for each
    std::wstring inPlace;
    std::wstring_view rest = named.text;
    for (const NamedCells::Argument& argument : named.arguments) {
      const auto now = argument.range ? move_({before, *argument.range}) : std::nullopt;
      const std::wstring cells = now && now->cells == argument.range ? std::wstring(argument.text)
                                 : now                               ? nameOf(now->cells, argument.hasColon)
                                                                     : kGoneCells;
      const KxDbObjectId table = now ? now->table : before;
      const auto found =
          std::find_if(parts.begin(), parts.end(), [&](const Part& part) { return part.table == table; });
      if (found == parts.end())
        parts.push_back({table, cells});
      else
        found->cells += L"," + cells;
      const auto place = static_cast<std::size_t>(argument.text.data() - rest.data());
      inPlace += rest.substr(0, place);
      inPlace += cells;
      rest.remove_prefix(place + argument.text.size());
    }
    const bool isTableSame = parts.size() == 1 && parts[0].table == named.table.value_or(table_);
    result_ += isTableSame ? inPlace + std::wstring(rest) : written(std::wstring(named.function), parts);
    rest_.remove_prefix(named.text.size());
  }

  static std::wstring nameOf(const KxCellRange& cells, bool hasColon) {
    const std::wstring first = cellName(cells.topRow, cells.leftColumn);
    return hasColon ? first + L":" + cellName(cells.bottomRow, cells.rightColumn) : first;
  }

  // A function takes cells of one table only.
  std::wstring written(const std::wstring& function, const std::vector<Part>& parts) const {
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
    return parts.size() > 1 ? L"(" + sum + L")" : sum;
  }

  std::wstring_view rest_;
  std::wstring result_;
  KxDbObjectId tableBefore_, table_;
  const Move& move_;
};

// Asks in which table the cells of a formula stood that has moved itself.
using TableBefore = std::function<KxDbObjectId(const KxDbField& formula)>;

void rewriteFormulas(const KxDbDatabase& drawing, const Move& move, const TableBefore& tableBefore) {
  for (const auto& [handle, id] : drawing.state().objects) {
    const auto* field = liveObject<KxDbField>(id);
    if (!field || !(field->evaluatorId() == kFormulaEvaluator)) continue;
    const KxString whole = field->getFieldCode();
    const std::wstring_view request = FieldCode(whole.view()).request;
    const std::wstring now = CellRenaming(request, tableBefore(*field), objectWithField(*field), move).run();
    if (now == request) continue;
    std::wstring code(whole.view());
    code.replace(static_cast<std::size_t>(request.data() - whole.view().data()), request.size(), now);
    if (const KxDbObjectPointer<KxDbField> open(id, KxDb::kForWrite); open) open->rewriteCode(code);
  }
}

std::set<KxDbObjectId> fieldsIn(const KxDbTable& table, const KxCellRange& range) {
  std::set<KxDbObjectId> fields;
  for (const KxDbTableCell& cell : table.cells())
    if (isRangeWithin({cell.row, cell.column, cell.row, cell.column}, range))
      for (const KxDbCellContent& content : cell.contents) fields.insert(content.field);
  return fields;
}

}  // namespace

void followMovedCells(const KxDbTable& table, const CellMove& move) {
  if (!table.database()) return;
  const auto moveWithin = [&](const Place& before) -> std::optional<Place> {
    if (before.table != table.objectId()) return before;
    const auto now = move(before.cells);
    return now ? std::optional(Place{before.table, *now}) : std::nullopt;
  };
  rewriteFormulas(*table.database(), moveWithin, objectWithField);
}

void kxdbFollowMovedCells(KxDbObjectId from, const KxCellRange& moved, const KxDbTable& to, int rows,
                          int columns) {
  KxDbDatabase* drawing = from.database();
  if (!drawing || !to.database()) return;
  const bool haveLeft = drawing != to.database();
  const auto shifted = [&](const KxCellRange& cells) {
    return KxCellRange{cells.topRow + rows, cells.leftColumn + columns, cells.bottomRow + rows,
                       cells.rightColumn + columns};
  };
  const std::set<KxDbObjectId> movedFields =
      haveLeft ? std::set<KxDbObjectId>() : fieldsIn(to, shifted(moved));
  const auto move = [&](const Place& before) -> std::optional<Place> {
    if (before.table != from || !isRangeWithin(before.cells, moved)) return before;
    return haveLeft ? std::nullopt : std::optional(Place{to.objectId(), shifted(before.cells)});
  };
  rewriteFormulas(*drawing, move, [&](const KxDbField& formula) {
    const KxDbField* outermost = outermostField(formula);
    return outermost && movedFields.contains(outermost->objectId()) ? from : objectWithField(formula);
  });
  constexpr int kOnDemand = 32;
  if (haveLeft) vrdbEvaluateFields(drawing, kOnDemand, true);
}
