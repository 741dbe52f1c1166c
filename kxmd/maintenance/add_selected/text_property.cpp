/*
 * Makes the style and height of a text current and, for a single line, corrects the height of the
 * text drawn afterwards. apply() notes the height and the newest object, and restore() compares
 * with both.
 */
#include "maintenance/add_selected/text_property.h"

#include "kxbase/status.h"
#include "kxdb/entity_name.h"
#include "kxdb/mtext.h"
#include "kxdb/open.h"
#include "kxdb/text.h"

namespace {

KxDbObjectId newestEntity() {
  KxGdsName name;
  KxDbObjectId id;
  return kxdbEntLast(name) == RTNORM && kxdbGetObjectId(id, name) == Kstx::eOk ? id : KxDbObjectId();
}

}  // namespace

bool CDbTextProperty::apply(const KxDbEntity* entity, KxDbDatabase* database) {
  if (!CDbEntProperty::apply(entity, database)) return false;
  if (entity->isKindOf(KxDbText::desc())) {
    const auto& text = static_cast<const KxDbText&>(*entity);
    sourceHeight_ = text.height();
    lastBefore_ = newestEntity();
    textStyle_.set(*database, text.textStyle());
    textSize_.set(*database, text.height());
    return true;
  }
  if (!entity->isKindOf(KxDbMText::desc())) return false;
  const auto& text = static_cast<const KxDbMText&>(*entity);
  textStyle_.set(*database, text.textStyle());
  textSize_.set(*database, text.textHeight());
  return true;
}

// The user may have typed another height.
void CDbTextProperty::matchNewText(const KxDbDatabase& database) const {
  // A source of 0 means that no single line was applied. With a source of 2.5 and a typed height
  // of 5, textsize is 5 and the new text is set back to 2.5.
  if (sourceHeight_ == 0 || database.textsize() == sourceHeight_) return;
  const KxDbObjectId newest = newestEntity();
  // Nothing was drawn since apply(), and an older text must not change.
  if (newest.isNull() || newest == lastBefore_) return;
  const KxDbObjectPointer<KxDbText> text(newest, KxDb::kForWrite);
  if (text && text->height() != sourceHeight_) text->setHeight(sourceHeight_);
}

bool CDbTextProperty::restore(KxDbDatabase* database) {
  // Has to come first: the base class puts the earlier textsize back, and the comparison would
  // then be with that.
  if (database) withoutErrors([&] { matchNewText(*database); });
  return CDbEntProperty::restore(database);
}
