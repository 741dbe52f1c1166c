#include "text/model/default_attributes.h"

#include "kxdb/mtext.h"
#include "kxdb/text_style.h"

TextEditorCharAttributes defaultAttributesOf(const KxDbMText& mtext) {
  constexpr double kDegrees = 57.29577951308232;
  TextEditorCharAttributes attributes;
  const KxDbObjectPointer<KxDbTextStyleTableRecord> style(mtext.textStyle());
  if (style) {
    attributes.setFont(style->fileName(), true);
    attributes.setBigFont(style->bigFontFileName());
    attributes.setOblique(style->obliquingAngle() * kDegrees);
    attributes.setWidthFactor(style->xScale());
  }
  attributes.setHeight(mtext.textHeight());
  attributes.setColor(mtext.color());
  if (mtext.contents().view().starts_with(L"\\A1")) attributes.setVerticalAlignment(1);
  if (mtext.contents().view().starts_with(L"\\A2")) attributes.setVerticalAlignment(2);
  return attributes;
}
