#include "text/editor/find_replace.h"

#include "access/local_message.h"
#include "kstx/message_box.h"
#include "text/editor/foreign_paragraphs.h"
#include "text/editor/session.h"
#include "win/dialog.h"

// Carries the marks over a change of the selection or of the text. Each counts from the end of the text on
// its side of the change.
class InplaceFindReplace::MarksGuard {
 public:
  MarksGuard(InplaceFindReplace& search, const TextEditorLocation& start, const TextEditorLocation& end)
      : search_(search) {
    if (!search.marks_) return;
    start_ = placeOf(search.marks_->start, start);
    end_ = placeOf(search.marks_->end, end);
  }
  ~MarksGuard() {
    if (start_ && end_) search_.marks_ = Marks{locationOf(*start_), locationOf(*end_)};
  }
  MarksGuard(const MarksGuard&) = delete;
  MarksGuard& operator=(const MarksGuard&) = delete;

 private:
  struct Place {
    int offset;
    TextSide side;
  };

  static Place placeOf(const TextEditorLocation& mark, const TextEditorLocation& change) {
    const TextSide side = mark <= change ? TextSide::Start : TextSide::End;
    return {mark.charOffset(side), side};
  }
  TextEditorLocation locationOf(const Place& place) const {
    TextEditorLocation location(*search_.session_.model);
    location.setCharOffset(place.offset, place.side);
    return location;
  }

  InplaceFindReplace& search_;
  std::optional<Place> start_;
  std::optional<Place> end_;
};

void InplaceFindReplace::reset() {
  marks_.reset();
  isLastHitSelected_ = false;
}

void InplaceFindReplace::tell(const KxString& message) {
  const InplaceDialogScope dialog(session_);
  KxUiMessageBox(message, nullptr, MB_OK | MB_ICONINFORMATION);
}
void InplaceFindReplace::tellOfEnd() { tell(messageText(32902, L"搜索已完成。")); }

void InplaceFindReplace::select(const TextEditorLocation& start, const TextEditorLocation& end) {
  const MarksGuard guard(*this, start, end);
  session_.undoStack->endRun();
  session_.model->setSelectionRange(start, end, SelectionNotice::RefreshAndSyncAttributes);
}

bool InplaceFindReplace::replaceSelection(unsigned options, const KxString& find,
                                          const KxString& replacement) {
  TextEditor& model = *session_.model;
  if (model.isSelectionEmpty()) return false;
  auto [start, end] =
      std::pair(std::min(model.anchor(), model.active()), std::max(model.anchor(), model.active()));
  if (!model.findInRange(find, options, start, end)) return false;

  endFormatCopy(session_);
  session_.undoStack->push(InplaceUndo::Replace);
  const MarksGuard guard(*this, start, end);
  const std::wstring inserted(replacement.view());
  replaceRange(session_, start, end, model.autoCaps ? text::upper(inserted) : inserted);
  return true;
}

void InplaceFindReplace::findNext(unsigned options, const KxString& find) {
  TextEditor& model = *session_.model;
  const auto [selectedStart, selectedEnd] = std::minmax(model.anchor(), model.active());
  if (!marks_) marks_ = Marks{selectedStart, selectedEnd};
  TextEditorLocation start = selectedEnd, end = model.lastParagraphEnd();
  if (start >= marks_->end) {
    if (model.findInRange(find, options, start, end)) return select(start, end);
    start = model.startLocation();
    end = model.lastParagraphEnd();
  }
  const bool isHit = model.findInRange(find, options, start, end) && start < marks_->start;
  if (isHit) select(start, end);
  if (!isHit || end >= marks_->start) marks_.reset();
}

void InplaceFindReplace::replaceCurrent(unsigned options, const KxString& find, const KxString& replacement) {
  const bool wasLast = std::exchange(isLastHitSelected_, false);
  replaceSelection(options, find, replacement);
  if (wasLast) return tellOfEnd();
  findNext(options, find);
  if (isSearching()) return;
  isLastHitSelected_ = !session_.model->isSelectionEmpty();
  if (!isLastHitSelected_) tellOfEnd();
}

void InplaceFindReplace::replaceAll(unsigned options, const KxString& find, const KxString& replacement) {
  TextEditor& model = *session_.model;
  const auto tellCount = [this](int count) {
    tell(KxString().format(messageText(32901, L"已替换%d处。"), count));
  };
  TextEditorLocation start = model.startLocation(), end = model.lastParagraphEnd();
  if (!model.findInRange(find, options, start, end)) return tellCount(0);
  // From the start, or a hit could hold what took the place of another.
  const TextEditorLocation first = model.paragraphStartLocation(0);
  model.setSelectionRange(first, first, SelectionNotice::RefreshAndSyncAttributes);
  marks_ = Marks{model.anchor(), model.anchor()};
  int count = 0;
  do {
    count += replaceSelection(options, find, replacement);
    findNext(options, find);
  } while (isSearching());
  count += replaceSelection(options, find, replacement);
  tellCount(count);
}
