/*
 * Works out formulas over table cells and tells what a cell counts for in them. evaluateFormula()
 * gives the formula's reader a CellReader, which notes the cells in the drawing's FieldResults,
 * has each counted by countedValue() and keeps the outcome in CountedCells, where other formulas
 * find it. A cell whose fields aren't ready stays unasked and makes this attempt fail; its fields
 * have then been asked for through read(), and the formula has to be tried again after them. On
 * the way FirstSigns gathers how the cells write numbers, for the look of the result.
 */
#include "host/kxdb/fields/formula_fields.h"

#include <cmath>

#include "host/kxdb/cell_values.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/fields/counted_cells.h"
#include "host/kxdb/fields/formula.h"
#include "host/kxdb/fields/placeholders.h"
#include "host/kxdb/fields/text_field.h"
#include "host/kxdb/number_signs.h"
#include "host/kxdb/typed_numbers.h"
#include "host/kxdb/value_format.h"
#include "kxcore/system.h"
#include "kxcore/text_editor.h"
#include "kxdb/database.h"
#include "kxdb/field.h"
#include "kxdb/table.h"

namespace {

// Of a formula that was copied without it.
bool isTableMissing(const KxDbField& field) {
  // A field without a value hasn't been worked out yet, and its formula is still tried.
  return !field.value().isEmpty() && kxdbGetFieldObjectIds(&field).contains(KxDbObjectId());
}

// A text with fields, in which their numbers have all digits. A formula without a result counts as some
// number, so that it can be told whether the text around it makes that one.
KxString withWholeNumbers(const KxDbField& cellField) {
  const KxString code = cellField.getFieldCode();
  const KxArray<KxDbObjectId> children = cellField.childIds();
  std::wstring contents;
  for (std::wstring_view rest = code.view(); !rest.empty();) {
    const FieldPlaceholder place = leadingPlaceholder(rest);
    const bool isChild = place.length > 0 && place.child < children.length();
    const auto* child = isChild ? liveObject<KxDbField>(children[place.child]) : nullptr;
    const bool isText = child && child->value().get<KxString>() && !hasNoResult(*child);
    // 17 digits bring back the same double when read again: a third is written
    // 0.33333333333333331, not as the field shows it.
    const auto number = child && !isText ? shownNumber(child->value()) : std::nullopt;
    if (!child)
      contents += rest[0];
    else if (isText)
      contents += fieldValueInContents(child->getFieldCode(KxDbField::kEvaluatedText).view());
    else
      contents += text::format(L"%.17g", number.value_or(1));
    rest.remove_prefix(child ? place.length : 1);
  }
  return contents;
}

KxValue asLength(double number) {
  KxValue length = number;
  length.setFormat(kLengthFormat);
  return length;
}

// The signs of the first decimals that a formula counts, or else those between its first thousands.
class FirstSigns {
 public:
  bool areSure() const { return areOfDecimals_; }
  // Thousands are kept only until decimals turn up: after Commas, PointDecimals replaces the comma
  // by a point, and then areSure() holds. Not to be called after that, since a cell without
  // decimals would set areOfDecimals_ back.
  void add(CountedCell::Signs own) {
    using enum CountedCell::Signs;
    areOfDecimals_ = own == PointDecimals || own == CommaDecimals;
    if (own != None && (!signs || areOfDecimals_))
      signs = text::signsWithDecimal(own == Commas || own == CommaDecimals ? L',' : L'.');
  }

  std::optional<text::NumberSigns> signs;

 private:
  bool areOfDecimals_ = false;
};

CountedCell::Signs signsOf(const KxDbTable& table, const CountedCell& cell, int column) {
  using enum CountedCell::Signs;
  const KxString shown = table.textString(cell.row, column);
  const auto own = signsShowing(shown, cell.number);
  if (!own) return None;
  const bool hasDecimals = shown.view().find(own->decimal) != std::wstring_view::npos;
  return own->hasDecimalCommas() ? hasDecimals ? CommaDecimals : Commas
         : hasDecimals           ? PointDecimals
                                 : Points;
}

// Works out a formula by what its cells show at the moment.
class CellReader {
 public:
  CellReader(const KxDbField& formula, KxDbDatabase* drawing, FirstSigns& signs)
      : ownTable_(tableOfFormula(formula)), drawing_(drawing), signs_(signs) {}

