/*
 * Reads and writes what a dimension says, where an empty text stands for the measured value alone:
 * it is read as the mark and written back as empty.
 */
#include "text/editor/dimension_contents.h"

#include "kxdb/dimension.h"
#include "kxdb/field.h"
#include "text/editor/visible_text.h"
#include "text/model/codes.h"

namespace {

bool saysTheValueAlone(const KxString& contents) {
  return contents == kMeasurementMark || contents == L"\\A1;<>" || contents == L"\\A2;<>";
}

}  // namespace

KxString dimensionContents(const KxDbDimension& dimension) {
  if (dimension.hasFields()) return rawContents(dimension);
  return dimension.dimensionText().isEmpty() ? KxString(kMeasurementMark) : dimension.dimensionText();
}

void setDimensionContents(KxDbDimension& dimension, const TakenContents& taken) {
  if (!taken.fields.isEmpty()) {
    kxdbSetContentsWithFields(&dimension, taken.contents, taken.fields);
    return;
  }
  // The field goes before plain text is set, since otherwise hasFields would still send
  // dimensionContents to the field.
  if (dimension.hasFields()) dimension.removeField(L"TEXT");
  dimension.setDimensionText(saysTheValueAlone(taken.contents) ? KxString() : taken.contents);
}
