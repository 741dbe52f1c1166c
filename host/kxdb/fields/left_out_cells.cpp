/*
 * Finds out what to tell about cells just entered, and puts it into sentences. An entered formula
 * is checked against everything in the cells it names, whereas other formulas are checked against
 * the texts just entered and the signs of the whole table. Both ways end in lookAt, which sorts
 * the findings into sets that told() then words. The gathering has to come first, since it decides
 * whether the other formulas are looked at.
 */
#include "host/kxdb/fields/left_out_cells.h"

#include <algorithm>
#include <map>
#include <optional>
#include <set>

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/entities/table_soundness.h"
#include "host/kxdb/fields/formula_fields.h"
#include "host/kxdb/fields/moved_cells.h"
#include "host/kxdb/fields/named_cells.h"
#include "host/kxdb/fields/text_field.h"
#include "host/kxdb/number_signs.h"
#include "host/kxdb/typed_numbers.h"
#include "host/kxdb/value_format.h"
#include "kxdb/database.h"
#include "kxdb/field.h"
#include "kxdb/table.h"
#include "strings/characters.h"
#include "strings/format.h"
#include "strings/width.h"

namespace {

// As an amount does, whatever stands behind its first digits.
bool beginsLikeNumber(const KxString& text) {
  // Signs may precede the first digit, but no letters: "12 pcs" and "-5 m" pass, "No 5" doesn't,
  // and neither does a text without digits.
  const std::wstring wide = text::inPlainWidth(text.view());
  const std::wstring_view typed = text::trim(wide);
  const std::size_t digit = typed.find_first_of(L"0123456789");
  return digit != typed.npos &&
         std::none_of(typed.begin(), typed.begin() + static_cast<std::ptrdiff_t>(digit),
                      [](wchar_t c) { return text::isLetterOrDigit(c); });
}

// Places are sorted by row, then column, so the walk can begin at the top left corner and end
// below the last row. Rows in between also bring cells beside the range: for rows 1 to 3 and
// columns 2 to 4 it meets (2, 0), which the test of the column drops.
CellPlaces within(const CellPlaces& cells, const KxCellRange& range) {
  CellPlaces found;
  for (auto cell = cells.lower_bound({range.topRow, range.leftColumn});
       cell != cells.end() && cell->first <= range.bottomRow; ++cell)
    if (cell->second >= range.leftColumn && cell->second <= range.rightColumn) found.insert(*cell);
  return found;
}

// Cells in which a sign stands.
struct SignUses {
  // Both sets belong to the same sign. It is ambiguous only when neither is empty.
  CellPlaces beforeDecimals, betweenThousands;

  bool areMixed() const { return !beforeDecimals.empty() && !betweenThousands.empty(); }
  void add(const SignUses& other) {
    beforeDecimals.insert(other.beforeDecimals.begin(), other.beforeDecimals.end());
    betweenThousands.insert(other.betweenThousands.begin(), other.betweenThousands.end());
  }
};

// What matters of some cells.
struct Contents {
  CellPlaces texts;
  std::map<wchar_t, SignUses> signs;

  // Sorts one cell in: a text goes to texts, a number leaves the signs it is shown with, and a
  // cell without a value leaves nothing.
  void add(const KxDbTable& table, const KxDbTableCell& cell) {
    const std::pair place(cell.row, cell.column);
    const auto value = cell.contents.isEmpty() ? std::nullopt : countedValue(table, cell);
    if (!value || (value->get<int>() && value->look().isEmpty())) return;
    const KxString shown = table.textString(cell.row, cell.column);
    if (value->get<KxString>()) {
      // A length in feet is a text that can still be read as an amount, so it isn't reported.
      if (!lengthInFeet(shown)) texts.insert(place);
      return;
    }
    const auto number = shownNumber(*value);
    // Which sign does what follows from comparing the text with the number: "1,234.5" for 1234.5
    // has the point before decimals and the comma between thousands. A sign that doesn't occur in
    // the text isn't noted, so "1200" adds nothing.
    const auto own = number ? signsShowing(shown, *number) : std::nullopt;
    if (!own) return;
    if (shown.view().find(own->decimal) != std::wstring_view::npos)
      signs[own->decimal].beforeDecimals.insert(place);
    if (shown.view().find(own->thousands) != std::wstring_view::npos)
      signs[own->thousands].betweenThousands.insert(place);
  }

  Contents in(const KxCellRange& range) const {
    Contents found{within(texts, range), {}};
    for (const auto& [sign, uses] : signs)
      found.signs[sign] = {within(uses.beforeDecimals, range), within(uses.betweenThousands, range)};
    return found;
  }
};

class CellsToTell {
 public:
  CellsToTell(const KxDbTable& table, const CellPlaces& entered) : table_(table), entered_(entered) {}

