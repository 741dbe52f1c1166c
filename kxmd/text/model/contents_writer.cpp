/*
 * Walks paragraphs, lines and fragments in order and appends their codes and characters to one
 * string, while the fields met on the way go to a list that the placeholders index. The writer
 * tracks the attributes and the height that a reader of the string would have by then, so it can
 * leave out what hasn't changed. The last end mark is held back for finish(). As this state isn't
 * reset, a writer is good for a single write().
 */
#include "text/model/codes.h"
#include "text/model/contents_text.h"
#include "text/model/format_codes.h"
#include "text/model/inplace_text_editor.h"
#include "text/model/text_editor.h"
#include "text/model/tolerance.h"

namespace {

// Writes the model as contents with format codes. Paragraphs and characters give only what changes from the
// one before; characters that don't look like the text's default stand in one group.
class ContentsWriter {
 public:
  ContentsWriter(const TextEditor& editor, KxArray<KxDbField*>& fields, bool handOverFields)
      : editor_(editor),
        fields_(fields),
        handOverFields_(handOverFields),
        defaults_(editor.firstInternedAttributes()),
        current_(defaults_),
        readHeight_(defaults_ ? defaults_->height() : 0) {}

  KxString write() {
    const TextEditorParagraph* previous = nullptr;
    for (const auto& paragraph : editor_.paragraphs()) {
      writeParagraph(*paragraph, previous);
      previous = paragraph.get();
    }
    finish();
    // Known only now, because a stack may supply the alignment when the defaults have none.
    // Alignment 1 puts \A1; in front of everything.
    const int alignment = defaults_ ? defaults_->verticalAlignment() : 0;
    return verticalAlignmentCode(alignment != 0 ? alignment : stackAlignment_) + text_;
  }

 private:
  static KxString verticalAlignmentCode(int alignment) {
    return alignment == 0 ? KxString() : KxString().format(L"\\A%d;", alignment);
  }

  bool endsWith(std::wstring_view ending) const { return text_.ends_with(ending); }

  void writeParagraph(const TextEditorParagraph& paragraph, const TextEditorParagraph* previous) {
    const KxString code = paragraphCodes(paragraph.format, previous ? &previous->format : nullptr,
                                         editor_.look().textHeight(), !hasParagraphCode_);
    hasParagraphCode_ |= !code.isEmpty();
    text_ += code.view();
    isParagraphEmpty_ = true;
    lastCharacter_.setEmpty();
    // The end mark of the whole text, which is left to finish(); for other paragraphs this is null
    // and all fragments are written.
    const TextEditorFragment* closing =
        editor_.paragraphs().last() == &paragraph ? paragraph.lastLine()->fragments.last() : nullptr;
    for (const auto& line : paragraph.lines)
      for (const auto& fragment : line->fragments)
        if (fragment.get() != closing) writeFragment(*fragment, *line);
  }

  void writeFragment(TextEditorFragment& fragment, const TextEditorLine& line) {
    changeAttributes(fragment.attributes());
    switch (fragment.kind()) {
      case TextEditorFragment::kCharacter:
        if (isRepeatedLineFeed(fragment, line)) return;
        writeCharacter(fragment.text());
        break;
      case TextEditorFragment::kStack:
        writeStack(fragment);
        break;
      case TextEditorFragment::kField:
      case TextEditorFragment::kFieldHead:
        writeField(fragment);
        break;
      case TextEditorFragment::kKeptCode:
        text_ += kMeasurementMark;
        break;
    }
    isParagraphEmpty_ = false;
  }

  // These groups don't nest: a brace opens at the first departure from the defaults, further
  // changes inside it are written against current_, and a return to the defaults only closes it.
  // Default, bold, italic, default gives one group around the middle two.
  void changeAttributes(const TextEditorCharAttributes* attributes) {
    if (!attributes || !defaults_ || attributes->isEqual(*current_)) return;
    if (attributes->isEqual(*defaults_)) {
      closeGroup();
    } else {
      if (!isGroupOpen_) text_ += L'{';
      isGroupOpen_ = true;
      text_ += codesFor(*attributes).view();
    }
    current_ = attributes;
  }

  // Factors of height are rounded. Each is taken to what a reader has made of those before it, or heights
  // would drift away.
  KxString codesFor(const TextEditorCharAttributes& attributes) {
    if (isSame(attributes.height(), current_->height())) return characterCodes(attributes, *current_);
    // A copy with the height that the reader has now, so that the new factor is taken against it.
    // readHeight_ may move on only after the copy has the old value.
    TextEditorCharAttributes base = *current_;
    base.setHeight(readHeight_);
    readHeight_ = heightAsRead(attributes.height(), readHeight_);
    return characterCodes(attributes, base);
  }

