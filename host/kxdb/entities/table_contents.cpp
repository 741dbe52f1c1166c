/*
 * Reads and changes what cells hold: values, fields and blocks. A cell is stored only while it has
 * something of its own, so readers return defaults where findCell finds nothing. Changes pass
 * through changeCell, often by way of changeContent; it begins the change and adds or removes the
 * stored cell as needed. Methods that replace a field note its id first and drop it only once the
 * change has succeeded.
 */
#include <algorithm>
#include <cmath>

#include "host/kxdb/cell_values.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/fields/formula_fields.h"
#include "host/kxdb/fields/text_field.h"
#include "host/kxdb/number_signs.h"
#include "host/kxdb/typed_numbers.h"
#include "kxcore/extras.h"
#include "kxdb/table.h"

// What the cells of a table hold.

namespace {

// changeCell removes cells for which this is true, so a member that is missing from the list would
// be lost when it alone is set.
bool hasNothingOfItsOwn(const KxDbTableCell& cell) {
  return cell.state == 0 && cell.style.isEmpty() && cell.alignment == 0 &&
         cell.background == KxDb::kCellBackgroundOfStyle && cell.margins.isEmpty() &&
         cell.dataType == KxValue::kGeneral && cell.unitType == KxValue::kNoUnit && cell.format.isEmpty() &&
         cell.contents.isEmpty() && cell.contentLayout == KxDb::kCellLayoutFlow && cell.edges.isEmpty();
}

KxValue valueOf(const KxDbCellContent& content) {
  const auto* field = liveObject<KxDbField>(content.field);
  if (!field) return content.value;
  const KxDbField* sole = soleFieldOf(*field);
  if (sole && isNothingButField(*field)) return sole->value();
  // A field with text around it gives text, unless it has a sole field with a value that is
  // neither empty nor text. Then that value is kept as it is and what stands around it goes into
  // its look.
  if (!sole || sole->value().isEmpty() || sole->value().get<KxString>())
    return field->getFieldCode(KxDbField::kEvaluatedText);
  KxValue value = sole->value();
  kxdbSetLook(value, WholeLook(field->getFieldCode()).around(kNumberInLook));
  return value;
}

}  // namespace

// Null also stands for a cell inside the table that has nothing of its own. The pointer is good
// only until the cells change.
const KxDbTableCell* KxDbTable::findCell(int row, int column) const {
  const auto found = cells_.from(row, column);
  return found != cells_.end() && found->row == row && found->column == column ? &*found : nullptr;
}

const KxDbCellContent* KxDbTable::findContent(int row, int column, int content) const {
  const KxDbTableCell* cell = findCell(row, column);
  return cell && content >= 0 && content < cell->contents.length() ? &cell->contents[content] : nullptr;
}

Kstx::ErrorStatus KxDbTable::changeCell(int row, int column,
                                        const std::function<void(KxDbTableCell&)>& change) {
  if (!has(row, column)) return Kstx::eOutOfRange;
  const Kstx::ErrorStatus status = beginChange();
  if (status != Kstx::eOk) return status;
  // This is the index of the cell or, if it isn't stored, the place where it has to go to keep the
  // order.
  const int index = static_cast<int>(cells_.from(row, column) - cells_.begin());
  if (!findCell(row, column)) {
    KxDbTableCell added;
    added.row = row;
    added.column = column;
    cells_.insertAt(index, added);
  }
  KxDbTableCell& cell = cells_[index];
  change(cell);
  // Comes after the change, since only then is it known whether anything is left to store.
  if (hasNothingOfItsOwn(cell)) cells_.removeAt(index);
  return status;
}