  bool operator()(const FormulaCells& cells, FormulaTotal& total) const {
    const KxDbObjectId id = cells.table.isNull() ? ownTable_ : cells.table;
    // The cells are noted before anything can fail, so that a formula without a result is looked
    // at again when they change.
    if (drawing_) drawing_->state().results.readCells(id, cells.range);
    const auto* table = liveObject<KxDbTable>(id);
    return table && id.database() == drawing_ && add(*table, cells.range, total);
  }

 private:
  bool add(const KxDbTable& table, const KxCellRange& range, FormulaTotal& total) const {
    if (!table.has(range.topRow, range.leftColumn) || !table.has(range.bottomRow, range.rightColumn))
      return false;
    // An unready or failed cell doesn't end the visit: the cells after it are still counted, and
    // so the fields that they need are asked for in the same attempt.
    bool areKnown = true;
    const auto addCell = [&](CountedCell& cell, int column) {
      using enum CountedCell::Kind;
      if (cell.kind == Unasked) count(table, column, cell);
      areKnown = areKnown && cell.kind != Unasked && cell.kind != Failed;
      if (cell.kind != Number && cell.kind != Length) return void(total.hasTexts = true);
      total.add({cell.number, cell.kind == Length});
      // Signs need the cell's shown text, so they are looked up only until decimals have settled
      // the matter, and are kept with the cell.
      if (signs_.areSure()) return;
      if (cell.signs == CountedCell::Signs::Unasked) cell.signs = signsOf(table, cell, column);
      signs_.add(cell.signs);
    };
    drawing_->state().results.countedCells(table).visit(range, addCell);
    return areKnown;
  }

  // What isn't ready stays unasked.
  void count(const KxDbTable& table, int column, CountedCell& counted) const {
    const KxDbTableCell& cell = *table.findCell(counted.row, column);
    if (!isReady(cell)) return;
    const auto value = countedValue(table, cell);
    counted.kind = value ? CountedCell::Kind::Text : CountedCell::Kind::Failed;
    const auto number = value ? numberOf(withLength(table, cell, *value)) : std::nullopt;
    if (!number) return;
    counted.number = number->number;
    counted.kind = number->isLength ? CountedCell::Kind::Length : CountedCell::Kind::Number;
    // A length written as text, or an integer without a format, tells nothing of signs, which
    // spares looking at its shown text.
    if (value->get<KxString>() || (value->get<int>() && value->look().isEmpty()))
      counted.signs = CountedCell::Signs::None;
  }

  // What shows feet and inches is a length, also as a text.
  KxValue withLength(const KxDbTable& table, const KxDbTableCell& cell, const KxValue& value) const {
    const auto length = areUnitsFeet_ ? lengthInFeet(table.textString(cell.row, cell.column)) : std::nullopt;
    // What is shown may be rounded, so a number counts with all its digits; a text has only what
    // it shows.
    const auto exact = length && !value.get<KxString>() ? shownNumber(value) : length;
    return exact ? asLength(*exact) : value;
  }

  // Whether its fields needn't be worked out first.
  bool isReady(const KxDbTableCell& cell) const {
    // In the loop read() stands before the &&, so that every child is asked for even after one
    // that wasn't ready. A circular child isn't ready either.
    bool isReady = true;
    if (const auto* field = liveObject<KxDbField>(cell.contents[0].field))
      for (const KxDbObjectId& id : field->childIds())
        if (const auto* child = liveObject<KxDbField>(id))
          isReady = drawing_->state().results.read(*child) == FieldResults::State::Ready && isReady;
    return isReady;
  }

  const KxDbObjectId ownTable_;
  KxDbDatabase* const drawing_;
  FirstSigns& signs_;
  const bool areUnitsFeet_ = areUnitsFeet();
};

// As the cells write numbers that it is made from. Where none tells, the result goes on as it was, and a
// first one is written as the session's user does.
text::NumberSigns signsOfResult(const FirstSigns& counted, const KxDbField& formula) {
  if (counted.signs) return *counted.signs;
  const KxValue& earlier = formula.value();
  // Neither an empty value nor #### tells how numbers were written.
  if (!earlier.get<int>() && !earlier.get<double>()) return text::ownNumberSigns();
  return text::signsWithDecimal(earlier.getFormat() == kDecimalCommas ? L',' : L'.');
}

}  // namespace

bool hasNoResult(const KxDbField& field) {
  const bool isFormula = field.evaluatorId() == kFormulaEvaluator;
  // A field that was never evaluated isn't one without a result. A formula gives a text only when
  // it shows ####, so any text will do as the sign of it.
  return field.state() & KxDbField::kEvaluated &&
         (field.value().isEmpty() || (isFormula && field.value().get<KxString>()));
}

