/*
 * Lets attributes and their definitions hold several lines of text. Contents, width and attachment
 * are kept in lines_, while style, height, normal, rotation and position are those of the single
 * line they derive from. textOf joins both into a temporary MText for drawing and transforming;
 * linesOf and standLike take such a text apart again. Setting the lines leaves the single-line
 * string as it was, until the update method derives it from them.
 */
#include "kxdb/attribute.h"

#include <algorithm>

#include "host/kxdb/fields/text_field.h"
#include "host/kxdb/file/member_walk.h"
#include "host/text/escaped_text.h"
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

// For callers who receive the text. Drawing and transforming use textOf alone and do without the
// fields.
std::unique_ptr<KxDbMText> textWithFields(const KxDbText& line, const KxDbAttributeLines& lines) {
  std::unique_ptr<KxDbMText> text = textOf(line, lines);
  copyTextFields(line, *text);
  return text;
}

KxDbAttributeLines linesOf(const KxDbMText& text) {
  return {text.contents(), text.width(), text.attachment()};
}

// The line of text begins where the lines hang.
void standLike(KxDbText& line, const KxDbMText& text) {
  line.setTextStyle(text.textStyle());
  line.setHeight(text.textHeight());
  line.setNormal(text.normal());
  line.setRotation(text.rotation());
  line.setPosition(text.location());
}

// The tag stands where the first line of the proposed value will.
std::unique_ptr<KxDbMText> shownTag(const KxDbText& line, const KxDbAttributeLines& lines,
                                    const KxString& tag) {
  std::unique_ptr<KxDbMText> text = textOf(line, lines);
  // The height of the proposed value has to be measured before the tag takes its place.
  const double height = text->actualHeight();
  // Escaped, so that signs in the tag are shown and not taken for formatting.
  text->setContents(escapedForContents(tag.view()));
  // Attachments run in threes from the top: 1 to 3 give row 0, 4 to 6 row 1, 7 to 9 row 2. With a
  // value 10 high and a tag 2 high the tag moves up by 0, 4 or 8, which brings its top to that of
  // the value.
  const int row = (lines.attachment - 1) / 3;
  const KxGeVector3d up = text->normal().crossProduct(text->direction());
  text->setLocation(text->location() + up * ((height - text->actualHeight()) * row / 2));
  return text;
}

std::wstring plainText(const KxDbAttributeLines& lines) {
  KxDbMText text;
  text.setContents(lines.contents);
  KxString plain;
  text.text(plain);
  std::wstring line(plain.view());
  // Line breaks become blanks, as the result has to fit on one line.
  std::replace(line.begin(), line.end(), L'\n', L' ');
  return line;
}

}  // namespace

std::unique_ptr<KxDbMText> KxDbAttribute::getMTextAttribute() const {
  return hasLines_ ? textWithFields(*this, lines_) : nullptr;
}

Kstx::ErrorStatus KxDbAttribute::setMTextAttribute(const KxDbMText& text) {
  // Comes first, so that on a failure neither hasLines_ nor the single line has changed.
  const Kstx::ErrorStatus status = change(lines_, linesOf(text));
  if (status != Kstx::eOk) return status;
  hasLines_ = true;
  standLike(*this, text);
  return status;
}

Kstx::ErrorStatus KxDbAttribute::updateMTextAttribute() {
  // Without lines the string is the attribute's own text and stays untouched.
  return hasLines_ ? setTextString(plainText(lines_)) : Kstx::eNotApplicable;
}

std::unique_ptr<KxDbMText> KxDbAttributeDefinition::getMTextAttributeDefinition() const {
  return hasLines_ ? textWithFields(*this, lines_) : nullptr;
}

Kstx::ErrorStatus KxDbAttributeDefinition::setMTextAttributeDefinition(const KxDbMText& text) {
  const Kstx::ErrorStatus status = change(lines_, linesOf(text));
  if (status != Kstx::eOk) return status;
  hasLines_ = true;
  standLike(*this, text);
  return status;
}

Kstx::ErrorStatus KxDbAttributeDefinition::updateMTextAttributeDefinition() {
  return hasLines_ ? setTextString(plainText(lines_)) : Kstx::eNotApplicable;
}

Kstx::ErrorStatus KxDbAttribute::transformBy(const KxGeMatrix3d& transform) {
  if (!hasLines_) return KxDbText::transformBy(transform);
  const std::unique_ptr<KxDbMText> text = textOf(*this, lines_);
  // The temporary text works out its new place, size and width, and the setter takes them back.
  // When the transform fails, the attribute stays as it was.
  const Kstx::ErrorStatus status = text->transformBy(transform);
  return status == Kstx::eOk ? setMTextAttribute(*text) : status;
}

Kstx::ErrorStatus KxDbAttributeDefinition::transformBy(const KxGeMatrix3d& transform) {
  if (!hasLines_) return KxDbText::transformBy(transform);
  const std::unique_ptr<KxDbMText> text = textOf(*this, lines_);
  const Kstx::ErrorStatus status = text->transformBy(transform);
  return status == Kstx::eOk ? setMTextAttributeDefinition(*text) : status;
}

bool KxDbAttribute::subWorldDraw(KxGiWorldDraw* draw) {
  // True without drawing anything: an invisible attribute counts as done. Definitions have no such
  // test.
  if (isInvisible()) return true;
  if (!hasLines_) return KxDbText::subWorldDraw(draw);
  return textOf(*this, lines_)->worldDraw(draw);
}

bool KxDbAttributeDefinition::subWorldDraw(KxGiWorldDraw* draw) {
  // A definition shows its tag, not the value it proposes, also when it has several lines.
  return hasLines_ ? shownTag(*this, lines_, tag())->worldDraw(draw) : KxDbText::subWorldDraw(draw);
}

void KxDbAttribute::list() const {
  KxDbText::list();
  kxutPrintf(L"  tag: %s%s\n", tag(), isInvisible() ? L" (invisible)" : L"");
}

void KxDbAttributeDefinition::list() const {
  KxDbText::list();
  kxutPrintf(L"  tag: %s\n  prompt: %s\n", tag(), prompt());
}
