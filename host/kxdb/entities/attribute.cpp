#include "kxdb/attribute.h"

#include <algorithm>

#include "host/kxdb/fields/text_field.h"
#include "host/kxdb/file/member_walk.h"
#include "kxcore/print.h"
#include "kxdb/mtext.h"
#include "kxdb/open.h"
#include "kxgi/draw.h"

static auto membersOf(const KxDbAttributeLines*) {
  return std::tuple(&KxDbAttributeLines::contents, &KxDbAttributeLines::width,
                    &KxDbAttributeLines::attachment);
}

KXDB_DEFINE(KxDbAttribute, KxDbText, L"ATTRIB", KXDB_ATTRIBUTE_MEMBERS)
KXDB_DEFINE(KxDbAttributeDefinition, KxDbText, L"ATTDEF", KXDB_ATTRIBUTE_DEFINITION_MEMBERS)

namespace {

std::unique_ptr<KxDbMText> textOf(const KxDbText& line, const KxDbAttributeLines& lines) {
  auto text = std::make_unique<KxDbMText>();
  text->setTextStyle(line.textStyle());
  text->setTextHeight(line.height());
  text->setNormal(line.normal());
  text->setRotation(line.rotation());
  text->setLocation(line.position());
  text->setWidth(lines.width);
  text->setAttachment(lines.attachment);
  text->setContents(lines.contents);
  return text;
}

std::unique_ptr<KxDbMText> textWithFields(const KxDbText& line, const KxDbAttributeLines& lines) {
  std::unique_ptr<KxDbMText> text = textOf(line, lines);
  copyTextFields(line, *text);
  return text;
}

KxDbAttributeLines linesOf(const KxDbMText& text) {
  return {text.contents(), text.width(), text.attachment()};
}

std::wstring plainText(const KxDbAttributeLines& lines) {
  KxDbMText text;
  text.setContents(lines.contents);
  KxString plain;
  text.text(plain);
  std::wstring line(plain.view());
  std::replace(line.begin(), line.end(), L'\n', L' ');
  return line;
}

}  // namespace

std::unique_ptr<KxDbMText> KxDbAttribute::getMTextAttribute() const {
  return hasLines_ ? textWithFields(*this, lines_) : nullptr;
}

Kstx::ErrorStatus KxDbAttribute::setMTextAttribute(const KxDbMText& text) {
  const Kstx::ErrorStatus status = change(lines_, linesOf(text));
  if (status == Kstx::eOk) hasLines_ = true;
  return status;
}

Kstx::ErrorStatus KxDbAttribute::updateMTextAttribute() {
  return hasLines_ ? setTextString(plainText(lines_)) : Kstx::eNotApplicable;
}

std::unique_ptr<KxDbMText> KxDbAttributeDefinition::getMTextAttributeDefinition() const {
  return hasLines_ ? textWithFields(*this, lines_) : nullptr;
}

Kstx::ErrorStatus KxDbAttributeDefinition::setMTextAttributeDefinition(const KxDbMText& text) {
  const Kstx::ErrorStatus status = change(lines_, linesOf(text));
  if (status == Kstx::eOk) hasLines_ = true;
  return status;
}

Kstx::ErrorStatus KxDbAttributeDefinition::updateMTextAttributeDefinition() {
  return hasLines_ ? setTextString(plainText(lines_)) : Kstx::eNotApplicable;
}

bool KxDbAttribute::subWorldDraw(KxGiWorldDraw* draw) {
  if (isInvisible()) return true;
  if (!hasLines_) return KxDbText::subWorldDraw(draw);
  return textOf(*this, lines_)->worldDraw(draw);
}

void KxDbAttribute::list() const {
  KxDbText::list();
  kxutPrintf(L"  tag: %s%s\n", tag(), isInvisible() ? L" (invisible)" : L"");
}

void KxDbAttributeDefinition::list() const {
  KxDbText::list();
  kxutPrintf(L"  tag: %s\n  prompt: %s\n", tag(), prompt());
}
