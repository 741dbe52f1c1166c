/*
 * Each write method has a read method that must take the same fields in the same order and widths,
 * because the stream holds no names or sizes to find them by. A paragraph writes its format and
 * then its list state, which in turn writes character attributes for each level. Lengths are
 * stored relative to a text height, so a paste into a text of another size scales them. The
 * readers report unacceptable values through requireThat, which only marks the stream; they go on
 * or stop by themselves, and the caller has to look at the mark afterwards.
 */
#include "text/model/codes.h"
#include "text/model/text_editor.h"
#include "text/model/text_stream.h"

// How the parts of a text are written to the clipboard and read from there.

void TextEditorCharAttributes::writeToStream(TextStreamWriter& stream, double textHeight) const {
  stream.string(font_);
  stream.string(bigFont_);
  stream.u8(shxFont_);
  stream.i32(charset_);
  stream.i32(pitchAndFamily_);
  // A height of 2.5 against a reference of 5 is stored as 0.5, and comes back as 5 where the
  // reference is 10.
  stream.length(height_, textHeight);
  stream.u32(styleBits_);
  stream.u32(color_.getRGBM());
  stream.f64(oblique_);
  stream.f64(tracking_);
  stream.f64(widthFactor_);
  stream.i32(verticalAlignment_);
}

void TextEditorCharAttributes::readFromStream(TextStreamReader& stream, double textHeight) {
  constexpr unsigned kAllStyles = kBold | kItalic | kOverline | kUnderline | kStrikethrough;
  font_ = stream.string();
  bigFont_ = stream.string();
  shxFont_ = stream.u8() != 0;
  charset_ = stream.i32();
  pitchAndFamily_ = stream.i32();
  height_ = stream.length(textHeight);
  // Bits outside the five known styles are dropped instead of making the stream refused.
  styleBits_ = stream.u32() & kAllStyles;
  color_.setRGBM(stream.u32());
  oblique_ = stream.f64();
  tracking_ = stream.f64();
  widthFactor_ = stream.f64();
  verticalAlignment_ = stream.i32();
}

void ListNumberingState::writeToStream(TextStreamWriter& stream, double textHeight,
                                       bool withListState) const {
  // A depth of 0 stands for no list; the reader stops after it, so nothing else may follow for the
  // list.
  stream.u32(withListState ? depth : 0);
  if (!withListState || !isInList()) return;
  stream.i32(labelLength);
  for (int i = 0; i < depth; ++i) {
    const ListLevelFormat& level = levels[i];
    stream.u32(counters[i]);
    stream.u32(level.numberingType);
    stream.character(level.bullet);
    stream.character(level.separator);
    for (const bool follows : level.attributes.follows) stream.u8(follows);
    level.attributes.writeToStream(stream, textHeight);
  }
}

void ListNumberingState::readFromStream(TextStreamReader& stream, double textHeight) {
  const std::uint32_t levelCount = stream.u32();
  stream.requireThat(levelCount <= kMaxDepth);
  // The counters and levels are indexed up to the depth, so a count above the maximum must leave
  // before the depth is set. A stream that has ended reads as 0 and leaves here too.
  if (levelCount == 0 || stream.isRefused()) return;
  depth = static_cast<int>(levelCount);
  stream.i32();  // the label's length follows from what it says
  labelLength = 1;
  for (int i = 0; i < depth; ++i) {
    ListLevelFormat& level = levels[i];
    counters[i] = stream.u32();
    level.numberingType = stream.u32();
    stream.requireThat(level.numberingType <= kWideUpperLetters);
    level.bullet = stream.character();
    level.separator = stream.character();
    for (bool& follows : level.attributes.follows) follows = stream.u8() != 0;
    level.attributes.readFromStream(stream, textHeight);
    // Comes after the level's own fields, from which its label is made. The total is 1 plus the
    // labels of all levels: labels of 2 and 4 characters give 7.
    labelLength += labelText(i).length();
  }
}

