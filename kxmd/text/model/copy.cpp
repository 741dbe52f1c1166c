#include <map>

#include "clipboard/clipboard_access.h"
#include "text/model/clipboard_format.h"
#include "text/model/inplace_text_editor.h"
#include "text/model/text_editor.h"
#include "text/model/text_stream.h"

namespace {

bool isAtEndMark(const TextEditorLocation& at) {
  const TextEditorParagraph& paragraph = *at.getParagraph();
  return at.line == paragraph.lines.count() - 1 && at.fragment == paragraph.lastLine()->fragmentCount() - 1;
}

// Writes the selected text. A paragraph's format and its list label go along with its end mark, the label
// only when the paragraph is selected from its start as well.
class SelectionWriter {
 public:
  SelectionWriter(const TextEditor& editor, const TextEditorLocation& start, const TextEditorLocation& end)
      : editor_(editor),
        start_(start),
        end_(end),
        isEndFull_(editor.isParagraphFullySelected(end.paragraph) && isAtEndMark(end)),
        isStartFull_(editor.isParagraphFullySelected(start.paragraph) &&
                     (isEndFull_ || start.paragraph < end.paragraph)) {
    if (isStartFull_) start_ = TextEditorLocation(editor, start.paragraph);
    collectFragments();
  }

  std::vector<std::uint8_t> write() {
    const InplaceTextEditor* session = editor_.editorCallback;
    const bool isMultiline = !session || editor_.editorCallback->isMultilineKind();
    tag(isMultiline ? TextTag::MultilineSource : TextTag::SingleLineSource);
    writeParagraphs();
    writeAttributes();
    writeFragments();
    tag(TextTag::End);
    stream_.f64(editor_.mtext()->textHeight());
    return stream_.bytes();
  }

 private:
  void tag(TextTag tag) { stream_.u8(static_cast<std::uint8_t>(tag)); }

  bool isLeftOut(const TextEditorLocation& at) const {
    const bool isWholeParagraph =
        (at.paragraph != start_.paragraph || isStartFull_) && (at.paragraph != end_.paragraph || isEndFull_);
    return !at.getFragment() || (!isWholeParagraph && editor_.isInListLabel(at));
  }

  void collectFragments() {
    TextEditorLocation at = start_;
    while (at < end_) {
      if (!isLeftOut(at)) places_.push_back(at);
      const TextEditorLocation next = at.next(LineEnds::Skip);
      if (next == at) return;
      at = next;
    }
    if (isEndFull_) places_.push_back(end_);
  }

  void writeParagraphs() {
    const int end = end_.paragraph + (isEndFull_ ? 1 : 0);
    for (int i = start_.paragraph; i < end; ++i) {
      tag(TextTag::Paragraph);
      editor_.paragraphAt(i)->writeToStream(stream_, i > start_.paragraph || isStartFull_);
    }
  }

  void writeAttributes() {
    for (const TextEditorLocation& at : places_) {
      const TextEditorCharAttributes* attributes = at.getFragment()->attributes();
      if (!attributes || !indices_.try_emplace(attributes, static_cast<int>(indices_.size())).second)
        continue;
      tag(TextTag::Attributes);
      attributes->writeToStream(stream_, editor_.firstInternedAttributes()->height());
    }
  }

  void writeFragments() {
    for (const TextEditorLocation& at : places_) {
      TextEditorFragment& fragment = *at.getFragment();
      const auto index = indices_.find(fragment.attributes());
      tag(TextTag::Fragment);
      stream_.i32(at.paragraph - start_.paragraph);
      stream_.i32(index == indices_.end() ? -1 : index->second);
      fragment.measurementCopy = editor_.measurementText;
      fragment.writeToStream(stream_);
    }
  }

  const TextEditor& editor_;
  TextEditorLocation start_;
  const TextEditorLocation end_;
  const bool isEndFull_;
  const bool isStartFull_;
  std::vector<TextEditorLocation> places_;
  std::map<const TextEditorCharAttributes*, int> indices_;
  TextStreamWriter stream_;
};

}  // namespace

std::vector<std::uint8_t> TextEditor::selectionRecords() const {
  return SelectionWriter(*this, selection_.start(), selection_.end()).write();
}

bool TextEditor::copyToClipboard(HWND owner) const {
  if (isSelectionEmpty()) return false;
  const std::vector<std::uint8_t> bytes = selectionRecords();
  const ClipboardAccess clipboard(owner);
  return clipboard && clipboard.write(textClipboardFormat(), bytes);
}
