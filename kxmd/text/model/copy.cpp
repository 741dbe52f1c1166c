/*
 * Puts the selected text on the clipboard as tagged binary records. CopiedRange first settles
 * which fragments go along and whether the first and last paragraphs count as whole;
 * SelectionWriter then writes paragraphs, attributes and fragments. That order matters, since
 * writeAttributes() numbers the attributes and writeFragments() refers to them by these numbers.
 */
#include <map>

#include "access/clipboard_access.h"
#include "text/model/clipboard_format.h"
#include "text/model/copied_range.h"
#include "text/model/inplace_text_editor.h"
#include "text/model/lists/list_origins.h"
#include "text/model/text_editor.h"
#include "text/model/text_stream.h"

namespace {

bool isMultiline(const TextEditor& editor) {
  return !editor.editorCallback || editor.editorCallback->isMultilineKind();
}

bool isAtEndMark(const TextEditorLocation& at) {
  const TextEditorParagraph& paragraph = *at.getParagraph();
  return at.line == paragraph.lines.count() - 1 && at.fragment == paragraph.lastLine()->fragmentCount() - 1;
}

}  // namespace

// The selection may run either way, so min and max sort its ends. isStartFull reads isEndFull, so
// the members have to stay declared in this order.
CopiedRange::CopiedRange(const TextEditor& editor)
    : start(std::min(editor.anchor(), editor.active())),
      end(std::max(editor.anchor(), editor.active()).atFragment()),
      isEndFull(isMultiline(editor) && editor.isParagraphFullySelected(end.paragraph) && isAtEndMark(end) &&
                !editor.selectsWholeParagraphs()),  // those before an empty one
      isStartFull(editor.isParagraphFullySelected(start.paragraph) &&
                  (isEndFull || start.paragraph < end.paragraph)) {
  if (isStartFull) start = TextEditorLocation(editor, start.paragraph);
  // With a selection from the middle of paragraph 2 to the middle of 4, paragraph 3 counts as
  // whole and keeps its label, while label fragments in 2 and 4 are left out.
  const auto isLeftOut = [&](const TextEditorLocation& at) {
    const bool isWholeParagraph =
        (at.paragraph != start.paragraph || isStartFull) && (at.paragraph != end.paragraph || isEndFull);
    return !at.getFragment() || (!isWholeParagraph && editor.isInListLabel(at));
  };
  for (TextEditorLocation at = start; at < end;) {
    if (!isLeftOut(at)) places.push_back(at);
    const TextEditorLocation next = at.next(LineEnds::Skip);
    // No location follows; without this the loop would never end.
    if (next == at) return;
    at = next;
  }
  // The walk stops before the end, so the end mark is added separately.
  if (isEndFull) places.push_back(end);
}

namespace {

class SelectionWriter {
 public:
  explicit SelectionWriter(const TextEditor& editor) : editor_(editor), range_(editor) {}

  std::vector<std::uint8_t> write() {
    tag(isMultiline(editor_) ? TextTag::MultilineSource : TextTag::SingleLineSource);
    writeParagraphs();
    writeAttributes();
    writeFragments();
    tag(TextTag::End);
    stream_.f64(editor_.mtext()->textHeight());
    ListOrigins(editor_, range_.start.paragraph, endOfParagraphs()).writeToStream(stream_);
    return stream_.bytes();
  }

 private:
  void tag(TextTag tag) { stream_.u8(static_cast<std::uint8_t>(tag)); }

  // A last paragraph that isn't full gets no record, though its fragments are still written with
  // its number.
  int endOfParagraphs() const { return range_.end.paragraph + (range_.isEndFull ? 1 : 0); }

  void writeParagraphs() {
    for (int i = range_.start.paragraph; i < endOfParagraphs(); ++i) {
      tag(TextTag::Paragraph);
      editor_.paragraphAt(i)->writeToStream(stream_, i > range_.start.paragraph || range_.isStartFull);
    }
  }

  void writeAttributes() {
    for (const TextEditorLocation& at : range_.places) {
      const TextEditorCharAttributes* attributes = at.getFragment()->attributes();
      // The size is taken before the insertion, so numbers start at 0. Fragments with attributes
      // A, B, A give two records and the numbers 0, 1, 0.
      if (!attributes || !indices_.try_emplace(attributes, static_cast<int>(indices_.size())).second)
        continue;
      tag(TextTag::Attributes);
      attributes->writeToStream(stream_, editor_.firstInternedAttributes()->height());
    }
  }

  void writeFragments() {
    for (const TextEditorLocation& at : range_.places) {
      TextEditorFragment& fragment = *at.getFragment();
      const auto index = indices_.find(fragment.attributes());
      tag(TextTag::Fragment);
      stream_.i32(at.paragraph - range_.start.paragraph);
      // -1 stands for a fragment without attributes.
      stream_.i32(index == indices_.end() ? -1 : index->second);
      fragment.measurementCopy = editor_.measurementText;
      fragment.writeToStream(stream_);
    }
  }

  const TextEditor& editor_;
  const CopiedRange range_;
  std::map<const TextEditorCharAttributes*, int> indices_;
  TextStreamWriter stream_;
};

}  // namespace

std::vector<std::uint8_t> TextEditor::selectionRecords() const { return SelectionWriter(*this).write(); }

bool TextEditor::copyToClipboard(HWND owner) const {
  if (isSelectionEmpty()) return false;
  // Made before the clipboard is opened, so that it is held only for the write.
  const std::vector<std::uint8_t> bytes = selectionRecords();
  ClipboardAccess clipboard(owner);
  return clipboard && clipboard.write(textClipboardFormat(), bytes) && clipboard.close();
}