std::optional<KxValue> countedValue(const KxDbTable& table, const KxDbTableCell& cell) {
  const auto* field = liveObject<KxDbField>(cell.contents[0].field);
  if (!field) {
    const KxValue& held = cell.contents[0].value;
    const KxString* text = held.get<KxString>();
    if (!text) return held;
    if (withoutCodes(*text) == kNoResult) return std::nullopt;  // a formula of a linked workbook
    // Earlier drawings hold numbers such as 1'250.00 as texts.
    const bool mayBeNumber = cell.dataType == KxValue::kGeneral && hasApostrophes(text->view());
    return mayBeNumber ? cellValue(*text, false) : held;
  }
  bool haveFailed = false;
  for (const KxDbObjectId& id : field->childIds())
    if (const auto* child = liveObject<KxDbField>(id)) haveFailed = haveFailed || hasNoResult(*child);
  const KxDbField* sole = soleFieldOf(*field);
  // The sole field may itself be the one that failed; otherwise its number is taken directly, with
  // all digits and whatever the format codes around it.
  if (sole && haveFailed) return std::nullopt;
  if (sole && !sole->value().get<KxString>()) return sole->value();
  // A property of a drawing or a sheet is a text, even where it tells how many there are.
  const KxValue shown = cell.dataType == KxValue::kGeneral
                            ? shownAsNumber(withoutCodes(withWholeNumbers(*field)))
                            : table.value(cell.row, cell.column);
  const bool isNumber = !shown.get<KxString>();
  // A failed formula went in as 1. If it stands after a minus sign, the cell reads -1, a number
  // that nobody worked out, and so has no result; with words around it the cell is a text either
  // way and stays one.
  return isNumber && haveFailed ? std::nullopt : std::optional(shown);
}

FieldResult evaluateFormula(std::wstring_view request, const EvaluatedField& asked) {
  const KxDbField& field = asked.field;
  constexpr double kLargestInteger = 1e9;
  FirstSigns signs;
  // Without its table the formula can't be worked out again, so the number that it had is kept; if
  // that was ####, it fails again.
  const auto value = isTableMissing(field) ? numberOf(field.value())
                                           : formulaValue(request, CellReader(field, asked.drawing, signs));
  // A field that is in no drawing yet is left empty instead of showing ####.
  if (!value) return {Kstx::eInvalidInput, field.objectId().isNull() ? KxValue() : KxValue(kNoResult)};
  const auto& [number, isLength] = *value;
  if (isLength && areUnitsFeet()) return asLength(number);
  // 2.5*4 becomes the integer 10. From 1e9 on whole numbers stay doubles, which keeps the cast
  // within the range of an int.
  const bool isWhole = number == std::round(number) && std::abs(number) < kLargestInteger;
  return withSigns(isWhole ? KxValue(static_cast<int>(number)) : KxValue(number),
                   signsOfResult(signs, field));
}

KxDbObjectId tableOfFormula(const KxDbField& formula) {
  KxDbObjectId holder = objectWithField(formula);
  if (liveObject<KxDbObject>(holder)) return holder;
  if (const CVrTextEditor* editor = CVrSystem::instance()->textEditor()) editor->editedTable(holder);
  return holder;
}

const KxDbField* soleFieldOf(const KxDbField& cellField) {
  const WholeLook look(cellField.getFieldCode());
  const FieldPlaceholder place = leadingPlaceholder(look.inside);
  const KxArray<KxDbObjectId> children = cellField.childIds();
  // The placeholder has to fill all that is inside the format codes. The length is asked for 0 as
  // well, since in an empty cell 0 would equal the size.
  if (place.length == 0 || place.length != look.inside.size() || place.child >= children.length())
    return nullptr;
  return liveObject<KxDbField>(children[place.child]);
}

const KxDbField* soleFieldOf(const KxDbTable& table, int row, int column) {
  const auto* field = table.has(row, column) ? liveObject<KxDbField>(table.fieldId(row, column)) : nullptr;
  return field ? soleFieldOf(*field) : nullptr;
}

bool isNothingButField(const KxDbField& cellField) {
  const KxString code = cellField.getFieldCode();
  // Here the placeholder is measured against the code with its format codes. For an empty code
  // both sides are 0, and soleFieldOf() says no.
  return leadingPlaceholder(code.view()).length == code.view().size() && soleFieldOf(cellField);
}
