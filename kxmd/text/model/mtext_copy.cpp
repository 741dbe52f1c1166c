#include "text/model/mtext_copy.h"

#include "kxdb/text_style.h"
#include "text/model/contents_text.h"

void copyMTextProperties(const KxDbMText& source, KxDbMText& target, bool copyLineWeight, bool flipNormal) {
  target.setLocation(source.location());
  target.setNormal(flipNormal ? -source.normal() : source.normal());
  target.setDirection(source.direction());
  if (const KxDbObjectPointer<KxDbTextStyleTableRecord> style(source.textStyle()); style)
    target.setTextStyle(source.textStyle());
  target.setTextHeight(source.textHeight());
  target.setAttachment(source.attachment());
  target.setHeight(source.height());
  target.setColor(source.color());
  target.setLayer(source.layerId());
  target.setLinetype(source.linetype());
  target.setLinetypeScale(source.linetypeScale());
  if (copyLineWeight) target.setLineWeight(source.lineWeight());
  target.setLineSpacingStyle(source.lineSpacingStyle());
  target.setLineSpacingFactor(source.lineSpacingFactor());
  target.setBackgroundFill(source.backgroundFillOn());
  if (source.backgroundFillOn()) {
    target.setBackgroundFillColor(source.getBackgroundFillColor());
    target.setBackgroundScaleFactor(source.getBackgroundScaleFactor());
    target.setBackgroundTransparency(source.getBackgroundTransparency());
    target.setUseBackgroundColor(source.useBackgroundColorOn());
  }
  target.setColumnType(source.getColumnType());
  target.setColumnCount(source.getColumnCount());
  target.setColumnWidth(source.getColumnWidth());
  target.setColumnGutterWidth(source.getColumnGutterWidth());
  target.setColumnAutoHeight(source.getColumnAutoHeight());
  for (int i = 0; i < source.getColumnCount(); ++i) target.setColumnHeight(i, source.getColumnHeight(i));
  target.setWidth(source.width());
}