Kstx::ErrorStatus KxDbTable::changeContent(int row, int column, int content,
                                           const std::function<void(KxDbCellContent&)>& change) {
  const int count = numContents(row, column);
  // An empty cell accepts content 0, which is created below, so a value can be set without
  // createContent.
  if (content < 0 || content >= std::max(count, 1)) return Kstx::eOutOfRange;
  return changeCell(row, column, [&](KxDbTableCell& cell) {
    if (cell.contents.isEmpty()) cell.contents.append(KxDbCellContent());
    change(cell.contents[content]);
  });
}

int KxDbTable::numContents(int row, int column) const {
  const KxDbTableCell* cell = findCell(row, column);
  return cell ? cell->contents.length() : 0;
}

KxDb::CellContentType KxDbTable::contentType(int row, int column, int content) const {
  const KxDbCellContent* found = findContent(row, column, content);
  return found ? found->type : KxDb::kCellContentValue;
}

int KxDbTable::createContent(int row, int column, int index) {
  const int count = numContents(row, column);
  // An index of -1 asks for the place behind the last content. As a result, -1 means failure.
  if (index == -1) index = count;
  if (index < 0 || index > count) return -1;
  const Kstx::ErrorStatus status =
      changeCell(row, column, [&](KxDbTableCell& cell) { cell.contents.insertAt(index, KxDbCellContent()); });
  return status == Kstx::eOk ? index : -1;
}

Kstx::ErrorStatus KxDbTable::deleteContent(int row, int column) {
  // Takes the first content until none is left, dropping its field each time, and stops at the
  // first failure.
  while (numContents(row, column) > 0)
    if (const Kstx::ErrorStatus status = deleteContent(row, column, 0); status != Kstx::eOk) return status;
  return has(row, column) ? Kstx::eOk : Kstx::eOutOfRange;
}

Kstx::ErrorStatus KxDbTable::deleteContent(int row, int column, int content) {
  const KxDbCellContent* found = findContent(row, column, content);
  if (!found) return Kstx::eOutOfRange;
  // Copied out now, as found points into the cells and may dangle after changeCell.
  const KxDbObjectId field = found->field;
  const Kstx::ErrorStatus status =
      changeCell(row, column, [&](KxDbTableCell& cell) { cell.contents.removeAt(content); });
  if (status == Kstx::eOk) dropFields({field});
  return status;
}

bool KxDbTable::isContentEditable(int row, int column) const {
  return has(row, column) && !(cellState(row, column) & KxDb::kCellContentLocked);
}

KxValue KxDbTable::value(int row, int column, int content) const {
  const KxDbCellContent* found = findContent(row, column, content);
  return found ? valueOf(*found) : KxValue();
}

Kstx::ErrorStatus KxDbTable::setValue(int row, int column, int content, const KxValue& value,
                                      int parseOption) {
  int dataType = 0, unitType = 0;
  getDataType(row, column, dataType, unitType);
  KxValue taken = value;
  const KxString* text = value.get<KxString>();
  // The cell's types guide the parsing. With kNoParsing a text still goes through cellValue if the
  // data type is kGeneral, and otherwise stays as it is.
  if (text && parseOption != kNoParsing)
    taken = typedValue(*text, dataType, unitType,
                       parseOption == kParseWithPoints ? text::NumberSigns() : text::ownNumberSigns());
  else if (text && dataType == KxValue::kGeneral)
    taken = cellValue(*text, false);
  // What comes with a text of its own shows that.
  if (!text && !value.look().isEmpty()) taken = numberWithLook(value, value.look());
  const KxDbObjectId field = fieldId(row, column, content);
  const Kstx::ErrorStatus status = changeContent(row, column, content, [&](KxDbCellContent& held) {
    held.type = KxDb::kCellContentValue;
    held.value = taken;
    held.field.setNull();
    held.block.setNull();
  });
  if (status == Kstx::eOk) dropFields({field});
  return status;
}

