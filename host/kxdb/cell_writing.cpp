#include "host/kxdb/cell_writing.h"

#include <set>

#include "host/kxdb/fields/formula_fields.h"
#include "host/kxdb/fields/text_field.h"
#include "host/kxdb/typed_numbers.h"
#include "kxdb/database.h"
#include "kxdb/mtext_codes.h"
#include "strings/characters.h"
#include "strings/width.h"

namespace {

// Becomes the cell's field, which shows the given one.
KxDbObjectPointer<KxDbField> cellFieldWith(KxDbDatabase* drawing, KxDbField* shown) {
  KxDbObjectPointer<KxDbField> field(new KxDbField);
  field->postInDatabase(drawing);
  const KxArray<KxDbField*> children{shown};
  field->setFieldCode(L"%<\\_FldIdx 0>%", KxDbField::kFieldCode | KxDbField::kTextField, &children);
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

// How a whole text looks: the codes in front of it, such as {\fArial;
struct WholeLook {
  explicit WholeLook(std::wstring_view contents) {
    if (!contents.starts_with(L"{\\") || !contents.ends_with(L'}')) return;
    rest = contents.substr(1, contents.size() - 2);
    while (!rest.empty()) {
      const KxDbMTextPart part = kxdbLeadingMTextPart(rest);
      if (part.kind != KxDbMTextPart::kFormat) return;
      codes.insert(part.source);
      rest.remove_prefix(part.source.size());
    }
  }

  std::set<std::wstring_view> codes;
  std::wstring_view rest;
};

// The editor goes on in the look of what the user types over. A formula can't have one, and a number isn't a
// text because of it; what was given another look is.
KxString withoutLookOf(const KxString* earlier, int dataType, const KxString& typed) {
  const WholeLook look(typed.view());
  if (look.codes.empty() || (earlier && *earlier == typed)) return typed;
  if (look.rest.find_first_of(L"\\{}") != look.rest.npos) return typed;
  const bool isOfEarlier = earlier && WholeLook(earlier->view()).codes == look.codes;
  const bool isValue = dataType != KxValue::kGeneral || !asTyped(look.rest).get<KxString>();
  return look.rest.starts_with(L'=') || (isOfEarlier && isValue) ? KxString(look.rest) : typed;
}

}  // namespace

Kstx::ErrorStatus writeTyped(KxDbTable& table, int row, int column, int content, const KxString& contents) {
  constexpr int kParse = 4;
  const KxValue earlier = table.value(row, column, content);
  int dataType = 0, unitType = 0;
  table.getDataType(row, column, dataType, unitType);
  const KxString typed = withoutLookOf(earlier.get<KxString>(), dataType, contents);
  if (typed.isEmpty()) {
    const bool isThere = content < table.numContents(row, column);
    return isThere ? table.deleteContent(row, column, content) : Kstx::eOk;
  }
  // The number may have more digits than it shows.
  const bool isNumber =
      content < table.numContents(row, column) && table.value(row, column, content).get<double>();
  if (isNumber && table.fieldId(row, column, content).isNull() &&
      typed == table.textString(row, column, content))
    return Kstx::eOk;
  if (typed.length() < 2 || !typed.view().starts_with(L'=') || !table.database())
    return table.setValue(row, column, content, typed, kParse);
  auto* formula = new KxDbField;
  formula->setFieldCode(KxString().format(L"\\%s (%s)", kFormulaEvaluator,
                                          withMarkedTables(text::inPlainWidth(typed.view().substr(1)))));
  KxDbObjectPointer<KxDbField> field = cellFieldWith(table.database(), formula);
  const Kstx::ErrorStatus status = table.setFieldId(row, column, content, field->objectId(), 0);
  if (status == Kstx::eOk)
    field->evaluate();
  else
    field->erase();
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
