/*
 * Writes contents into a cell and then tells the user what may not count as meant. Contents are
 * split into format codes and the inside. A number that already shows that inside is kept, a
 * formula behind an equals sign becomes a field nested in the cell's field, and the rest goes to
 * the table to be read as typed. A text that has fields hands over a copy of them instead, and one
 * without them takes the way of typed contents. Messages come after a successful write, since they
 * depend on what the cell then shows.
 */
#include "host/kxdb/cell_writing.h"

#include "host/kxcore/complain.h"
#include "host/kxdb/cell_values.h"
#include "host/kxdb/doubtful_numbers.h"
#include "host/kxdb/entities/cell_texts.h"
#include "host/kxdb/fields/formula_fields.h"
#include "host/kxdb/fields/left_out_cells.h"
#include "host/kxdb/fields/text_field.h"
#include "host/kxdb/fields/typed_formula.h"
#include "host/kxdb/number_signs.h"
#include "host/kxdb/value_format.h"
#include "kxcore/extras.h"
#include "kxcore/print.h"
#include "kxdb/data_link.h"
#include "kxdb/database.h"
#include "strings/characters.h"

namespace {

// Becomes the cell's field, which shows the given one.
KxDbObjectPointer<KxDbField> cellFieldWith(KxDbDatabase* drawing, KxDbField* shown, const WholeLook& look) {
  // The code refers to the first child by its index 0, and the look puts the typed format codes
  // around that, so the result of the formula shows in them. The child is closed here, so callers
  // leave it alone afterwards.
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
  // Wraps the number in an object reference: Table(123) becomes Table(%<\_ObjId 123>%). Digits
  // must follow the bracket directly and a closing bracket must follow them, so Table(x) and an
  // unfinished Table(12 stay as they are.
  constexpr std::wstring_view kTable = L"Table(";
  for (std::size_t at = 0; at + kTable.size() < formula.size(); ++at) {
    if (!text::equalNoCase(std::wstring_view(formula).substr(at, kTable.size()), kTable)) continue;
    const std::size_t start = at + kTable.size(), end = formula.find_first_not_of(L"0123456789", start);
    if (end == start || end == formula.npos || formula[end] != L')') continue;
    // The end goes in first: inserting at the start would shift the position of the end.
    formula.insert(end, L">%");
    formula.insert(start, L"%<\\_ObjId ");
  }
  return formula;
}

// A number may have more digits than it shows: it stays when that is typed again.
bool keepsNumber(KxDbTable& table, int row, int column, int content, const WholeLook& typed) {
  // True means that the cell needs no more writing. With 3.14159 shown as 3.14, typing 3.14 again
  // keeps all the digits, while 3.15 returns false and is written anew. A content with a field is
  // left to the ordinary way, since its value is a result and not an entry.
  if (!table.fieldId(row, column, content).isNull()) return false;
  const KxValue number = table.value(row, column, content);
  const WholeLook shown(cellContents(table, row, column, content));
  if (!number.get<double>() || shown.inside != typed.inside) return false;
  if (shown.before == typed.before && shown.after == typed.after) return true;
  KxValue other = number;
  // Other codes around the same inside change the look alone. A look without the placeholder shows
  // a fixed text for the number, so that text has to go into the new look too.
  const bool showsNumber =
      number.look().isEmpty() || number.look().view().find(kNumberInLook) != std::wstring_view::npos;
  kxdbSetLook(other, typed.around(showsNumber ? kNumberInLook : typed.inside));
  // A failure here lets the caller go on and write the contents in the ordinary way.
  return table.setValue(row, column, content, other) == Kstx::eOk;
}

Kstx::ErrorStatus write(KxDbTable& table, int row, int column, int content, const KxString& contents) {
  // Differs from kNoParsing and kParseWithPoints, so the contents count as typed by the table's
  // user.
  constexpr int kParse = 4;
  // Emptying a content that the cell doesn't have is a success, not an error.
  if (contents.isEmpty()) {
    const bool isThere = content < table.numContents(row, column);
    return isThere ? table.deleteContent(row, column, content) : Kstx::eOk;
  }
  const WholeLook look(contents);
  if (keepsNumber(table, row, column, content, look)) return Kstx::eOk;
  // A lone equals sign is a text. So is a formula in a table without a database, as its field
  // would have nowhere to be posted.
  if (look.inside.size() < 2 || !look.inside.starts_with(L'=') || !table.database())
    return table.setValue(row, column, content, contents, kParse);
  const TypedFormula typed(look.inside.substr(1));
  // A problem is told but doesn't stop the formula from being stored.
  if (!typed.problem.empty()) kxutComplain(L"%s\n", typed.problem);
  auto* formula = new KxDbField;
  formula->setFieldCode(KxString().format(L"\\%s (%s)", kFormulaEvaluator, withMarkedTables(typed.stored)));
  KxDbObjectPointer<KxDbField> field = cellFieldWith(table.database(), formula, look);
  // The field is evaluated once the cell refers to it. If the cell refuses it, it is erased, or it
  // would stay in the drawing without a cell.
  const Kstx::ErrorStatus status = table.setFieldId(row, column, content, field->objectId(), 0);
  if (status == Kstx::eOk)
    field->evaluate();
  else
    field->erase();
  return status;
}

// The sign before the decimals of a cell's number; 0 where none shows.
wchar_t decimalOf(const KxDbTable& table, int row, int column, int content) {
  // Both are needed: a value that is a number, and a shown text from which its signs can be told.
  const auto number = shownNumber(table.value(row, column, content));
  const auto signs = number ? signsShowing(table.textString(row, column, content), *number) : std::nullopt;
  return signs ? signs->decimal : 0;
}

// Of the list that feeds the cell; 0 for none.
wchar_t decimalOfList(const KxDbTable& table, int row, int column) {
  const KxDbObjectPointer<KxDbDataLink> link(table.getDataLink(row, column));
  return link ? static_cast<wchar_t>(link->lastFile().decimal) : 0;
}

// What was written may not count as its user thinks.
void tell(const KxDbTable& table, const CellPlaces& cells, const std::wstring& inDoubt = {}) {
  // Prints one message at most; cells left out go before signs in doubt.
  const std::wstring leftOut = tellLeftOut(table, cells);
  if (!leftOut.empty() || !inDoubt.empty()) kxutPrintf(L"%s\n", leftOut.empty() ? inDoubt : leftOut);
}

}  // namespace

