/*
 * Makes the changes to a rich edit's text and keeps them as steps to undo and redo. Typing,
 * cutting and pasting meet in replaceSelection, which opens a step, asks the owner about protected
 * text and lets put replace and record. goBack and goForward move steps between done_ and undone_
 * and replay their edits. A new edit empties undone_, because its steps fit only the text they
 * were taken from.
 */
#include <cstring>

#include "platform/controls/rich_edit.h"
#include "platform/machine/clipboard.h"
#include "platform/strings/utf16_bytes.h"
#include "win/clipboard_formats.h"

namespace {

std::string bytesOf(UINT format) {
  // The clipboard must be open here. It keeps owning the memory, which is therefore unlocked but
  // not freed.
  const HGLOBAL memory = GetClipboardData(format);
  if (!memory) return {};
  std::string bytes(static_cast<const char*>(GlobalLock(memory)), GlobalSize(memory));
  GlobalUnlock(memory);
  return bytes;
}

std::string upToNull(std::string bytes) {
  // A global block may be larger than what was put in it, so the text ends at its first null, or
  // at the block's end if there is none.
  bytes.resize(std::min(bytes.find('\0'), bytes.size()));
  return bytes;
}

}  // namespace

std::optional<LRESULT> RichEdit::handleEditing(UINT message, WPARAM wParam, LPARAM lParam) {
  switch (message) {
    case EM_REPLACESEL:
      replaceSelection({UID_UNKNOWN, message, wParam, lParam},
                       [&] { return plain(reinterpret_cast<LPCWSTR>(lParam), typingFormat()); });
      // A replacement that can't be undone clears the whole history, as older steps would no
      // longer fit the text.
      if (!wParam) handleSteps(EM_EMPTYUNDOBUFFER);
      return 0;
    case WM_CHAR:
      type(static_cast<wchar_t>(wParam));
      return 0;
    case WM_CUT:
      copy();
      replaceSelection({UID_CUT, message});
      return 0;
    case WM_COPY:
      copy();
      return 0;
    case WM_CLEAR:
      replaceSelection({UID_DELETE, message});
      return 0;
    case WM_PASTE:
    case EM_PASTESPECIAL:
      paste({UID_PASTE, message, wParam, lParam}, message == WM_PASTE);
      return 0;
    default:
      return std::nullopt;
  }
}

void RichEdit::type(wchar_t character) {
  const auto code = static_cast<WPARAM>(character);
  // With nothing selected, the reach of -1 takes the character before the caret. Other control
  // characters are dropped, but for Enter in a multiline control.
  if (character == L'\b')
    replaceSelection({UID_DELETE, WM_CHAR, code, 0, -1});
  else if (character >= L' ' || (character == L'\r' && window_.style & ES_MULTILINE))
    replaceSelection({UID_TYPING, WM_CHAR, code}, [&] { return plain({&character, 1}, typingFormat()); });
}

void RichEdit::copy() const {
  if (!hasSelection() || !OpenClipboard(window_.handle)) return;
  EmptyClipboard();
  const RichText selected = text_.part(start(), end());
  const std::string rich = writeRichText(selected);
  putOnClipboard(RegisterClipboardFormatW(CF_RTF), {rich.c_str(), rich.size() + 1});
  putOnClipboard(CF_UNICODETEXT, text::toUtf16Bytes(publicText(selected.text())));
  CloseClipboard();
}

void RichEdit::paste(const Cause& cause, bool mayBeRich) {
  if (!OpenClipboard(window_.handle)) return;
  // Both forms are fetched before the clipboard is closed, so that the owner, who may be asked in
  // replaceSelection, finds it closed. Rich text goes before plain text.
  const std::string rich = mayBeRich ? upToNull(bytesOf(RegisterClipboardFormatW(CF_RTF))) : "";
  const std::wstring pasted = text::fromUtf16Bytes(bytesOf(CF_UNICODETEXT));
  CloseClipboard();
  if (const auto read = readRichText(rich, default_)) return replaceSelection(cause, [&] { return *read; });
  if (!pasted.empty()) replaceSelection(cause, [&] { return plain(pasted, typingFormat()); });
}