  void closeGroup() {
    if (isGroupOpen_) text_ += L'}';
    isGroupOpen_ = false;
    readHeight_ = defaults_ ? defaults_->height() : 0;
  }

  // A line feed that wrapped onto a line of its own.
  bool isRepeatedLineFeed(const TextEditorFragment& fragment, const TextEditorLine& line) const {
    return lastCharacter_ == L"\n" && line.fragmentCount() == 2 && line.fragmentAt(0) == &fragment &&
           fragment.isCharacter(L"\n") && line.fragmentAt(1)->isCharacter(kParagraphBreak);
  }

  void writeCharacter(const KxString& character) {
    constexpr std::wstring_view kCodes = L"\\{}";
    // Only a single character is escaped; longer texts, such as a paragraph break, are codes
    // already and go in as they stand.
    if (character.length() == 1 && kCodes.find(character.view()[0]) != kCodes.npos) text_ += L'\\';
    text_ += character.view();
    lastCharacter_ = character;
  }

  void writeStack(const TextEditorFragment& fragment) {
    TextEditorStack* stack = fragment.stack();
    if (!stack) return;
    // The first stack whose alignment isn't 0 decides.
    if (stackAlignment_ == 0 && fragment.attributes())
      stackAlignment_ = fragment.attributes()->verticalAlignment();
    // The stack gets its own group, so its height factor ends with the brace and readHeight_
    // needn't change. At scale 0.7 it starts with {\H0.7x;\S before the upper text, the separator
    // and the lower text.
    text_ += text::format(L"{\\H%sx;\\S", formatNumber(stack->scale()));
    text_ += written(*stack->texts()[0]).view();
    text_ += stack->separatorText().view();
    const KxString lower = written(*stack->texts()[1]);
    // Or the first character would be taken for the decimal one. Before a field there is none.
    const bool hasNoDecimal = stack->separator() == L'~' && !stack->decimalChar();
    const bool isSafe =
        lower.isEmpty() || lower.view().front() == L'\\' || readFieldPlaceholder(lower.view());
    if (hasNoDecimal && !isSafe) text_ += L'\\';
    text_ += lower.view();
    text_ += L";}";
  }

  KxString written(StackText& text) {
    return text.converted([&](const KxString& part, StackText::Value* value) {
      if (!value || !value->field) return escapeStackText(part);
      // Taken before the append, so that the number is the field's index: with two fields in the
      // list it is 2.
      const KxString placeholder = fieldPlaceholder(fields_.length());
      // When handing over, the value gives up its field to the list; otherwise the list only
      // borrows the pointer.
      fields_.append(handOverFields_ ? value->field.release() : value->field.get());
      return placeholder;
    });
  }

  void writeField(TextEditorFragment& fragment) {
    if (!fragment.field()) return;
    text_ += fieldPlaceholder(fields_.length()).view();
    fields_.append(handOverFields_ ? fragment.releaseField() : fragment.field());
  }

  // The last paragraph's end mark isn't written with the others, but the contents end with one.
  void finish() {
    const bool endsWithBreak = endsWith(kParagraphBreak);
    // An empty last paragraph needs its own break even behind the one before it: a\P becomes
    // a\P\P. Cell text that has content but no break at its end gets none.
    if (isParagraphEmpty_ || !endsWithBreak) {
      closeGroup();
      const bool isCellText = editor_.editorCallback && editor_.editorCallback->isTableCellMode();
      if (!isCellText || text_.empty() || endsWithBreak) text_ += kParagraphBreak;
    } else if (isGroupOpen_) {
      const bool isTyped = endsWith(L"\\\\P");  // a backslash and a P
      // The break moves out of the group: x\P with the brace still open becomes x}\P, for which
      // its two characters are cut off and written again.
      if (!isTyped) text_.resize(text_.size() - 2);
      closeGroup();
      if (!isTyped) text_ += kParagraphBreak;
    }
  }

  const TextEditor& editor_;
  KxArray<KxDbField*>& fields_;
  bool handOverFields_;
  const TextEditorCharAttributes* defaults_;
  // Points at a fragment's attributes and isn't a copy, so the model must stay unchanged during
  // the write.
  const TextEditorCharAttributes* current_;
  double readHeight_;
  std::wstring text_;
  bool isGroupOpen_ = false;
  bool hasParagraphCode_ = false;
  bool isParagraphEmpty_ = true;
  KxString lastCharacter_;
  int stackAlignment_ = 0;
};

}  // namespace

KxString TextEditor::writeContents(KxArray<KxDbField*>& fields, bool handOverFields) const {
  return ContentsWriter(*this, fields, handOverFields).write();
}
