#pragma once

#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/text.h"

// Adds a line of text to model space, where no module is there to ask for one.
inline KxDbObjectId addText(KxDbDatabase& drawing, const wchar_t* string, const KxGePoint3d& position,
                            double height, double rotation) {
  const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.modelSpaceId(), KxDb::kForWrite);
  const KxDbObjectPointer<KxDbText> text(new KxDbText);
  text->setDatabaseDefaults(&drawing);
  text->setTextString(string);
  text->setPosition(position);
  text->setHeight(height);
  text->setRotation(rotation);
  space->appendKxDbEntity(text.get());
  return text->objectId();
}
