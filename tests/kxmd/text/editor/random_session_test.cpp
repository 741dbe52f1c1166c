#include <random>

#include "host/text/metrics.h"
#include "tests/kxmd/text/editor/inplace_test.h"
#include "text/editor/mouse_targets.h"
#include "text/editor/word_range.h"
#include "win/user_settings.h"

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
    moveTo(target == line ? from : placeOnLine(target, widthOf(line, from)), extends);
  }
  void click(int at) { moveTo(at, false); }
  void drag(int from, int to) {
    moveTo(from, false);
    moveTo(to, true);
  }

  void undo() {
    if (done == 0) return;
    if (done == steps.size()) steps.push_back({Redo, now});
    now = steps[--done].second;
  }
  void redo() {
    if (done + 1 < steps.size()) now = steps[++done].second;
  }

  int size() const { return static_cast<int>(now.text.size()); }
  int start() const { return std::min(now.anchor, now.active); }

  State now;
  bool isOverwriting = false;

 private:
  int end() const { return std::max(now.anchor, now.active); }
  int lineStart(int at) const {
    while (at > 0 && now.text[at - 1] != L'\n') --at;
    return at;
  }
  double widthOf(int from, int to) const {
    double width = 0;
    for (int i = from; i < to; ++i) width += characterBox(now.text[i]).advance;
    return width;
  }
  int placeOnLine(int line, double x) const {
    int at = line;
    while (at < size() && now.text[at] != L'\n' &&
           widthOf(line, at) + characterBox(now.text[at]).advance / 2 < x - 1e-6)
      ++at;
    return at;
  }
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
    drawing.view.surface.views.ofModel().setView({350, 150, 1}, {350, 150, 0}, KxGeVector3d::kYAxis, 300,
                                                 200);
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
    switch (random() % 20) {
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
      case 11:
        return plain.changeLine(true, shift, false), key + L"down";
      case 12:
        return plain.changeLine(false, shift, false), key + L"up";
      case 13:
        return plain.changeLine(shift, shift, true), key + (shift ? L"pagedown" : L"pageup");
      case 14:
        return useMouse(plain);
      default:
        // "%%" and a letter or a number would become a sign.
        const std::wstring_view before = std::wstring_view(plain.now.text).substr(0, plain.start());
        const std::wstring typed(1, L"ab \\%{};P1"[random() % (before.ends_with(L"%%") ? 8 : 10)]);
        return plain.type(typed), typed;
    }
  }
  static std::wstring moveToLineEnd(PlainEdit& plain, bool isForward, bool shift, bool whole) {
    plain.lineEnd(isForward, shift, whole);
    return std::wstring(L"!key ") + (shift ? L"shift+" : L"") + (whole ? L"ctrl+" : L"") +
           (isForward ? L"end" : L"home");
  }
  // Clicks at a character, or drags from one to another, when both can be seen.
  std::wstring useMouse(PlainEdit& plain) {
    const auto nearCaret = [&] {  // which is in view
      return std::clamp(plain.now.active + static_cast<int>(random() % 13) - 6, 0, plain.size());
    };
    const int from = nearCaret(), to = nearCaret();
    const auto first = pixelOf(from), last = pixelOf(to);
    if (!first || !last) return L"!wait 1";
    const bool isDrag = plain.now.anchor == plain.now.active;
    host.machine.clock.advance(10'000);  // no double click
    use(L"!press", *first);
    if (isDrag) {
      plain.drag(from, to);
      use(L"!move", *last);
    } else {
      plain.click(from);
    }
    use(L"!release", isDrag ? *last : *first);
    SetFocus(host.machine.windows.main);
    SetFocus(editor.session()->drawingView);
    return L"!wait 1";
  }
  void use(const wchar_t* verb, const POINT& at) {
    host.machine.input.take(Step::parse(text::format(L"%s %d %d", verb, at.x, at.y)));
    host.machine.pump.run();
  }
  // Left of the character's middle.
  std::optional<POINT> pixelOf(int character) const {
    const InplaceSession& session = *editor.session();
    TextEditorLocation place(*session.model);
    place.setCharOffset(character + 1, TextSide::Start);
    const TextEditorFragment& fragment = *place.getFragment();
    const TextEditorLine& line = *place.getLine();
    const auto pixel = session.display.textToScreen(
        {fragment.x() + fragment.advance() / 4, (line.textTop() + line.textBottom()) / 2, 0});
    CRect view;
    GetClientRect(session.drawingView, &view);
    if (!pixel || !view.PtInRect(*pixel)) return {};
    const KxGePoint3d at = session.display.screenToText(pixel->x, pixel->y);
    const bool isLeft = at.x > fragment.x() && at.x < fragment.x() + fragment.advance() * 0.45;
    const bool isText =
        session.model->isPointInColumns(at) && !rulerPartAt(session, at) && !edgeAt(session, at);
    return isLeft && isText ? pixel : std::nullopt;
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

// Also while the mouse is pressed, or letters are composed.
TEST_F(RandomSession, LeavesNothingBehindWhereverItEnds) {
  const GsView& view = drawing.view.surface.views.ofModel();
  const KxGePoint3d target = view.target();
  const UINT blinkTime = GetCaretBlinkTime();
  for (int round = 0; round < 20; ++round) {
    const KxDbObjectId id = addMText(L"some text\\Pon two lines");
    PlainEdit plain(L"some text\non two lines");
    int left = static_cast<int>(random() % 30);
    host.machine.user.more = [&]() -> std::optional<std::wstring> {
      if (left-- > 0) return next(plain);
      if (left == -2) return random() % 2 ? std::optional<std::wstring>(L"!esc") : std::nullopt;
      if (left < -2) return L"!click no";  // doesn't keep the changes
      const auto first = pixelOf(plain.now.active), last = pixelOf(plain.size() / 2);
      if (!first || !last || random() % 3 == 0) return L"!compose ni";
      use(L"!press", *first);
      if (random() % 2) use(L"!move", *last);
      return L"!wait 1";
    };
    const Ledger::Counts held = host.machine.ledger.counts();
    {
      const KxDbObjectPointer<KxDbMText> text(id, KxDb::kForWrite);
      editor.editMText(text.get(), true, false, false);
    }
    EXPECT_EQ(host.machine.ledger.heldSince(held), L"");
    EXPECT_EQ(GetCapture(), nullptr);
    EXPECT_EQ(GetCaretBlinkTime(), blinkTime);
    EXPECT_TRUE(view.target().isEqualTo(target, {1, 1}));
    EXPECT_EQ(KxDbObjectPointer<KxDbMText>(id)->visibility(), KxDb::kVisible);
  }
}

}  // namespace
