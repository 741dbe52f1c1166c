/*
 * Shows the text of an input method inside the edited text while it is still being composed.
 * handleComposition opens a helper when the composition starts, passes it the changes, and removes
 * it at the end. The helper remembers its range by the characters before and after it, so each new
 * state replaces the last one between these two counts. Observers are off from the start until
 * endComposition, so the two must stay paired.
 */
#include "text/view/composition.h"

#include "text/editor/plain_text.h"
#include "text/editor/session.h"
#include "text/editor/spelling.h"
#include "text/view/caret_line.h"
#include "text/view/inplace_transient.h"
#include "text/view/shapes.h"
#include "win/window.h"

namespace {

// Holds the window's input context and releases it when it goes out of scope. The handle is null
// if the window has none, which users must check.
class InputContext {
 public:
  explicit InputContext(HWND window) : window_(window), handle(ImmGetContext(window)) {}
  ~InputContext() {
    if (handle) ImmReleaseContext(window_, handle);
  }
  InputContext(const InputContext&) = delete;
  InputContext& operator=(const InputContext&) = delete;

 private:
  const HWND window_;

 public:
  const HIMC handle;
};

std::wstring readCompositionString(HWND window, DWORD kind) {
  const InputContext context(window);
  // The first call asks only for the size, which is in bytes and negative on an error.
  const LONG size = context.handle ? ImmGetCompositionStringW(context.handle, kind, nullptr, 0) : 0;
  if (size <= 0) return {};
  std::wstring text(static_cast<std::size_t>(size) / sizeof(wchar_t), L'\0');
  ImmGetCompositionStringW(context.handle, kind, text.data(), static_cast<DWORD>(size));
  // Going through c_str cuts the text at its first null character.
  return text.c_str();
}

TextEditorLocation locationAt(const TextEditor& model, int offset, TextSide from) {
  TextEditorLocation location(model);
  location.setCharOffset(offset, from);
  return location;
}

}  // namespace

InplaceImeHelper::InplaceImeHelper(InplaceSession& owner) : TransientObject(owner) { captureRange(); }

// With the caret in the middle of "abcd" both counts are 2. Once "xy" is composed there, they
// still enclose just "xy".
void InplaceImeHelper::captureRange() {
  const auto [start, end] = std::minmax(session.model->anchor(), session.model->active());
  charsBefore_ = start.charOffset(TextSide::Start);
  charsAfter_ = end.charOffset(TextSide::End);
  isOverSelection_ = start != end;
}

void InplaceImeHelper::update(DWORD changes) {
  // One message can bring a finished text and the start of the next, so the finished one goes in
  // first. captureRange then starts a new range at the selection, and later changes leave the
  // finished text alone.
  if (changes & GCS_RESULTSTR) {
    setCompositionText(readCompositionString(session.drawingView, GCS_RESULTSTR));
    compositionText_.clear();
    captureRange();
  }
  if (changes & GCS_COMPSTR)
    if (const std::wstring text = readCompositionString(session.drawingView, GCS_COMPSTR);
        text != compositionText_) {
      compositionText_ = text;
      setCompositionText(text);
    }
  if (changes & GCS_CURSORPOS) placeCandidateWindow();
  // The input method sends no flags when the composition was cancelled.
  if (changes == 0) removeUnfinished();
}

void InplaceImeHelper::removeUnfinished() {
  compositionText_.clear();
  setCompositionText(L"");
}

void InplaceImeHelper::setCompositionText(const std::wstring& text) {
  TextEditor& model = *session.model;
  // The user's selection is replaced only when the first text arrives, so a composition that ends
  // without any leaves it as it was.
  if (text.empty() && isOverSelection_) return;
  isOverSelection_ = false;
  const TextEditorLocation start = locationAt(model, charsBefore_, TextSide::Start);
  const TextEditorLocation end = locationAt(model, charsAfter_, TextSide::End);
  if (text.empty() && start == end) return;
  bool replacesField = false;
  if (start != end) {
    model.setSelectionRange(start, end);
    // Asked before the deletion, after which the field is gone.
    replacesField = hasSelectedField(model);
    model.deleteSelection();
  }
  insertPlainText(model, text);

  // There are three answers: none asks for a full commit, false ends the work here, and true goes
  // on without a commit.
  const auto redrawn = text.empty() || replacesField ? std::nullopt : session.keyboard.quickRedraw();
  if (redrawn == false) return;
  if (!redrawn) model.commitContents();
  // Looked up anew from the count behind the range, since the text has changed since start and end
  // were found.
  const TextEditorLocation behind = locationAt(model, charsAfter_, TextSide::End);
  model.setSelectionRange(behind, behind, SelectionNotice::Refresh);
  checkSpellingAroundCaret(session);
}