bool RichEdit::mayChange(const Cause& cause) {
  const CHARFORMAT2W common = hasSelection() ? text_.commonFormat(start(), end()) : typingFormat();
  // A missing CFM_PROTECTED bit means that the selection is mixed, which counts as protected: the
  // effects alone tell of its first character. Without ENM_PROTECTED the owner isn't asked and the
  // change is refused.
  const bool isProtected = common.dwEffects & CFE_PROTECTED || !(common.dwMask & CFM_PROTECTED);
  if (isAsking_ || !isProtected) return true;
  if (!(events_ & ENM_PROTECTED)) return false;
  ENPROTECTED notice{
      {}, cause.message, cause.wParam, cause.lParam, {static_cast<LONG>(start()), static_cast<LONG>(end())}};
  // Changes that the owner makes while it answers pass without another question.
  isAsking_ = true;
  const bool isRefused = notify(notice.nmhdr, EN_PROTECTED) != 0;
  isAsking_ = false;
  return !isRefused;
}

void RichEdit::replaceSelection(const Cause& cause, const std::function<RichText()>& with) {
  // A call from within the owner's answer finds a step open and adds its edits to that one, so
  // that a single undo takes back both.
  const bool isOwnStep = !open_;
  if (isOwnStep) open_ = Step{cause.name, selection()};
  // The step has already stored the selection, so undo brings back the bare caret. At the start of
  // the text a backward reach selects nothing, and nothing is deleted.
  if (!hasSelection() && cause.reach) moveCaret(cause.reach < 0 ? caret_ - (caret_ > 0) : caret_ + 1, true);
  if ((with || hasSelection()) && mayChange(cause)) {
    // Made after the owner's answer, as are the places below, because the owner may have changed
    // the text or the selection meanwhile.
    const RichText added = with ? with() : RichText();
    // With a limit of 10, a text of 9 and 3 selected, 6 stay and 4 may be added. The inner min
    // keeps a text already over the limit from wrapping around.
    const std::size_t room = limit_ - std::min(limit_, text_.size() - (end() - start()));
    const std::size_t from = start();
    put(from, end(), added.size() > room ? added.part(0, room) : added);
    moveCaret(from + std::min(added.size(), room), false);
  }
  if (!isOwnStep) return;
  const bool isChanged = !open_->edits.empty();
  if (isChanged) done_.push_back(std::move(*open_));
  open_.reset();
  if (isChanged) tellOfChange();
}

void RichEdit::put(std::size_t from, std::size_t end, const RichText& with) {
  // The old part has to be saved before the text is replaced.
  Step::Edit edit{from, text_.part(from, end), with};
  text_.replace(from, end, with);
  undone_.clear();
  if (open_)
    open_->edits.push_back(std::move(edit));
  else
    done_.push_back({UID_UNKNOWN, selection(), {std::move(edit)}});
}

std::optional<LRESULT> RichEdit::handleSteps(UINT message) {
  switch (message) {
    case EM_CANUNDO:
      return !done_.empty();
    case EM_GETUNDONAME:
      return done_.empty() ? UID_UNKNOWN : done_.back().name;
    case EM_GETREDONAME:
      return undone_.empty() ? UID_UNKNOWN : undone_.back().name;
    case EM_UNDO:
      return goBack();
    case EM_REDO:
      return goForward();
    case EM_EMPTYUNDOBUFFER:
      done_.clear();
      undone_.clear();
      return 0;
    default:
      return std::nullopt;
  }
}

bool RichEdit::goBack() {
  if (done_.empty()) return false;
  undone_.push_back(std::move(done_.back()));
  done_.pop_back();
  const Step& step = undone_.back();
  // Backwards, since each edit's place holds for the text that the edits before it left.
  for (auto edit = step.edits.rbegin(); edit != step.edits.rend(); ++edit)
    text_.replace(edit->from, edit->from + edit->after.size(), edit->before);
  select(step.selection);
  tellOfChange();
  return true;
}

bool RichEdit::goForward() {
  if (undone_.empty()) return false;
  done_.push_back(std::move(undone_.back()));
  undone_.pop_back();
  for (const Step::Edit& edit : done_.back().edits) {
    // Replayed in their first order; the caret ends behind what the last edit put in.
    text_.replace(edit.from, edit.from + edit.before.size(), edit.after);
    moveCaret(edit.from + edit.after.size(), false);
  }
  tellOfChange();
  return true;
}

void RichEdit::tellOfChange() {
  redraw();
  if (events_ & ENM_CHANGE) notify(EN_CHANGE);
}
