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
  const std::wstring wide = text::inPlainWidth(text.view());
  const std::wstring_view typed = text::trim(wide);
  const std::size_t digit = typed.find_first_of(L"0123456789");
  return digit != typed.npos &&
         std::none_of(typed.begin(), typed.begin() + static_cast<std::ptrdiff_t>(digit),
                      [](wchar_t c) { return text::isLetterOrDigit(c); });
}

// Cells in which a sign stands.
struct SignUses {
  CellPlaces beforeDecimals, betweenThousands;

  bool areMixed() const { return !beforeDecimals.empty() && !betweenThousands.empty(); }
  void merge(const SignUses& other) {
    beforeDecimals.insert(other.beforeDecimals.begin(), other.beforeDecimals.end());
    betweenThousands.insert(other.betweenThousands.begin(), other.betweenThousands.end());
  }
};
using Signs = std::map<wchar_t, SignUses>;

// Of some cells, those in a range.
CellPlaces within(const CellPlaces& cells, const KxCellRange& range) {
  CellPlaces found;
  for (auto cell = cells.lower_bound({range.topRow, range.leftColumn});
       cell != cells.end() && cell->first <= range.bottomRow; ++cell)
    if (cell->second >= range.leftColumn && cell->second <= range.rightColumn) found.insert(*cell);
  return found;
}

class CellsToTell {
 public:
  CellsToTell(const KxDbTable& table, const CellPlaces& entered) : table_(table), entered_(entered) {}

  std::wstring run() {
    std::set<KxDbObjectId> formulas;
    Signs signs;
    for (const auto& [row, column] : entered_) {
      if (const KxDbField* formula = soleFieldOf(table_, row, column)) formulas.insert(formula->objectId());
      if (const KxDbTableCell* cell = table_.findCell(row, column)) lookAt(*cell, texts_, signs);
    }
    const bool isAnythingSaid = !texts_.empty() || !signs.empty();
    if (formulas.empty() && !isAnythingSaid) return {};
    CellPlaces texts;
    for (const KxDbTableCell& cell : table_.cells()) lookAt(cell, texts, signs_);
    std::erase_if(signs_, [](const auto& sign) { return !sign.second.areMixed(); });
    for (const KxDbObjectId id : formulas) lookAt(id, texts, true);
    if (isAnythingSaid)
      for (const KxDbObjectId id : table_.database()->state().fields) lookAt(id, texts_, false);
    return told();
  }

 private:
  void lookAt(const KxDbTableCell& cell, CellPlaces& texts, Signs& signs) const {
    const std::pair place(cell.row, cell.column);
    const auto value = cell.contents.isEmpty() ? std::nullopt : countedValue(table_, cell);
    if (!value || (value->get<int>() && value->look().isEmpty())) return;
    const KxString shown = table_.textString(cell.row, cell.column);
    if (value->get<KxString>()) {
      if (!lengthInFeet(shown)) texts.insert(place);
      return;
    }
    const auto number = shownNumber(*value);
    const auto own = number ? signsShowing(shown, *number) : std::nullopt;
    if (!own) return;
    if (shown.view().find(own->decimal) != std::wstring_view::npos)
      signs[own->decimal].beforeDecimals.insert(place);
    if (shown.view().find(own->thousands) != std::wstring_view::npos)
      signs[own->thousands].betweenThousands.insert(place);
  }

  void lookAt(KxDbObjectId formula, const CellPlaces& texts, bool isEntered) {
    const auto* field = liveObject<KxDbField>(formula);
    if (!field) return;
    Signs signs;
    for (const NamedByFormula& named : cellsNamedBy(*field)) {
      if (named.table != table_.objectId()) continue;
      for (const auto& [row, column] : within(texts, named.cells))
        if (!named.isCounted)
          withoutNumber_.emplace(row, column);
        else if (!soleFieldOf(table_, row, column) && beginsLikeNumber(table_.textString(row, column)))
          leftOut_.emplace(row, column);
      for (const auto& [sign, uses] : signs_)
        signs[sign].merge(
            {within(uses.beforeDecimals, named.cells), within(uses.betweenThousands, named.cells)});
    }
    for (const auto& [sign, uses] : signs)
      if (uses.areMixed() &&
          (isEntered || hasEntered(uses.beforeDecimals) || hasEntered(uses.betweenThousands)))
        mixed_[sign].merge(uses);
  }

  bool hasEntered(const CellPlaces& cells) const {
    return std::any_of(cells.begin(), cells.end(), [&](const auto& cell) { return entered_.contains(cell); });
  }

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

  const KxDbTable& table_;
  const CellPlaces& entered_;
  CellPlaces texts_;  // among the entered cells
  Signs signs_;       // of the whole table, where they are mixed
  CellPlaces leftOut_, withoutNumber_;
  Signs mixed_;
};

}  // namespace

std::wstring tellLeftOut(const KxDbTable& table, const CellPlaces& entered) {
  return table.database() ? CellsToTell(table, entered).run() : std::wstring();
}