// The list of characters opens below the caret, but inside the view.
void InplaceImeHelper::placeCandidateWindow() const {
  const auto caret = caretLineAt(std::min(session.model->anchor(), session.model->active()));
  const auto pixel = caret ? session.display.textToScreen(caret->bottom) : std::nullopt;
  const InputContext context(session.drawingView);
  if (!pixel || !context.handle) return;
  RECT client;
  GetClientRect(session.drawingView, &client);
  CANDIDATEFORM place;
  place.dwStyle = CFS_CANDIDATEPOS;
  // Keeps a pixel from the edges. In a window too small for that, the upper bound is raised to the
  // lower one, as clamp needs them in order.
  place.ptCurrentPos = {std::clamp(pixel->x, client.left + 1, std::max(client.left + 1, client.right - 1)),
                        std::clamp(pixel->y, client.top + 1, std::max(client.top + 1, client.bottom - 1))};
  ImmSetCandidateWindow(context.handle, &place);
}

// Underlines the composed text, one stroke for each line that it touches. An empty range draws
// nothing.
void InplaceImeHelper::draw(KxGiViewportDraw& view) {
  const TextEditor& model = *session.model;
  if (session.transient->caretPhase == CaretPhase::Hidden || isOverSelection_) return;
  TextEditorLocation at = locationAt(model, charsBefore_, TextSide::Start);
  const TextEditorLocation end = locationAt(model, charsAfter_, TextSide::End);
  view.subEntityTraits().setColor(kColorByLayer);
  const double z = model.mtext()->location().z;
  while (at < end) {
    const TextEditorLine* line = at.getLine();
    const bool isLast = at.paragraph == end.paragraph && at.line == end.line;
    const TextEditorFragment* first = line ? line->fragmentAt(at.fragment) : nullptr;
    const TextEditorFragment* last = isLast && line ? line->fragmentAt(end.fragment) : nullptr;
    if (first) {
      // Where the range goes on to the next line, or ends behind the last character, the stroke
      // runs to the right edge of the last fragment.
      const double right = last ? last->x() : line->fragments.last()->x() + line->fragments.last()->advance();
      // A twentieth of the text height below the letters: a top of 10 and a height of 2 give 7.9.
      const double y = line->textTop() - 1.05 * line->textHeight();
      const KxGePoint3d ends[] = {{first->x(), y, z}, {right, y, z}};
      view.geometry().polyline(2, ends);
    }
    const bool isParagraphEnd = at.line + 1 >= at.getParagraph()->lines.count();
    at = isParagraphEnd ? TextEditorLocation(model, at.paragraph + 1)
                        : TextEditorLocation(model, at.paragraph, at.line + 1);
  }
}

// The cast holds only while this slot is given nothing but an InplaceImeHelper.
InplaceImeHelper* openComposition(const InplaceSession& session) {
  return session.transient
             ? static_cast<InplaceImeHelper*>(session.transient->drawable(InplaceSlot::Composition))
             : nullptr;
}

bool handleComposition(InplaceSession& session, const MSG& message) {
  InplaceImeHelper* composition = openComposition(session);
  if (message.message == WM_IME_ENDCOMPOSITION) {
    endComposition(session);
  } else if (message.message == WM_IME_COMPOSITION) {
    // Changes without an open composition are left to the caller.
    if (!composition) return false;
    composition->update(static_cast<DWORD>(message.lParam));
  } else if (!composition) {
    session.observers.enable(false);
    endFormatCopy(session);
    // Pushed before the helper exists, and so before the first composed character changes the
    // text.
    session.undoStack->push(InplaceUndo::InputMethod);
    session.transient->make<InplaceImeHelper>(InplaceSlot::Composition);
  }
  return true;
}

// Does nothing without an open composition. The unfinished text must go first, while the helper
// still knows its range, and the observers come back last, so they miss that removal.
void endComposition(InplaceSession& session) {
  InplaceImeHelper* composition = openComposition(session);
  if (!composition) return;
  composition->removeUnfinished();
  session.transient->setDrawable(InplaceSlot::Composition, nullptr);
  session.observers.enable(true);
}
