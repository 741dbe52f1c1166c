/*
 * Keeps a text as one string with an anchor and a caret and works on it by the simplest rules, so
 * that an editor's result, read with stateOf(), can be compared with it. Editing methods first
 * push the state into the history, then widen the selection over what is to go, and last call
 * replace(), which leaves the caret behind the new letters. Moves go through moveTo(), which ends
 * the run of equal keys, so that typing after a move is an undo step of its own.
 */
#pragma once

#include <algorithm>
#include <cmath>
#include <string>
#include <vector>

#include "host/text/metrics.h"
#include "strings/characters.h"
#include "tests/kxmd/text/editor/plain_history.h"
#include "text/editor/word_range.h"
#include "text/model/text_editor.h"

// A text as a plain string with two offsets and the states before each step, worked on as the user expects.
class PlainEdit {
 public:
  struct State {
    std::wstring text;
    int anchor = 0;
    int active = 0;

    friend bool operator==(const State&, const State&) = default;
    friend std::ostream& operator<<(std::ostream& to, const State& state) {
      return to << text::toUtf8(state.text) << " " << state.anchor << " " << state.active;
    }
  };
  using Action = PlainAction;
  using enum PlainAction;

  explicit PlainEdit(std::wstring text) : now{std::move(text)} {}

  void type(std::wstring_view typed, Action action = Typing) {
    push(action);
    const bool isKept = typed == L"\n" || typed[0] == kHardBlank;
    // Overwriting selects the letter behind the caret and lets replace() swap it: x typed at 1 in
    // "abc" gives "axc". Line ends aren't overwritten, and neither a typed line end nor a hard
    // blank overwrites anything.
    if (isOverwriting && action == Typing && !isKept && start() == end() && end() < size() &&
        now.text[start()] != L'\n')
      ++now.active;
    replace(typed);
  }
  void backspace() {
    if (start() == end() && start() == 0) return;
    // Saved ahead of the caret's step back, so that undo also returns the caret to where the key
    // was pressed.
    push(Backspace);
    if (start() == end()) --now.active;
    replace(L"");
  }
  void remove() {
    if (start() == end() && end() == size()) return;
    push(Delete);
    if (start() == end()) ++now.active;
    replace(L"");
  }
  // With a selection the key takes its format away.
  void removeWord() {
    if (start() != end()) return push(Other);
    const int word = wordEnd();
    // On a line end or a hard blank there is no word, and one character goes instead.
    if (word == start()) return remove();
    push(Other);
    now.active = word;
    replace(L"");
  }

  // An input method shows in the text what is composed, in the place of the selection.
  void compose(std::wstring_view letters, bool isEnd) {
    // The letters composed so far stand right before the caret and are selected to be replaced:
    // "k" is taken back when "ka" comes. Only the first call pushes a state, so a whole
    // composition is undone at once.
    if (isComposing)
      now.anchor = now.active - composed;
    else
      push(Other);
    replace(letters);
    composed = static_cast<int>(letters.size());
    isComposing = !isEnd;
  }

  void step(int by, bool extends, bool byWord) {
    // Without shift a selection just collapses to the side the key points to.
    if (start() != end() && !extends) return moveTo(by < 0 ? start() : end(), false);
    int at = std::clamp(now.active + by, 0, size());
    while (byWord && at > 0 && !isWordStop(at)) at += by;
    moveTo(at, extends);
  }
  void lineEnd(bool isForward, bool extends, bool whole) {
    int at = start() == end() || extends ? now.active : isForward ? end() : start();
    if (whole)
      at = isForward ? size() : 0;
    else if (isForward)
      while (at < size() && now.text[at] != L'\n') ++at;
    else
      while (at > 0 && now.text[at - 1] != L'\n') --at;
    moveTo(at, extends);
  }
  // To the character nearest below or above, or on the first or last line.
  void changeLine(bool isDown, bool extends, bool whole) {
    const int from = extends ? now.active : isDown && !whole ? end() : start();
    const int line = lineStart(from);
    int target = line;
    if (whole)
      target = isDown ? lineStart(size()) : 0;
    else if (!isDown)
      target = line > 0 ? lineStart(line - 1) : line;
    else if (const std::size_t lineEnd = now.text.find(L'\n', from); lineEnd != now.text.npos)
      target = static_cast<int>(lineEnd) + 1;
    // On the first or last line the caret stays where it is. Otherwise it keeps its distance from
    // the line's start, measured in widths and not in letters.
    moveTo(target == line ? from : placeOnLine(target, widthOf(line, from)), extends);
  }
  void click(int at) { moveTo(at, false); }
  void drag(int from, int to) {
    moveTo(from, false);
    moveTo(to, true);
  }

