/*
 * Puts the editor's text model behind the interfaces that the host calls. Locations go out as
 * HostLocation objects on the heap, each around its own copy of a TextEditorLocation. The host
 * hands them back to mark a range or a selection, and of() gets the copy out again. Whoever
 * receives one has to call release() on it, as nothing here keeps track of them.
 */
#include "text/editor/host_text_model.h"

#include <utility>

#include "text/model/fragment.h"
#include "text/model/lists/numbering.h"

namespace {

class HostLocation final : public TextEditorLocationInternal {
 public:
  explicit HostLocation(const TextEditorLocation& at) : at_(at) {}

  void release() override { delete this; }
  KxDbTextEditorLine* line() const override { return at_.getLine(); }
  KxDbTextEditorFragment* fragment() const override { return at_.getFragment(); }
  // Each step makes a new object; the one stepped from stays valid and needs its own release().
  TextEditorLocationInternal* nextLocation() const override {
    return new HostLocation(at_.next(LineEnds::Skip));
  }
  bool isEqual(const TextEditorLocationInternal* other) const override { return other && of(*other) == at_; }

  // The host has no others than those that it got from here.
  static const TextEditorLocation& of(const TextEditorLocationInternal& location) {
    return static_cast<const HostLocation&>(location).at_;
  }

 private:
  const TextEditorLocation at_;
};

}  // namespace

void loadWithLists(TextEditor& model, const KxDbMText& text) {
  model.loadFromMText(text, PercentSigns::Keep);
  // Looks for lists in what has just been loaded, so it has to come second.
  TextEditorNumbering(model).detectAllLists(LabelSeparator::Tab);
}

TextEditorLocationInternal* HostTextModel::startLocation() const {
  return new HostLocation(model.startLocation());
}

TextEditorLocationInternal* HostTextModel::endLocation() const {
  // Null for a text without paragraphs; findInRange() and setSelection() answer a null location
  // with false.
  return model.paragraphCount() > 0 ? new HostLocation(model.lastParagraphEnd()) : nullptr;
}

bool HostTextModel::findText(KxString& text, const wchar_t* pattern, unsigned options) const {
  return TextEditor::findText(text, pattern, options);
}

bool HostTextModel::findInRange(const wchar_t* pattern, unsigned options, TextEditorLocationInternal*& start,
                                TextEditorLocationInternal*& end) const {
  if (!start || !end) return false;
  // The search works on copies, so the host's two locations stay as they were if nothing is found.
  TextEditorLocation from = HostLocation::of(*start), to = HostLocation::of(*end);
  if (!model.findInRange(pattern, options, from, to)) return false;
  // The host's pointer gets the new object and the old one is deleted, so other copies of that
  // pointer are no longer valid.
  std::exchange(start, new HostLocation(from))->release();
  std::exchange(end, new HostLocation(to))->release();
  return true;
}

bool HostTextModel::deleteSelection() {
  model.deleteSelection();
  return true;
}

bool HostTextModel::setSelection(const TextEditorLocationInternal* first,
                                 const TextEditorLocationInternal* second) {
  if (!first || !second) return false;
  model.setSelectionRange(HostLocation::of(*first), HostLocation::of(*second),
                          SelectionNotice::RefreshAndSyncAttributes);
  return true;
}

bool HostTextModel::insertText(const KxString& text) {
  model.cursor().insertText(text);
  return true;
}