Kstx::ErrorStatus writeTyped(KxDbTable& table, int row, int column, int content, const KxString& contents) {
  // Has to be read before the write, which replaces what the cell shows.
  const wchar_t before = decimalOf(table, row, column, content), ofList = decimalOfList(table, row, column);
  const Kstx::ErrorStatus status = write(table, row, column, content, contents);
  if (status != Kstx::eOk) return status;
  // 1.250 means another number to who has written what was there, or the list.
  const wchar_t now = decimalOf(table, row, column, content);
  // If the cell showed 2,5 and now shows 1.250, the sign has changed from comma to point and the
  // entry is in doubt. An empty cell without a list gives 0 twice, so there is nothing to compare
  // with.
  const bool isOther = (before && before != now) || (ofList && ofList != now);
  const std::wstring text(table.textString(row, column, content).view());
  tell(table, {{row, column}}, now && isOther ? signsInDoubt({{{row, column}, text}}, now) : std::wstring());
  return status;
}

Kstx::ErrorStatus writeText(KxDbTable& table, int row, int column, int content, const KxDbObject& text,
                            const KxString& contents) {
  const KxDbField* fields = textFieldOf(text);
  if (!fields || fields->childCount() == 0) return writeTyped(table, row, column, content, contents);
  // The cell gets fields of its own, so the text keeps its fields.
  const KxDbObjectPointer<KxDbField> copy = copyField(*fields, table.database(), table.objectId());
  const Kstx::ErrorStatus status = table.setFieldId(row, column, content, copy->objectId(), 0);
  if (status != Kstx::eOk) {
    copy->erase();
    return status;
  }
  copy->evaluate();
  tell(table, {{row, column}});
  return status;
}

void kxdbTellLeftOut(const KxDbTable& table, const KxCellRange& cells) {
  CellPlaces entered;
  const KxArray<KxDbTableCell>& all = table.cells();
  // Stops at the first cell below the range, which relies on the cells being in the order of their
  // rows. Columns are checked one by one.
  for (auto cell = all.from(cells.topRow); cell != all.end() && cell->row <= cells.bottomRow; ++cell)
    if (cell->column >= cells.leftColumn && cell->column <= cells.rightColumn)
      entered.emplace(cell->row, cell->column);
  tell(table, entered);
}