  std::wstring run() {
    Contents contents;
    for (const auto& [row, column] : entered_) {
      const KxDbTableCell* cell = table_.findCell(row, column);
      // A cell that holds nothing but a formula is judged by the cells which that names, not by
      // its own result.
      const KxDbField* field = soleFieldOf(table_, row, column);
      if (field && field->evaluatorId() == kFormulaEvaluator)
        lookAt(*field, true, [&](const KxCellRange& cells) { return contentsOf(cells); });
      else if (cell)
        contents.add(table_, *cell);
    }
    // The other use of a sign may stand in a cell that was entered long ago, so signs are gathered
    // again from the whole table. Texts stay those just entered, or old ones would be told of each
    // time.
    if (!contents.signs.empty())
      contents.signs = contentsOf({0, 0, table_.numRows() - 1, table_.numColumns() - 1}).signs;
    // Has to follow the gathering above: in the entered cells alone a sign may have one use and
    // look harmless.
    std::erase_if(contents.signs, [](const auto& sign) { return !sign.second.areMixed(); });
    if (!contents.texts.empty() || !contents.signs.empty())
      for (const KxDbObjectId id : table_.database()->state().fields)
        if (const auto* formula = liveObject<KxDbField>(id); formula && mayCountEntered(*formula))
          lookAt(*formula, false, [&](const KxCellRange& cells) { return contents.in(cells); });
    return told();
  }

 private:
  // The cells come row by row, which lets the loop stop at the first one below the range.
  Contents contentsOf(const KxCellRange& range) const {
    Contents contents;
    const KxArray<KxDbTableCell>& cells = table_.cells();
    for (auto cell = cells.from(range.topRow); cell != cells.end() && cell->row <= range.bottomRow; ++cell)
      if (cell->column >= range.leftColumn && cell->column <= range.rightColumn) contents.add(table_, *cell);
    return contents;
  }

  // Picks out the formulas worth a closer look: those that may read an entered cell of this table.
  bool mayCountEntered(const KxDbField& formula) const {
    return table_.database()->state().results.mayRead(
        formula, table_.objectId(),
        [&](const KxCellRange& cells) { return !within(entered_, cells).empty(); });
  }

  // What is found in its cells.
  template <typename Find>
  void lookAt(const KxDbField& formula, bool isEntered, Find contentsIn) {
    // Signs are added up over all the arguments of one formula, because it is the formula that
    // counts both cells. Two formulas that each read one use don't make a mixture.
    std::map<wchar_t, SignUses> signs;
    for (const NamedByFormula& named : cellsNamedBy(formula)) {
      if (named.table != table_.objectId()) continue;
      const Contents contents = contentsIn(named.cells);
      for (const auto& [row, column] : contents.texts)
        if (!named.isCounted)
          withoutNumber_.emplace(row, column);
        else if (beginsLikeNumber(table_.textString(row, column)))
          leftOut_.emplace(row, column);
      for (const auto& [sign, uses] : contents.signs) signs[sign].add(uses);
    }
    // With "1,5" for 1.5 in A1 and "1,200" for 1200 in A2, Sum(A1:A2) mixes the comma. Unless the
    // formula itself was entered, one of these cells must have been, or the news would be old.
    for (const auto& [sign, uses] : signs)
      if (uses.areMixed() &&
          (isEntered || hasEntered(uses.beforeDecimals) || hasEntered(uses.betweenThousands)))
        mixed_[sign].add(uses);
  }

  bool hasEntered(const CellPlaces& cells) const {
    return std::any_of(cells.begin(), cells.end(), [&](const auto& cell) { return entered_.contains(cell); });
  }

  // Sentences come in a fixed order with a space between them, and without findings the text is
  // empty.
  std::wstring told() const {
    std::wstring told;
    const auto add = [&](const std::wstring& sentence) { told += (told.empty() ? L"" : L" ") + sentence; };
    if (!leftOut_.empty())
      add(text::format(L"Sums leave out %s: no number can be read there.", fewNames(leftOut_)));
    if (!withoutNumber_.empty())
      add(text::format(L"Formulas with %s have no result: no number can be read there.",
                       fewNames(withoutNumber_)));
    for (const auto& [sign, uses] : mixed_)
      add(text::format(L"The %s stands before decimals in %s, but between thousands in %s.",
                       sign == L',' ? L"comma" : L"point", fewNames(uses.beforeDecimals),
                       fewNames(uses.betweenThousands)));
    return told;
  }

  // Both are references, so the table and the places have to outlive this object.
  const KxDbTable& table_;
  const CellPlaces& entered_;
  CellPlaces leftOut_, withoutNumber_;
  std::map<wchar_t, SignUses> mixed_;
};

}  // namespace

// A table outside a drawing has no fields to walk through, and run() relies on the database being
// there.
std::wstring tellLeftOut(const KxDbTable& table, const CellPlaces& entered) {
  return table.database() ? CellsToTell(table, entered).run() : std::wstring();
}
