#include "host/kxdb/fields/field_following.h"

#include <utility>

#include "host/kxdb/drawings.h"
#include "host/kxdb/fields/text_field.h"
#include "host/text/text_placing.h"
#include "kxdb/attribute.h"
#include "kxdb/dimension.h"
#include "kxdb/leader.h"
#include "kxdb/mtext.h"
#include "kxdb/table.h"

namespace {

template <typename Class>
Kstx::ErrorStatus replace(Class& text, KxString (Class::*get)() const,
                          Kstx::ErrorStatus (Class::*set)(const KxString&), const KxString& value) {
  return (text.*get)() == value ? Kstx::eOk : (text.*set)(value);
}

// The lines that an attribute may have are a text of their own.
template <typename Class>
Kstx::ErrorStatus copyToLines(Class& attribute, std::unique_ptr<KxDbMText> (Class::*get)() const,
                              Kstx::ErrorStatus (Class::*set)(const KxDbMText&),
                              Kstx::ErrorStatus (Class::*update)()) {
  (attribute.*set)(*(attribute.*get)());
  return (attribute.*update)();
}

// Writes to an object that somebody else may have open.
template <typename Write>
void writeAnyway(KxDbObject& object, Write write) {
  const LockedLayersOpen all;
  if (const KxDbObjectPointer<KxDbObject> open(object.objectId(), KxDb::kForWrite); open) return write();
  ObjectSlot& slot = *findSlot(object.objectId());
  const bool before = std::exchange(slot.writing, true);
  write();
  placeChangedText(object);
  slot.writing = before;
}

}  // namespace

Kstx::ErrorStatus copyFieldValues(KxDbObject& text) {
  const KxDbField* field = textFieldOf(text);
  if (!field) return Kstx::eKeyNotFound;
  const KxString value = shownText(*field);
  if (auto* lines = KxDbMText::cast(&text)) return ObjectAccess::setContents(*lines, lines->contents());
  if (auto* attribute = KxDbAttribute::cast(&text); attribute && attribute->isMTextAttribute())
    return copyToLines(*attribute, &KxDbAttribute::getMTextAttribute, &KxDbAttribute::setMTextAttribute,
                       &KxDbAttribute::updateMTextAttribute);
  if (auto* definition = KxDbAttributeDefinition::cast(&text);
      definition && definition->isMTextAttributeDefinition())
    return copyToLines(*definition, &KxDbAttributeDefinition::getMTextAttributeDefinition,
                       &KxDbAttributeDefinition::setMTextAttributeDefinition,
                       &KxDbAttributeDefinition::updateMTextAttributeDefinition);
  if (auto* line = KxDbText::cast(&text))
    return replace(*line, &KxDbText::textString, &KxDbText::setTextString, value);
  const KxString contents = withFieldValues(*field, fieldValueInContents);
  if (auto* dimension = KxDbDimension::cast(&text))
    return replace(*dimension, &KxDbDimension::dimensionText, &KxDbDimension::setDimensionText, contents);
  if (auto* leader = KxDbMLeader::cast(&text))
    return replace(*leader, &KxDbMLeader::textContents, &KxDbMLeader::setTextContents, contents);
  return Kstx::eNotThatKindOfClass;
}

// Nobody sees a table in a block that is gone. It comes back as it was, and measuring it would take long.
static bool isTableInErasedBlock(const KxDbObject& object) {
  const ObjectSlot* owner = object.isKindOf(KxDbTable::desc()) ? findSlot(object.ownerId()) : nullptr;
  return owner && owner->presence == Presence::Erased;
}

void followFields(KxDbObject& holder) {
  if (isTableInErasedBlock(holder)) return;
  writeAnyway(holder, [&] {
    if (holder.isKindOf(KxDbTable::desc()))
      static_cast<KxDbTable&>(holder).recompute(true);
    else
      copyFieldValues(holder);
  });
}

// While somebody works on all fields of a text, it follows when he has finished. Fields that are still being
// made for it don't show there yet.
void followField(const KxDbField& changed) {
  const KxDbField* whole = outermostField(changed);
  auto* text = whole ? liveObject<KxDbObject>(whole->ownerId()) : nullptr;
  if (!text || isScratch(text->objectId()) || textFieldOf(*text) != whole) return;
  if (ObjectSlot& slot = *findSlot(whole->objectId()); whole != &changed && slot.writing)
    slot.modified = true;
  else
    followFields(*text);
}