namespace {

// A number as the cell's format has it, or its own.
KxString formatted(const KxDbTable& table, int row, int column, const KxValue& held) {
  // The cell's own format wins. Without one, numbers that have no unit or are percentages bring
  // kPlainNumber as the usual format, and other values an empty one.
  const KxString own = table.dataFormat(row, column);
  const int unit = held.unitType();
  const bool isPlainNumber = held.get<double>() && (unit == KxValue::kNoUnit || unit == KxValue::kPercentage);
  const KxString usual = isPlainNumber ? kPlainNumber : L"";
  return held.format(own.isEmpty() ? formatOr(usual, held) : own);
}

}  // namespace

KxString KxDbTable::textString(int row, int column, int content) const {
  const KxValue held = value(row, column, content);
  const auto* field = liveObject<KxDbField>(fieldId(row, column, content));
  const KxString* text = held.get<KxString>();
  // Text that stands together with fields is put together anew from the field, and its codes are
  // taken out last.
  if (text && field && !isNothingButField(*field))
    return withoutCodes(withFieldValues(*field, fieldValueInContents));
  // A field whose result formats to nothing is shown as kEmptyField; the cases below would treat
  // it like any other value.
  if (field && held.format().isEmpty()) return kEmptyField;
  if (text) return field ? held.format() : withoutCodes(*text);
  const KxString number = formatted(*this, row, column, held);
  if (held.look().isEmpty()) return number;
  // A number from a field is first written as contents, because withoutCodes then goes over the
  // whole text.
  return withoutCodes(inLookOf(held, field ? KxString(fieldValueInContents(number.view())) : number));
}

KxDbObjectId KxDbTable::fieldId(int row, int column, int content) const {
  const KxDbCellContent* found = findContent(row, column, content);
  // An erased field counts as none, so callers needn't test for it.
  return found && !found->field.isErased() ? KxDbObjectId(found->field) : KxDbObjectId();
}

Kstx::ErrorStatus KxDbTable::setFieldId(int row, int column, int content, KxDbObjectId id, int) {
  if (!liveObject<KxDbField>(id)) return Kstx::eInvalidInput;
  if (!database() || id.database() != database()) return Kstx::eWrongDatabase;
  const KxDbObjectId earlier = fieldId(row, column, content);
  const Kstx::ErrorStatus status = changeContent(row, column, content, [&](KxDbCellContent& held) {
    // The right side is complete before it is assigned, so it may read held. Height, color, scale
    // and rotation survive, while value and block are emptied.
    held = {.type = KxDb::kCellContentField,
            .value = {},
            .field = id,
            .block = {},
            .textHeight = held.textHeight,
            .color = held.color,
            .scale = held.scale,
            .rotation = held.rotation,
            .isAutoScaled = held.isAutoScaled};
  });
  if (status != Kstx::eOk) return status;
  auto* field = liveObject<KxDbField>(id);
  // A field that is already open for writing isn't opened again; the pointer gets a null id
  // instead.
  const KxDbObjectPointer<KxDbField> open(field->isWriteEnabled() ? KxDbObjectId() : id, KxDb::kForWrite);
  if (field->isWriteEnabled()) field->setOwnerId(objectId());
  // Setting the same field again must not drop it.
  if (earlier != id) dropFields({earlier});
  return status;
}

KxDbObjectId KxDbTable::blockTableRecordId(int row, int column, int content) const {
  const KxDbCellContent* found = findContent(row, column, content);
  return found ? KxDbObjectId(found->block) : KxDbObjectId();
}

Kstx::ErrorStatus KxDbTable::setBlockTableRecordId(int row, int column, int content, KxDbObjectId block) {
  const KxDbObjectId field = fieldId(row, column, content);
  const Kstx::ErrorStatus status = changeContent(row, column, content, [&](KxDbCellContent& held) {
    // Only what the content shows is replaced; its height, color, scale and rotation stay as they
    // were.
    held.type = KxDb::kCellContentBlock;
    held.value = {};
    held.field.setNull();
    held.block = block;
  });
  if (status == Kstx::eOk) dropFields({field});
  return status;
}
