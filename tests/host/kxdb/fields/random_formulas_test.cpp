/*
 * Builds random formulas as text while working out their values in plain doubles, then has a field
 * evaluate each text and compares the two. A formula is a sum of products of powers of operands,
 * and depth shrinks with each parenthesis or nested field, so that the recursion ends. A table
 * with numbers, texts and empty cells supplies the references and ranges. A maker has to outlive
 * the evaluation of its formula, because the text may name the addresses of fields that the maker
 * owns.
 */
#include <random>

#include "host/kxcore/documents.h"
#include "host/kxdb/fields/formula.h"
#include "kxdb/cell_names.h"
#include "kxdb/field.h"
#include "kxdb/table.h"
#include "tests/support/host_test.h"
#include "tests/support/random_numbers.h"

namespace {

// A piece of a formula with its value. A whole formula whose value isn't finite is one that the
// field must refuse.
struct Term {
  std::wstring text;
  double value;
};

// Makes formulas together with what they come to.
class FormulaMaker {
 public:
  FormulaMaker(RandomNumbers& engine, const KxDbTable& table) : engine_(engine), table_(table) {}

  int below(int count) { return std::uniform_int_distribution(0, count - 1)(engine_); }

  // Products before sums, from left to right.
  Term formula(int depth) {
    Term whole = product(depth);
    for (int more = below(3); more > 0; --more) {
      const Term next = product(depth);
      const bool isSum = below(2) == 0;
      // Some operators have spaces around them and others have none, so that both ways of writing
      // are read.
      whole = {whole.text + (isSum ? L" + " : L"-") + next.text,
               isSum ? whole.value + next.value : whole.value - next.value};
    }
    return whole;
  }

 private:
  Term product(int depth) {
    Term whole = power(depth);
    for (int more = below(3); more > 0; --more) {
      // The comparison below is negated so that a NaN leads to a product as well, not to a
      // division.
      const Term next = power(depth);
      // Nobody can say what rounding makes of a division by almost nothing.
      const bool isProduct = below(2) == 0 || !(std::abs(next.value) > 1e-6);
      whole = {whole.text + (isProduct ? L"*" : L" / ") + next.text,
               isProduct ? whole.value * next.value : whole.value / next.value};
    }
    return whole;
  }

  // One operand in five gets a minus and an exponent from 0 to 3. The minus belongs to the
  // finished power, not to the base: 3 with the exponent 2 is written -3^2 and counts as -9. The
  // exponent 0 gives -1, even for a base of zero.
  Term power(int depth) {
    const Term base = operand(depth);
    if (below(5) > 0) return base;
    const int exponent = below(4);
    return {L"-" + base.text + L"^" + std::to_wstring(exponent), -std::pow(base.value, exponent)};
  }

