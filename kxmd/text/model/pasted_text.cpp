/*
 * Turns the clipboard stream into paragraphs, attributes and loose fragments that insertPastedText
 * can put in at the caret. Records are read one after another, and each is fitted to the paste
 * mode as it arrives; fragments refer to earlier paragraphs and attributes by index. Once reading
 * ends, label fragments are removed and paragraphs without an end mark are joined to what follows.
 * A stream that breaks off still yields the records read before the break, while a refused one
 * yields nothing.
 */
#include "text/model/pasted_text.h"

#include <cmath>

#include "text/model/clipboard_format.h"
#include "text/model/codes.h"
#include "text/model/inplace_text_editor.h"
#include "text/model/text_editor.h"
#include "text/model/text_stream.h"
#include "text/model/tolerance.h"

namespace {

class PastedTextReader {
 public:
  PastedTextReader(TextStreamReader& stream, TextEditor& target, PasteMode mode, bool isDimensionText,
                   PastedText& text)
      : stream_(stream), target_(target), mode_(mode), isDimensionText_(isDimensionText), text_(text) {
    const TextEditorFragment* atCaret = target.anchor().getFragment();
    caretAttributes_ = atCaret && atCaret->attributes() ? atCaret->attributes() : defaults();
  }

  bool read() {
    while (readRecord()) {
    }
    if (stream_.isRefused()) return false;
    // Labels stand at the start of their paragraph, so they must go before joining puts other
    // fragments in front of them.
    for (const auto& paragraph : text_.paragraphs) paragraph->removeListLabelFragments();
    joinUnendedParagraphs();
    return true;
  }

 private:
  const TextEditorCharAttributes* defaults() const { return target_.firstInternedAttributes(); }
  bool isSingleLine() const { return mode_ == PasteMode::SingleLine || mode_ == PasteMode::SingleLineEntry; }
  bool keepsParagraphFormat() const {
    return mode_ == PasteMode::Everything || mode_ == PasteMode::WithoutCharacterFormat;
  }
  // The single-line modes count as keeping the format here, because readAttributes has already
  // reduced it to the caret's.
  bool keepsCharacterFormat() const {
    return mode_ != PasteMode::WithoutCharacterFormat && mode_ != PasteMode::WithoutFormat;
  }
  bool isSound() const { return !stream_.isCutOff() && !stream_.isRefused(); }

  TextEditorNumberingAttributes labelLikeText() const {
    TextEditorNumberingAttributes attributes;
    attributes.initFromText(*defaults(), *defaults());
    return attributes;
  }

  // False when nothing more is to be read.
  bool readRecord() {
    if (stream_.left() == 0) return false;
    switch (static_cast<TextTag>(stream_.u8())) {
      case TextTag::MultilineSource:
        isFromSingleLine_ = false;
        return true;
      case TextTag::SingleLineSource:
        isFromSingleLine_ = true;
        return true;
      case TextTag::Paragraph:
        return readParagraph();
      case TextTag::Attributes:
        return readAttributes();
      case TextTag::Fragment:
        return readFragment();
      case TextTag::End:
        readSourceHeight();
        if (stream_.objects.areFromThisProcess()) text_.origins.readFromStream(stream_);
        return false;
      // Nothing tells how long an unknown record is, so reading can't go on behind it.
      default:
        return false;
    }
  }

  bool readParagraph() {
    auto paragraph = std::make_unique<TextEditorParagraph>(target_);
    paragraph->readFromStream(stream_);
    if (!isSound()) return false;
    const bool hasNoLists = target_.editorCallback && target_.editorCallback->isNumberingDisabled();
    // The paragraph is read whole even if its format is dropped, or the next record would be
    // looked for at the wrong place.
    if (!keepsParagraphFormat()) paragraph->resetFormat();
    if (mode_ == PasteMode::SingleLineEntry) paragraph->format.lineSpacing.style = 1;
    if (isDimensionText_ || hasNoLists) paragraph->listState.reset();
    if (!keepsCharacterFormat())
      for (ListLevelFormat& level : paragraph->listState.levels) level.attributes = labelLikeText();
    if (isFromSingleLine_)
      paragraph->copyFormat(*target_.anchor().getParagraph());
    else if (keepsParagraphFormat())
      spacingFactors_.push_back(&paragraph->format.lineSpacing.factor);
    // Each pasted paragraph gets exactly one line, which the later steps reach with lineAt(0).
    paragraph->appendLine();
    text_.paragraphs.append(std::move(paragraph));
    return true;
  }

  bool readAttributes() {
    auto attributes = std::make_unique<TextEditorCharAttributes>();
    attributes->readFromStream(stream_, defaults()->height());
    // Zero, negative and NaN values all fail this comparison.
    stream_.requireThat(attributes->height() > 0 && attributes->widthFactor() > 0);
    if (!isSound()) return false;
    if (isFromSingleLine_ || isSingleLine()) {
      // Only underline and overline survive, so the pasted values are saved before the caret's
      // replace them.
      const TextEditorCharAttributes pasted = *attributes;
      *attributes = *caretAttributes_;
      attributes->setUnderline(pasted.isUnderline());
      attributes->setOverline(pasted.isOverline());
    }
    // Appended even when replaced by the caret's, since fragments count on one entry for each
    // record.
    text_.attributes.append(std::move(attributes));
    return true;
  }

