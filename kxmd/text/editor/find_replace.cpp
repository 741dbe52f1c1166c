/*
 * Finds and replaces text in a round that begins and ends at marks_, which is empty while no
 * search runs. findNext() goes from the selection to the end of the text, then from its start up
 * to the first mark. select() and replaceSelection() hold a MarksGuard, since both can upset the
 * locations in the marks. replaceAll() either replaces a whole list of hits at once, with an undo
 * step for each, or goes from hit to hit with the same two methods that a single replacement uses.
 */
#include "text/editor/find_replace.h"

#include "access/local_message.h"
#include "kstx/message_box.h"
#include "text/editor/foreign_paragraphs.h"
#include "text/editor/plain_text.h"
#include "text/editor/session.h"
#include "text/editor/undo_scope.h"
#include "win/dialog.h"

// Carries the marks over a change of the selection or of the text. Each counts from the end of the text on
// its side of the change.
class InplaceFindReplace::MarksGuard {
 public:
  // The start mark is compared with the start of the change, the end mark with its end. One at or
  // before it counts from the start of the text, one behind it from the end. In a text of 30
  // characters with a change at 10 to 13, a mark at 20 is kept as 10 from the end; if the
  // replacement is two characters longer, it comes back at 22 of 32.
  MarksGuard(InplaceFindReplace& search, const TextEditorLocation& start, const TextEditorLocation& end)
      : search_(search) {
    if (!search.marks_) return;
    start_ = placeOf(search.marks_->start, start);
    end_ = placeOf(search.marks_->end, end);
  }
  ~MarksGuard() {
    // Where no search ran at the beginning, both places are empty and none is started here.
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
  // findInRange() narrows start and end to the hit. What is replaced below is therefore the hit,
  // even where the selection is larger.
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
  // From the second mark on, the end of the text hasn't been passed yet. With marks at 10 and 14
  // and hits at 3, 12 and 20, the hit at 20 comes first, then the one at 3 from the start. The
  // next call skips this part, finds 12, which isn't before 10, and ends the round.
  if (start >= marks_->end) {
    if (model.findInRange(find, options, start, end)) return select(start, end);
    start = model.startLocation();
    end = model.lastParagraphEnd();
  }
  const bool isHit = model.findInRange(find, options, start, end) && start < marks_->start;
  if (isHit) select(start, end);
  // A hit that reaches the first mark is still selected, but nothing is left behind it. Callers
  // must therefore look at the selection as well as at isSearching().
  if (!isHit || end >= marks_->start) marks_.reset();
}

void InplaceFindReplace::replaceCurrent(unsigned options, const KxString& find, const KxString& replacement) {
  // The flag is taken and cleared in one step. The hit left over from the finished round is
  // replaced, and the user is told, without a new round being started.
  const bool wasLast = std::exchange(isLastHitSelected_, false);
  replaceSelection(options, find, replacement);
  if (wasLast) return tellOfEnd();
  findNext(options, find);
  if (isSearching()) return;
  // The round is over here. What is still selected waits for the next call to replace it; with
  // nothing selected the user is told at once.
  isLastHitSelected_ = !session_.model->isSelectionEmpty();
  if (!isLastHitSelected_) tellOfEnd();
}

int InplaceFindReplace::replaceOneByOne(unsigned options, const KxString& find, const KxString& replacement) {
  const TextEditorLocation start = session_.model->anchor();
  // replaceAll() has put the caret at the start of the text, so no hit can lie before these marks.
  // The round ends when the end of the text is reached, and replaced words aren't searched again.
  marks_ = Marks{start, start};
  int count = 0;
  do {
    count += replaceSelection(options, find, replacement);
    findNext(options, find);
  } while (isSearching());
  return count + replaceSelection(options, find, replacement);
}

// The count must be from 1 to the number of hits, since hits[count - 1] is read, and the list may
// not be empty.
void InplaceFindReplace::replaceFirst(std::size_t count, const std::vector<TextEditorRange>& hits,
                                      std::wstring_view replacement) {
  TextEditor& model = *session_.model;
  const TextEditorLocation end = hits.back().end;
  const auto [from, to] = count < hits.size() ? hits[count] : TextEditorRange{end, end};
  model.setSelectionRange(from, to);
  const InplaceUndoScope scope(session_, InplaceUndoScope::FromEnd, true);
  TextEditorCharAttributes& look = model.cursor().insertionAttributes;
  // Each replacement takes the look of its own hit. A hit whose fragment has no attributes takes
  // the look that is set at that moment.
  const auto lookAt = [&](const TextEditorRange& hit) {
    const TextEditorCharAttributes* own = hit.start.getFragment()->attributes();
    return own ? *own : look;
  };
  // It is read before the loop, which replaces the fragments of the hits.
  const TextEditorCharAttributes last = lookAt(hits[count - 1]);  // whoever types on goes on with it
  // From the end, or they would move each other.
  for (std::size_t i = count; i-- > 0;) {
    look = lookAt(hits[i]);
    PastedText words = toPastedText(model, plainText(model, replacement), {});
    model.replaceWords(hits[i], words);
  }
  look = last;
  model.commitContents();
}

void InplaceFindReplace::replaceTogether(const Replacing& replacing,
                                         const std::vector<TextEditorRange>& hits) {
  endFormatCopy(session_);
  select(hits[0].start, hits[0].end);
  session_.undoStack->push(InplaceUndo::Replace);
  // With three hits there is the step above and two more, for i = 1 and i = 2. Undoing then shows
  // two hits replaced, then one, then none. Each of these steps searches anew, because the ranges
  // in hits belong to the text as it is now.
  for (std::size_t i = 1; i < hits.size(); ++i)
    session_.undoStack->pushFurther(InplaceUndo::Replace, [this, replacing, i] {
      const auto& [options, find, replacement] = replacing;
      const std::vector<TextEditorRange> found = session_.model->findAll(find, options, replacement);
      if (i < found.size()) replaceFirst(i, found, replacement);
    });
  replaceFirst(hits.size(), hits, replacing.replacement);
}

namespace {

bool isWithinParagraph(const TextEditorRange& range) { return range.start.paragraph == range.end.paragraph; }

}  // namespace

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
  const std::wstring typed(replacement.view());
  const Replacing replacing{options, find, model.autoCaps ? text::upper(typed) : typed};
  const std::vector<TextEditorRange> hits = model.findAll(find, options, replacing.replacement);
  // Hits are replaced together only in a multiline text whose paragraphs stay as they are. A hit
  // across two paragraphs, or a line break in the replacement, leads to the way from hit to hit.
  // So does an empty list, since replaceTogether() reads hits[0].
  const bool keepsParagraphs = session_.kind == InplaceSession::Multiline && !hits.empty() &&
                               std::all_of(hits.begin(), hits.end(), isWithinParagraph) &&
                               typed.find_first_of(L"\r\n\v\f") == typed.npos;
  // This way gets the replacement as typed, because replaceSelection() turns it to capitals
  // itself.
  if (!keepsParagraphs) return tellCount(replaceOneByOne(options, find, replacement));
  replaceTogether(replacing, hits);
  tellCount(static_cast<int>(hits.size()));
}