  Term operand(int depth) {
    // At depth 0 only numbers, cells and functions are left to choose from, none of which goes
    // deeper.
    switch (below(depth > 0 ? 5 : 3)) {
      case 0: {
        // The value is read back from the rounded text, since that is the number the field gets to
        // see: 50000 / 997 is written as 50.150 or 5.02e+01.
        const std::wstring number = text::format(below(4) == 0 ? L"%.2e" : L"%.3f", below(100'000) / 997.0);
        return {number, std::stod(number)};
      }
      case 1: {
        const int row = below(table_.numRows()), column = below(table_.numColumns());
        const auto value = numberAt(row, column);
        // A cell that has contents but no number is no operand, so another one is drawn at the
        // same depth. An empty cell counts as 0.
        if (!value && table_.numContents(row, column) > 0) return operand(depth);  // a text
        return {place() + cellName(row, column), value.value_or(0)};
      }
      case 2:
        return function();
      case 3:
        return nested(depth - 1);
      default: {
        const Term inner = formula(depth - 1);
        return {L"(" + inner.text + L")", inner.value};
      }
    }
  }

  std::wstring place() {
    return text::format(below(2) == 0 ? L"Table(%llu)." : L"Table(%%<\\_ObjId %llu>%%).",
                        table_.objectId().number());
  }

  // Nothing for a cell that doesn't hold a double. The operand then tells texts from empty cells,
  // while the functions skip both.
  std::optional<double> numberAt(int row, int column) const {
    const KxValue value = table_.value(row, column);
    return value.get<double>() ? std::optional(*value.get<double>()) : std::nullopt;
  }

  Term function() {
    const int top = below(table_.numRows()), left = below(table_.numColumns());
    const int bottom = top + below(table_.numRows() - top), right = left + below(table_.numColumns() - left);
    double sum = 0;
    int count = 0;
    for (int row = top; row <= bottom; ++row)
      for (int column = left; column <= right; ++column)
        if (const auto value = numberAt(row, column)) {
          sum += *value;
          ++count;
        }
    // Goes from the lower left to the upper right corner, so the field has to put the rows in
    // order itself. The second parenthesis closes the Evaluate that names opens.
    const std::wstring range = L"(" + cellName(bottom, left) + L":" + cellName(top, right) + L"))";
    // Average is drawn only if there is a number to count. All three values are worked out in any
    // case, hence the max that avoids a division by zero.
    const int which = below(count > 0 ? 3 : 2);
    const wchar_t* names[] = {L"Evaluate(Sum", L"Evaluate(Count", L"Evaluate(Average"};
    const double values[] = {sum, static_cast<double>(count), sum / std::max(count, 1)};
    return {place() + names[which] + range, values[which]};
  }

  // Puts an inner formula into a field of its own and returns a reference to that field. An inner
  // formula without a finite value is dropped and another one drawn.
  Term nested(int depth) {
    const Term inner = formula(depth);
    if (!std::isfinite(inner.value)) return nested(depth);
    fields_.push_back(std::make_unique<KxDbField>());
    KxDbField& field = *fields_.back();
    // The factor 0.5 changes the value that the outer formula gets, while rounding and padding
    // concern the text alone: an inner 5 counts as 2.5 outside.
    field.setFieldCode(L"\\AcExpr (" + inner.text + L") \\f \"%lu2%pr0%th44%ct8[0.5]%ps[about ,%]\"");
    field.evaluate();
    return {text::format(L"%%<\\_FldPtr %llu>%%", reinterpret_cast<std::uintptr_t>(&field)), inner.value / 2};
  }

  RandomNumbers& engine_;
  const KxDbTable& table_;
  // The fields stay where they are while the vector grows, as the formulas contain their
  // addresses.
  std::vector<std::unique_ptr<KxDbField>> fields_;
};

TEST_F(DocumentTest, RandomFormulasEqualAPlainCalculation) {
  RandomNumbers engine;
  const KxDbObjectPointer<KxDbTable> table(new KxDbTable);
  KxDbObjectPointer<KxDbBlockTableRecord>(drawing.database->currentSpaceId(), KxDb::kForWrite)
      ->appendKxDbEntity(table.get());
  table->setNumRows(6);
  table->setNumColumns(4);
  // Cells 0, 5, 10, 15 and 20 stay empty, 7, 14 and 21 get a text, and the others a third of their
  // index, so that cell 6 holds 2.
  for (int cell = 0; cell < 24; ++cell)
    if (cell % 5 != 0)
      table->setValue(cell / 4, cell % 4, 0, cell % 7 == 0 ? KxValue(L"12") : KxValue(cell / 3.0));
  for (int i = 0; i < 300; ++i) {
    FormulaMaker maker(engine, *table);
    const Term wanted = maker.formula(3);
    KxDbField field;
    field.setFieldCode(L"\\AcExpr (" + wanted.text + L")");
    const Kstx::ErrorStatus status = field.evaluate();
    // The field has to fail exactly where the plain calculation has no finite result.
    ASSERT_EQ(status == Kstx::eOk, std::isfinite(wanted.value)) << wanted.text;
    if (status != Kstx::eOk) continue;
    KxValue value = field.value();
    // The value is read as a double below, so it is made a real first.
    value.convertTo(KxValue::kReal, KxValue::kNoUnit);
    // The tolerance grows with the result, but isn't less than 1e-9: a wanted 1e6 may be off by
    // 0.001.
    ASSERT_NEAR(*value.get<double>(), wanted.value, 1e-9 * std::max(1.0, std::abs(wanted.value)))
        << wanted.text;
  }
}

}  // namespace