  bool readFragment() {
    const int paragraph = stream_.i32();
    const int attributesIndex = stream_.i32();
    stream_.requireThat(paragraph >= 0);
    auto fragment = std::make_unique<TextEditorFragment>();
    fragment->readFromStream(stream_);
    if (!isSound()) return false;
    if (fragment->kind() == TextEditorFragment::kKeptCode && !isDimensionText_)
      fragment->setText(fragment->text());
    if (isSingleLine()) makeSingleLine(*fragment);
    const TextEditorCharAttributes* attributes = text_.attributes.at(attributesIndex);
    // An index that leads to no attributes falls back on those at the caret. This comes before a
    // stack is split, because its characters take over the attributes set here.
    fragment->setAttributes(!keepsCharacterFormat() ? defaults()
                            : attributes            ? attributes
                                                    : caretAttributes_);
    // A fragment whose index lies behind the paragraphs read so far belongs to none and becomes
    // loose.
    TextEditorParagraph* holder = text_.paragraphs.at(paragraph);
    OwnedList<TextEditorFragment>& fragments = holder ? holder->lineAt(0)->fragments : text_.loose;
    if (isSingleLine() && fragment->stack())
      appendCharacters(*fragment, fragments);
    else
      fragments.append(std::move(fragment));
    return true;
  }

  // A stack as it reads in a single line.
  static void appendCharacters(const TextEditorFragment& stack, OwnedList<TextEditorFragment>& to) {
    const KxString text = stack.text();
    // A backslash is dropped and the character behind it kept, so 1\#2 gives the three fragments
    // 1, # and 2. A backslash at the very end stays.
    for (std::wstring_view rest = text.view(); !rest.empty(); rest.remove_prefix(1)) {
      if (rest[0] == L'\\' && rest.size() > 1) rest.remove_prefix(1);
      to.append(std::make_unique<TextEditorFragment>(rest.substr(0, 1), stack.attributes()));
    }
  }

  void makeSingleLine(TextEditorFragment& fragment) const {
    // SingleLineEntry keeps paragraph breaks. In SingleLine they become blanks, so the paragraphs
    // lose their end marks and run together when joined.
    const bool isBreak = fragment.isCharacter(kColumnBreak) ||
                         (fragment.isCharacter(kParagraphBreak) && mode_ == PasteMode::SingleLine);
    if (isBreak || fragment.isCharacter(L"\t")) fragment.setText(L" ");
  }

  // Line spacing factors don't depend on the text's height, but are written as if they did.
  void readSourceHeight() {
    const double source = stream_.f64();
    // Factors are scaled by the ratio of the heights: from a source height of 5 into a text of
    // 2.5, a factor of 1 becomes 2. A source height of zero or less leaves them alone, and a
    // result that isn't finite refuses the whole stream.
    if (!isSound() || source <= kTolerance) return;
    const double own = target_.mtext()->textHeight();
    for (double* factor : spacingFactors_) {
      *factor *= isZero(own) ? source : source / own;
      stream_.requireThat(std::isfinite(*factor));
    }
  }

  // A paragraph without its end mark goes on in what follows it.
  void joinUnendedParagraphs() {
    // What is open moves on until a paragraph with an end mark takes it all, in that paragraph's
    // format. "ab", "cd" with a mark, "ef" and loose "gh" become one paragraph "abcd" and loose
    // "efgh".
    OwnedList<TextEditorFragment> open;
    for (const auto& paragraph : text_.paragraphs) {
      OwnedList<TextEditorFragment>& fragments = paragraph->lineAt(0)->fragments;
      open.appendFrom(fragments);
      if (!open.isEmpty() && open.last()->endsParagraph()) fragments.appendFrom(open);
    }
    // Runs backwards so that removing one doesn't shift those still to be checked. The paragraphs
    // that remain all have fragments and an end mark.
    for (int i = text_.paragraphs.count() - 1; i >= 0; --i)
      if (text_.paragraphs.at(i)->lineAt(0)->fragments.isEmpty()) text_.paragraphs.remove(i);
    open.appendFrom(text_.loose);
    text_.loose = std::move(open);
  }

  TextStreamReader& stream_;
  TextEditor& target_;
  const PasteMode mode_;
  const bool isDimensionText_;
  PastedText& text_;
  const TextEditorCharAttributes* caretAttributes_;
  bool isFromSingleLine_ = false;
  std::vector<double*> spacingFactors_;
};

}  // namespace

// The caret must stand in a paragraph, whose format a single-line source takes over. After false,
// text may be partly filled and is not to be used.
bool readPastedText(TextStreamReader& stream, TextEditor& target, PasteMode mode, bool isDimensionText,
                    PastedText& text) {
  return PastedTextReader(stream, target, mode, isDimensionText, text).read();
}