// The reference for the heights in list labels. Without interned attributes it is 0, and the
// stream then keeps lengths unscaled.
static double heightOfDefault(const TextEditor& editor) {
  const TextEditorCharAttributes* defaults = editor.firstInternedAttributes();
  return defaults ? defaults->height() : 0;
}

void TextEditorParagraph::writeToStream(TextStreamWriter& stream, bool withListState) const {
  const double height = owner_.mtext()->textHeight();
  stream.i32(format.alignment);
  stream.length(format.firstIndent, height);
  stream.length(format.leftIndent, height);
  stream.length(format.rightIndent, height);
  stream.i32(format.lineSpacing.style);
  stream.length(format.lineSpacing.factor, height);
  stream.length(format.spaceBefore, height);
  stream.length(format.spaceAfter, height);
  stream.i32(format.tabStops.count());
  for (const TextEditorTabStop& stop : format.tabStops) {
    stream.length(stop.position, height);
    stream.u32(stop.type);
  }
  listState.writeToStream(stream, heightOfDefault(owner_), withListState);
}

void TextEditorParagraph::readFromStream(TextStreamReader& stream) {
  // The bytes of one stop in the stream: 8 for the position and 4 for the type.
  constexpr std::size_t kTabStopSize = 12;
  const double height = owner_.mtext()->textHeight();
  // Clears the old tab stops as well, since the loop below only adds to them.
  format = {};
  format.alignment = stream.i32();
  format.firstIndent = stream.length(height);
  format.leftIndent = stream.length(height);
  format.rightIndent = stream.length(height);
  format.lineSpacing.style = stream.i32();
  format.lineSpacing.factor = stream.length(height);
  format.spaceBefore = stream.length(height);
  format.spaceAfter = stream.length(height);
  const std::uint32_t tabStopCount = stream.u32();
  // Bounds the loop by what the stream can still hold: with 30 bytes left, at most 2 stops are
  // accepted.
  stream.requireThat(tabStopCount <= stream.left() / kTabStopSize);
  for (std::uint32_t i = 0; i < tabStopCount && !stream.isRefused(); ++i) {
    // Read in a statement of its own, because the order in which a call's arguments are evaluated
    // isn't fixed, and the position comes before the type.
    const double position = stream.length(height);
    format.tabStops.add(position, stream.u32());
  }
  listState.readFromStream(stream, heightOfDefault(owner_));
}

void TextEditorFragment::writeToStream(TextStreamWriter& stream) const {
  stream.i32(kind_);
  if (kind_ == kStack) {
    // A stack fragment without a stack is written as an empty one, so that the reader finds the
    // same fields either way.
    const TextEditorStack none;
    const TextEditorStack& stack = stack_ ? *stack_ : none;
    stream.string(stack.upper());
    stream.character(stack.separator());
    stream.string(stack.lower());
    stream.f64(stack.scale());
  } else if (isField()) {
    stream.string(field_ ? field_->getFieldCode(KxDbField::kFieldCode) : KxString());
  } else {
    // A kept code that equals the measurement mark is replaced by its copy form; other text goes
    // out as it is.
    stream.string(kind_ == kKeptCode && text_ == kMeasurementMark ? measurementCopy : text_);
  }
}

void TextEditorFragment::readFromStream(TextStreamReader& stream) {
  const int kind = stream.i32();
  stream.requireThat(kind >= kCharacter && kind <= kKeptCode);
  // Each kind has a string right behind its number, so it can be read before the kind is looked
  // at. For a stack it is the upper part, for a field its code.
  const KxString text = stream.string();
  setText(text);
  if (kind == kStack) {
    TextEditorStack& stack = *makeStack();
    stack.setUpper(text);
    stack.setSeparator(stream.character());
    stack.setLower(stream.string());
    stack.setScale(stream.f64());
  } else if (kind != kCharacter) {
    setKind(kind);
    // A field is made only from a code that arrived whole in a stream not refused so far;
    // otherwise the fragment has the kind but gets no field. The release hands the new field over
    // to the fragment.
    if (isField() && !stream.isCutOff() && !stream.isRefused())
      setField(makePastedField(text, stream.objects).release());
  }
}
