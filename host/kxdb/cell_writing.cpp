#include "host/kxdb/cell_writing.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "host/kxdb/cell_values.h"
#include "host/kxdb/entities/cell_texts.h"
#include "host/kxdb/fields/formula_fields.h"
#include "host/kxdb/fields/left_out_cells.h"
#include "host/kxdb/fields/text_field.h"
#include "host/kxdb/fields/typed_formula.h"
#include "host/kxdb/typed_numbers.h"
#include "kxcore/print.h"
#include "kxdb/database.h"
#include "strings/characters.h"

namespace {

// Becomes the cell's field, which shows the given one.
KxDbObjectPointer<KxDbField> cellFieldWith(KxDbDatabase* drawing, KxDbField* shown, const WholeLook& look) {
  KxDbObjectPointer<KxDbField> field(new KxDbField);
  field->postInDatabase(drawing);
  const KxArray<KxDbField*> children{shown};
  field->setFieldCode(look.around(L"%<\\_FldIdx 0>%"), KxDbField::kFieldCode | KxDbField::kTextField,
                      &children);
  closeFields(children);
  return field;
}

// The number of a table only holds for this session.
std::wstring withMarkedTables(std::wstring formula) {
  constexpr std::wstring_view kTable = L"Table(";
  for (std::size_t at = 0; at + kTable.size() < formula.size(); ++at) {
    if (!text::equalNoCase(std::wstring_view(formula).substr(at, kTable.size()), kTable)) continue;
    const std::size_t start = at + kTable.size(), end = formula.find_first_not_of(L"0123456789", start);
    if (end == start || end == formula.npos || formula[end] != L')') continue;
    formula.insert(end, L">%");
    formula.insert(start, L"%<\\_ObjId ");
  }
  return formula;
}

// A number may have more digits than it shows: it stays when that is typed again.
bool keepsNumber(KxDbTable& table, int row, int column, int content, const WholeLook& typed) {
  if (!table.fieldId(row, column, content).isNull()) return false;
  const KxValue number = table.value(row, column, content);
  const WholeLook shown(cellContents(table, row, column, content));
  if (!number.get<double>() || shown.inside != typed.inside) return false;
  if (shown.before == typed.before && shown.after == typed.after) return true;
  KxValue other = number;
  const bool showsNumber =
      number.look().isEmpty() || number.look().view().find(kNumberInLook) != std::wstring_view::npos;
  other.setLook(typed.around(showsNumber ? kNumberInLook : typed.inside));
  return table.setValue(row, column, content, other) == Kstx::eOk;
}

// A number with what stands around it, such as a unit or the brackets of a debt.
struct NumberInText {
  explicit NumberInText(std::wstring_view text) {
    const std::size_t first = std::min(text.find_first_of(L"0123456789"), text.size());
    const std::size_t start = first - (first > 0 && (text[first - 1] == L'-' || text[first - 1] == L'+'));
    const std::size_t end = std::min(text.find_first_not_of(L"0123456789.,'\u2019", first), text.size());
    before = text.substr(0, start);
    number = text.substr(start, end - start);
    after = text.substr(end);
  }

  std::wstring_view before, number, after;
};

// Such as 1/2 or 2 1/4, of which the first digits are just a part.
bool hasFraction(std::wstring_view text) {
  constexpr std::wstring_view kDigits = L"0123456789";
  for (std::size_t at = text.find(L'/', 1); at < text.size() - 1; at = text.find(L'/', at + 1))
    if (kDigits.find(text[at - 1]) != kDigits.npos && kDigits.find(text[at + 1]) != kDigits.npos) return true;
  return false;
}

// Whether the cell shows its number so, and not in thousands, say.
bool showsNumber(double held, std::wstring_view shown, const text::NumberSigns& signs) {
  const auto number = numberIn(shown, signs);
  const std::size_t point = std::min(shown.find(signs.decimal), shown.size() - 1);
  const double lastPlace = std::pow(10, -static_cast<double>(shown.size() - 1 - point));
  return number && std::abs(std::abs(held) - std::abs(*number)) <= lastPlace;
}

// Cells of spreadsheets show their numbers with units, say. One in which only the digits are typed anew still
// holds a number, with the signs that it had.
std::optional<double> retypedNumber(const KxValue& held, std::wstring_view shown, std::wstring_view typed) {
  const NumberInText earlier(shown), now(typed);
  const double* number = held.get<double>();
  if (!number || hasFraction(shown) || earlier.number.empty() || earlier.before != now.before ||
      earlier.after != now.after)
    return std::nullopt;
  for (const text::NumberSigns& signs :
       {text::ownNumberSigns(), text::signsWithDecimal(L'.'), text::signsWithDecimal(L',')}) {
    if (!showsNumber(*number, earlier.number, signs)) continue;
    const auto before = numberIn(earlier.number, signs), after = numberIn(now.number, signs);
    if (!after || numberIn(typed, signs)) return std::nullopt;
    return *number * *before < 0 ? -*after : *after;
  }
  return std::nullopt;
}

Kstx::ErrorStatus write(KxDbTable& table, int row, int column, int content, const KxString& contents) {
  constexpr int kParse = 4;
  if (contents.isEmpty()) {
    const bool isThere = content < table.numContents(row, column);
    return isThere ? table.deleteContent(row, column, content) : Kstx::eOk;
  }
  const WholeLook look(contents);
  if (keepsNumber(table, row, column, content, look)) return Kstx::eOk;
  if (look.inside.size() < 2 || !look.inside.starts_with(L'=') || !table.database()) {
    const KxValue held =
        table.fieldId(row, column, content).isNull() ? table.value(row, column, content) : KxValue();
    const auto number =
        retypedNumber(held, table.textString(row, column, content).view(), withoutCodes(contents).view());
    return table.setValue(row, column, content,
                          number ? numberWithLook(*number, contents) : KxValue(contents), kParse);
  }
  const TypedFormula typed(look.inside.substr(1));
  if (!typed.problem.empty()) kxutComplain(L"%s\n", typed.problem);
  auto* formula = new KxDbField;
  formula->setFieldCode(KxString().format(L"\\%s (%s)", kFormulaEvaluator, withMarkedTables(typed.stored)));
  KxDbObjectPointer<KxDbField> field = cellFieldWith(table.database(), formula, look);
  const Kstx::ErrorStatus status = table.setFieldId(row, column, content, field->objectId(), 0);
  if (status == Kstx::eOk)
    field->evaluate();
  else
    field->erase();
  return status;
}

}  // namespace

Kstx::ErrorStatus writeTyped(KxDbTable& table, int row, int column, int content, const KxString& contents) {
  const Kstx::ErrorStatus status = write(table, row, column, content, contents);
  const std::wstring leftOut = status == Kstx::eOk ? tellLeftOut(table, {{row, column}}) : std::wstring();
  if (!leftOut.empty()) kxutPrintf(L"%s\n", leftOut);
  return status;
}

Kstx::ErrorStatus writeText(KxDbTable& table, int row, int column, int content, const KxDbObject& text,
                            const KxString& contents) {
  const KxDbField* fields = textFieldOf(text);
  if (!fields || fields->childCount() == 0) return writeTyped(table, row, column, content, contents);
  const KxDbObjectPointer<KxDbField> copy = copyField(*fields, table.database(), table.objectId());
  const Kstx::ErrorStatus status = table.setFieldId(row, column, content, copy->objectId(), 0);
  if (status == Kstx::eOk)
    copy->evaluate();
  else
    copy->erase();
  return status;
}