  // A step that changes no character.
  void changeLook() { push(Other); }

  void undo() { history.undo(now); }
  void redo() { history.redo(now); }

  int size() const { return static_cast<int>(now.text.size()); }
  int start() const { return std::min(now.anchor, now.active); }

  State now;
  bool isOverwriting = false;
  bool isComposing = false;

 private:
  static bool isBlank(wchar_t c) { return c == L' ' || c == L'\t' || c == kHardBlank; }
  bool isWordStop(int at) const {
    if (at == size() || now.text[at] == L'\n') return true;
    // A word stop is the first letter behind blanks or a line's start. In "ab  cd" the stops are
    // 0, 4 and the end at 6.
    return !isBlank(now.text[at]) && (at == 0 || now.text[at - 1] == L'\n' || isBlank(now.text[at - 1]));
  }
  // With the blanks behind it.
  int wordEnd() const {
    int at = start();
    const auto is = [&](wchar_t c) { return at < size() && now.text[at] == c; };
    const auto isInWord = [&] {
      return at < size() && !is(L' ') && !is(L'\n') && !is(kHardBlank) &&
             charClass(now.text[at]) == charClass(now.text[start()]);
    };
    while (isInWord()) ++at;
    while (is(L' ')) ++at;
    return at;
  }
  int end() const { return std::max(now.anchor, now.active); }
  int lineStart(int at) const {
    while (at > 0 && now.text[at - 1] != L'\n') --at;
    return at;
  }
  double widthOf(int from, int to) const {
    double width = 0;
    for (int i = from; i < to; ++i) {
      const wchar_t c = now.text[i];
      // A tab goes to the next multiple of the distance: from 5 to 8, and from 4 also to 8. The
      // small addend keeps a sum that falls just short of 4 from stopping at 4.
      width = c == L'\t' ? (std::floor(width / kTabDistance + 1e-9) + 1) * kTabDistance
                         : width + characterBox(c == kHardBlank ? L' ' : c).advance;
    }
    return width;
  }
  int placeOnLine(int line, double x) const {
    int at = line;
    // Passes a letter as long as its middle lies left of x. With letters of width 1, an x of 1.4
    // ends at offset 1, since the second middle is at 1.5.
    while (at < size() && now.text[at] != L'\n' && (widthOf(line, at) + widthOf(line, at + 1)) / 2 < x - 1e-6)
      ++at;
    return at;
  }
  void moveTo(int at, bool extends) {
    history.endRun();
    now.active = at;
    if (!extends) now.anchor = at;
  }
  void replace(std::wstring_view by) {
    const int from = start();
    now.text.replace(from, end() - from, by);
    now.anchor = now.active = from + static_cast<int>(by.size());
  }
  void push(Action action) { history.push(action, now); }

  static constexpr double kTabDistance = 4;  // in text heights
  static constexpr wchar_t kHardBlank = 0x3000;

  PlainHistory<State> history;
  int composed = 0;  // letters before the caret
};

// The same of a text under edit.
inline PlainEdit::State stateOf(const TextEditor& model) {
  // The model's offsets are one higher than those of the plain string.
  PlainEdit::State state{L"", model.anchorOffset() - 1, model.activeOffset() - 1};
  for (const auto& paragraph : model.paragraphs())
    for (const auto& line : paragraph->lines)
      for (const auto& fragment : line->fragments)
        state.text += fragmentPlainText(fragment.get(), true).view();
  state.text.pop_back();  // the last paragraph's end mark
  return state;
}
