#include "kxdb/reference_attributes.h"

#include "host/kxdb/fields/text_field.h"
#include "kxdb/annotation.h"
#include "kxdb/attribute.h"
#include "kxdb/block_reference.h"
#include "kxdb/mtext.h"

void kxdbAddAttribute(KxDbBlockReference& reference, const KxDbAttributeDefinition& definition,
                      const KxString& value) {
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
    lines->setContents(value);
    text->setMTextAttribute(*lines);
  }
  if (value == definition.textString()) copyTextFields(definition, *text);
  text->transformBy(reference.blockTransform());
  const auto* sizes = KxDbAnnotativeObjectPE::cast(text.get());
  const auto* ofDefinition = KxDbAnnotativeObjectPE::cast(const_cast<KxDbAttributeDefinition*>(&definition));
  if (sizes && ofDefinition && ofDefinition->annotative(&definition)) sizes->setAnnotative(text.get(), true);
}
