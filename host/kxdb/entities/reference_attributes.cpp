/*
 * Gives a block reference one attribute built from a definition, with a value that may differ from
 * the definition's own text. kxdbAddAttribute appends the new attribute first, copies the
 * definition's settings, settles the alignment and then lets placeInBlock carry it to where the
 * reference shows the block.
 */
#include "kxdb/reference_attributes.h"

#include <cmath>

#include "host/kxdb/entities/facing.h"
#include "host/kxdb/fields/text_field.h"
#include "host/text/escaped_text.h"
#include "kxdb/annotation.h"
#include "kxdb/attribute.h"
#include "kxdb/block_reference.h"
#include "kxdb/mtext.h"

namespace {

// The block stretches whatever it shows, but letters keep their form.
void placeInBlock(KxDbAttribute& text, const KxGeMatrix3d& transform) {
  if (text.transformBy(transform) == Kstx::eOk) return;
  // Reached when the plain transform was refused. Multiline text and left baseline text are held
  // at their position, all other text at its alignment point.
  const bool isAtPosition = text.isMTextAttribute() || (text.horizontalMode() == KxDbText::kLeft &&
                                                        text.verticalMode() == KxDbText::kBaseline);
  const KxGeVector3d along = KxGeMatrix3d::planeToWorld(text.normal()) *
                             KxGeVector3d{std::cos(text.rotation()), std::sin(text.rotation()), 0};
  text.transformBy(
      evenedOut(transform, isAtPosition ? text.position() : text.alignmentPoint(), text.normal(), along));
}

}  // namespace

void kxdbAddAttribute(KxDbBlockReference& reference, const KxDbAttributeDefinition& definition,
                      const KxString& value) {
  // Only the unchanged default takes over the definition's fields and keeps its formatted
  // contents.
  const bool isProposed = value == definition.textString();
  const KxDbObjectPointer<KxDbAttribute> text(new KxDbAttribute);
  if (reference.appendAttribute(text.get()) != Kstx::eOk) return;
  text->setPropertiesFrom(&definition);
  text->setTag(definition.tag());
  text->setInvisible(definition.isInvisible());
  text->setTextStyle(definition.textStyle());
  text->setHeight(definition.height());
  text->setRotation(definition.rotation());
  text->setNormal(definition.normal());
  text->setWidthFactor(definition.widthFactor());
  text->setOblique(definition.oblique());
  text->setMirroredInX(definition.isMirroredInX());
  text->setMirroredInY(definition.isMirroredInY());
  text->setHorizontalMode(definition.horizontalMode());
  text->setVerticalMode(definition.verticalMode());
  text->setPosition(definition.position());
  text->setAlignmentPoint(definition.alignmentPoint());
  text->setTextString(value);
  if (const auto lines = definition.getMTextAttributeDefinition()) {
    // Another value is plain text, so it is escaped before it replaces formatted contents.
    if (!isProposed) lines->setContents(escapedForContents(value.view()));
    text->setMTextAttribute(*lines);
  }
  if (isProposed) copyTextFields(definition, *text);
  text->adjustAlignment(text->database());
  // Has to follow the copied settings, as the fallback reads alignment, rotation and normal from
  // the attribute.
  placeInBlock(*text, reference.blockTransform());
  const auto* sizes = KxDbAnnotativeObjectPE::cast(text.get());
  const auto* ofDefinition = KxDbAnnotativeObjectPE::cast(const_cast<KxDbAttributeDefinition*>(&definition));
  if (sizes && ofDefinition && ofDefinition->annotative(&definition)) sizes->setAnnotative(text.get(), true);
}
