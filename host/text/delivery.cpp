/*
 * Hands a finished layout to the text editor's services as paragraphs, columns, lines and
 * fragments. Delivery first turns the formats of the text into attributes, then goes through the
 * lines in order and opens a paragraph or column whenever a line begins one. A line is made by its
 * paragraph and also entered in its column, and each of its items becomes a fragment. Nothing is
 * measured anew except the boxes of stacks.
 */
#include "host/text/delivery.h"

#include "kxcore/extras.h"

namespace {

using Fragment = KxDbTextEditorFragment;

// Besides space and tab these are the ideographic space and the no-break space.
bool takesNoInk(wchar_t c) { return c == L' ' || c == L'\t' || c == 0x3000 || c == 0xA0; }

class Delivery {
 public:
  Delivery(const TextLayout& layout, KxDbTextEditorServices& services)
      : layout_(layout), services_(services) {}

  void run() {
    // One entry for each format, in the same order, because fragments find their attributes by the
    // index of their format. This has to be done before the first line.
    for (const CharacterFormat& format : layout_.text.formats)
      attributes_.push_back(
          services_.internAttributes(newAttributes(format, *services_.defaultAttributes())));
    for (const TextLine& line : layout_.lines) {
      // A line that starts at item 0 starts its paragraph. The first line of the layout has to be
      // such a one, as addLine needs a paragraph to append to.
      if (line.begin == 0)
        paragraph_ = newParagraph(layout_.text.paragraphs[static_cast<std::size_t>(line.paragraph)].format);
      // columns_ counts the columns made so far, so column 0 opens the first at count 0 and column
      // 1 the second at count 1. A line opens one at most, so the numbers must not skip any.
      if (line.column >= columns_) column_ = newColumn();
      addLine(line);
    }
  }

 private:
  TextEditorParagraphInternal* newParagraph(const ParagraphFormat& format) {
    TextEditorParagraphInternal* paragraph = services_.appendParagraph();
    paragraph->setAlignment(format.alignment);
    paragraph->setFirstIndent(format.firstIndent);
    paragraph->setLeftIndent(format.leftIndent);
    paragraph->setRightIndent(format.rightIndent);
    paragraph->setLineSpacingStyle(format.lineSpacingStyle);
    paragraph->setLineSpacingFactor(format.lineSpacingFactor);
    paragraph->setSpaceBefore(format.spaceBefore);
    paragraph->setSpaceAfter(format.spaceAfter);
    for (const TabStop& stop : format.tabStops) paragraph->addTabStop(stop.position, stop.type);
    return paragraph;
  }

  TextEditorColumnInternal* newColumn() {
    ++columns_;
    return services_.appendColumn();
  }

  void addLine(const TextLine& line) {
    KxDbTextEditorLine* to = paragraph_->appendLine();
    to->setBounds(line.left, line.top, line.width, line.height);
    // With a baseline of 10 and a text height of 2.5 the first point gets 12.5 and 2.5; the second
    // gets the baseline and the ink.
    to->setPoint1(line.baseline + line.textHeight, line.textHeight);
    to->setPoint2(line.baseline, line.ink);
    column_->addLine(to);
    const std::vector<TextItem>& items = layout_.itemsOf(line);
    for (int i = line.begin; i < line.end; ++i) {
      const auto at = static_cast<std::size_t>(i);
      // The item before may lie on the previous line, so a word broken between two lines gets no
      // second caret stop. Only the first item of a paragraph has none before it.
      addFragment(*to->appendFragment(), items[at], at == 0 ? nullptr : &items[at - 1]);
    }
  }

  void addFragment(Fragment& to, const TextItem& item, const TextItem* before) {
    const CharacterFormat& format = layout_.text.formats[static_cast<std::size_t>(item.format)];
    double height = format.height;
    // A negative index means that the item is no stack. A stack takes its height from its box
    // instead of from the format.
    if (item.stack >= 0) {
      height = fillStack(*to.makeStack(), layout_.text.stacks[static_cast<std::size_t>(item.stack)], format);
    } else {
      to.setText(item.text);
      if (item.kind != Fragment::kCharacter) to.setKind(item.kind);
    }
    to.setAttributes(attributes_[static_cast<std::size_t>(item.format)]);
    to.setCaretStop(isCaretStop(item, before));
    to.setExtents(item.x, item.advance, height);
  }

  static double fillStack(TextEditorStackInternal& to, const StackTexts& stack,
                          const CharacterFormat& format) {
    const StackBox box = stackBox(stack, format);
    to.setUpper(stack.upper);
    to.setLower(stack.lower);
    to.setScale(stack.scale);
    to.setSeparator(stack.separator);
    to.setDecimalChar(stack.decimal);
    to.setValue1(box.upper);
    to.setValue2(box.lower);
    to.setValue3(box.height);
    to.setAlignment(format.verticalAlignment);
    // Marking fields is an extra that a stack may lack, so it is asked for at run time and skipped
    // when absent.
    if (auto* fields = dynamic_cast<KxStackFields*>(&to))
      for (const StackTexts::Value& value : stack.values)
        fields->markField(value.isInLower, value.begin, value.end);
    return box.height;
  }

  // Where the caret stops that goes from word to word.
  static bool isCaretStop(const TextItem& item, const TextItem* before) {
    // In "ab cd" the caret stops at a and c: b follows ink, and the blank has none. Breaks and
    // items that aren't characters are stops of their own, and so is a character with ink right
    // after such an item. The continuation of a field is none, or one field would stop the caret
    // several times.
    if (item.kind == Fragment::kFieldContinuation) return false;
    const bool standsAlone = item.kind != Fragment::kCharacter || item.isBreak();
    if (standsAlone || !before) return standsAlone || !takesNoInk(item.shown);
    return !takesNoInk(item.shown) && (takesNoInk(before->shown) || before->kind != Fragment::kCharacter);
  }

  // Layout and services are borrowed and have to outlive the object, which lives for a single call
  // of deliver.
  const TextLayout& layout_;
  KxDbTextEditorServices& services_;
  std::vector<KxDbTextEditorCharAttributes*> attributes_;
  TextEditorParagraphInternal* paragraph_ = nullptr;
  TextEditorColumnInternal* column_ = nullptr;
  int columns_ = 0;
};

}  // namespace

void deliver(const TextLayout& layout, KxDbTextEditorServices& services) { Delivery(layout, services).run(); }
