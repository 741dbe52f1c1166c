/*
 * Lets the user define an attribute and answer the attributes of a block reference anew.
 * defineAttribute asks all its questions before it draws anything, so that a cancelled one leaves
 * no half-made definition behind. askAttributesAnew writes each answer before it asks for the
 * next, so that a cancel keeps the earlier ones. Where there are several lines, the text goes into
 * an MText as well.
 */
#include "host/commands/attribute_commands.h"

#include "host/commands/new_entity.h"
#include "host/commands/own_commands.h"
#include "host/commands/point_input.h"
#include "host/host.h"
#include "host/kxdb/entities/facing.h"
#include "host/text/escaped_text.h"
#include "host/text/metrics.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/prompts.h"
#include "kxdb/attribute.h"
#include "kxdb/mtext.h"
#include "kxdb/services.h"

namespace {

void defineAttribute() {
  KxString tag, prompt, value;
  KxGePoint3d at;
  double height = 0;
  if (kxedGetString(0, L"Enter attribute tag: ", tag) != RTNORM || tag.isEmpty() ||
      kxedGetString(1, L"Enter attribute prompt: ", prompt) != RTNORM ||
      kxedGetString(1, L"Enter default value: ", value) != RTNORM)
    return;
  kxedInitGet(0, L"Single Multiple");
  KxString lines;
  const int status = kxedGetKword(L"Enter number of lines [Single/Multiple] <S>: ", lines);
  // RTNONE is Enter alone: lines then isn't "Multiple", and the definition stays a single line.
  if (status != RTNORM && status != RTNONE) return;
  if (kxedGetPoint(nullptr, L"Specify start point: ", at) != RTNORM) return;
  kxedInitGet(RSG_NOZERO | RSG_NONEG, nullptr);
  const double usual = kxdbHostApplicationServices()->workingDatabase()->textsize();
  const std::wstring question = text::format(L"Specify text height <%g>: ", usual);
  const int given = kxedGetDist(&at, question.c_str(), height);
  if (given != RTNORM && given != RTNONE) return;
  const auto definition = draw<KxDbAttributeDefinition>();
  if (!definition) return;
  const KxDbDatabase& drawing = *definition->database();
  definition->setTextStyle(drawing.textstyle());
  definition->setHeight(given == RTNORM ? height : usual);
  // The point was typed in user coordinates, but the entity keeps world ones.
  definition->setPosition(kxdbUcs2Wcs(at));
  definition->setNormal(planeNormal());
  // The text runs along the user's X axis, also when his coordinate system is turned.
  definition->setRotation(angleInPlane(kxdbUcs2Wcs(KxGeVector3d::kXAxis), planeNormal()));
  definition->setTag(text::upper(tag.view()));
  definition->setPrompt(prompt);
  definition->setTextString(value);
  if (lines != L"Multiple") return;
  // This copies style, height and place from the definition, so it has to come after they are set.
  KxDbMText text;
  text.setTextStyle(definition->textStyle());
  text.setTextHeight(definition->height());
  text.setNormal(definition->normal());
  text.setRotation(definition->rotation());
  text.setLocation(definition->position());
  // An MText reads backslashes and braces as formatting, so the typed value is escaped first.
  text.setContents(escapedForContents(value.view()));
  definition->setMTextAttributeDefinition(text);
}

}  // namespace

void AttributeQuestions::edit(const KxDbObjectId& id) {
  // An id that doesn't open as a block reference is passed over.
  if (const KxDbObjectPointer<KxDbBlockReference> reference(id); reference) askAttributesAnew(*reference);
}

void askAttributesAnew(const KxDbBlockReference& reference) {
  for (const KxDbObjectId& textId : reference.attributeIds()) {
    const KxDbObjectPointer<KxDbAttribute> text(textId, KxDb::kForWrite);
    if (!text) continue;
    KxString typed;
    // For the tag NAME and the value Door this asks "NAME <Door>: ".
    const std::wstring question =
        text::format(L"%s <%s>: ", text->tag(), lettersOf(text->textString().view()));
    if (kxedGetString(1, question.c_str(), typed) != RTNORM) return;
    // Enter alone keeps the present value, together with its field.
    if (typed.isEmpty()) continue;
    // A field left in place would replace the typed text when it is next evaluated.
    text->removeField(L"TEXT");
    text->setTextString(typed);
    if (const auto lines = text->getMTextAttribute()) {
      lines->setContents(escapedForContents(typed.view()));
      text->setMTextAttribute(*lines);
    }
  }
}

void addAttributeCommands(Commands& commands) { addOwnCommands(commands, {{L"ATTDEF", defineAttribute}}); }
