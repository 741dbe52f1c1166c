#include <random>

#include "tests/kxmd/text/editor/inplace_test.h"
#include "text/editor/word_range.h"

namespace {

// A text as a plain string with two offsets and the states before each step, worked on as the user expects.
class PlainEdit {
 public:
  struct State {
    std::wstring text;
    int anchor = 0;
    int active = 0;

    friend bool operator==(const State&, const State&) = default;
  };
  enum Action { Redo, Typing, Backspace, Delete, Other };

  explicit PlainEdit(std::wstring text) : now{std::move(text)} {}

  void type(std::wstring_view typed, Action action = Typing) {
    push(action);
    if (isOverwriting && action == Typing && typed != L"\n" && start() == end() && end() < size() &&
        now.text[start()] != L'\n')
      ++now.active;
    replace(typed);
  }
  void backspace() {
    if (start() == end() && start() == 0) return;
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

  void step(int by, bool extends) {
    if (start() != end() && !extends) return moveTo(by < 0 ? start() : end(), false);
    moveTo(std::clamp(now.active + by, 0, size()), extends);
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
  void selectAll() {
    now.anchor = 0;
    now.active = size();
  }

  void undo() {
    if (done == 0) return;
    if (done == steps.size()) steps.push_back({Redo, now});
    now = steps[--done].second;
  }
  void redo() {
    if (done + 1 < steps.size()) now = steps[++done].second;
  }

  State now;
  bool isOverwriting = false;

 private:
  int size() const { return static_cast<int>(now.text.size()); }
  int start() const { return std::min(now.anchor, now.active); }
  int end() const { return std::max(now.anchor, now.active); }
  void moveTo(int at, bool extends) {
    now.active = at;
    if (!extends) now.anchor = at;
  }
  void replace(std::wstring_view by) {
    const int from = start();
    now.text.replace(from, end() - from, by);
    moveTo(from + static_cast<int>(by.size()), false);
  }
  void push(Action action) {
    if (steps.size() == done && done > 0 && action != Other && steps.back().first == action) return;
    steps.resize(done++);
    steps.push_back({action, now});
  }

  std::vector<std::pair<Action, State>> steps;
  std::size_t done = 0;
};

class RandomSession : public InplaceTest {
 protected:
  RandomSession() {
    editor.options.autoStack = false;
    editor.options.numberingDisabled = true;
  }

  static PlainEdit::State stateOf(const TextEditor& model) {
    PlainEdit::State state{L"", model.anchorOffset() - 1, model.activeOffset() - 1};
    for (const auto& paragraph : model.paragraphs())
      for (const auto& line : paragraph->lines)
        for (const auto& fragment : line->fragments)
          state.text += fragmentPlainText(fragment.get(), true).view();
    state.text.pop_back();  // the last paragraph's end mark
    return state;
  }

  // Does a random thing to the plain text, and answers the step with which the user does the same.
  std::wstring next(PlainEdit& plain) {
    const bool shift = random() % 3 == 0;
    const std::wstring key = shift ? L"!key shift+" : L"!key ";
    switch (random() % 16) {
      case 0:
        return plain.backspace(), L"!key backspace";
      case 1:
        return plain.remove(), L"!key delete";
      case 2:
      case 3:
        return plain.step(-1, shift), key + L"left";
      case 4:
        return plain.step(1, shift), key + L"right";
      case 5:
        return moveToLineEnd(plain, random() % 2, shift, random() % 3 == 0);
      case 6:
        return plain.undo(), L"!key ctrl+z";
      case 7:
        return plain.redo(), L"!key ctrl+y";
      case 8:
        return plain.type(L"\n"), L"!key enter";
      case 9:
        return plain.isOverwriting = !plain.isOverwriting, L"!key insert";
      case 10:
        return plain.type(L"{\\", PlainEdit::Other), L"!accept {\\";
      default:
        const std::wstring typed(1, L"ab \\%{}P1;"[random() % 10]);
        return plain.type(typed), typed;
    }
  }
  static std::wstring moveToLineEnd(PlainEdit& plain, bool isForward, bool shift, bool whole) {
    plain.lineEnd(isForward, shift, whole);
    return std::wstring(L"!key ") + (shift ? L"shift+" : L"") + (whole ? L"ctrl+" : L"") +
           (isForward ? L"end" : L"home");
  }
  unsigned random() { return static_cast<unsigned>(numbers() >> 8); }

  std::mt19937 numbers;
};

TEST_F(RandomSession, KeepsTextCaretAndSelection) {
  const KxDbObjectId id = addMText(L"some text\\Pon two lines");
  PlainEdit plain(L"some text\non two lines");
  std::vector<std::wstring> lastSteps;
  int left = 3000;
  host.machine.user.more = [&]() -> std::optional<std::wstring> {
    const PlainEdit::State state = stateOf(*editor.session()->model);
    if (state != plain.now) {
      ADD_FAILURE() << state.text << L" " << state.anchor << " " << state.active << "\ninstead of "
                    << plain.now.text << L" " << plain.now.anchor << " " << plain.now.active << "\nafter "
                    << testing::PrintToString(lastSteps);
      return std::nullopt;
    }
    if (--left == 0) return std::nullopt;
    lastSteps.push_back(next(plain));
    if (lastSteps.size() > 12) lastSteps.erase(lastSteps.begin());
    return lastSteps.back();
  };
  const KxDbObjectPointer<KxDbMText> text(id, KxDb::kForWrite);
  editor.editMText(text.get(), true, false, false);
  const auto model = editor.createTextModel(*text);
  EXPECT_EQ(stateOf(*model).text, plain.now.text);
}

}  // namespace
