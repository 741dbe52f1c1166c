/*
 * Does random things to a text in the editor and to a simple list of letters side by side, and
 * expects both to agree. Each round changes the list first and queues the keys, clicks or service
 * calls that should have the same effect. The callback for user input hands these out one by one.
 * When the queue is empty, the real text, the selection and the panel are compared with the list,
 * and the next round is chosen. Undo and redo are followed with snapshots of the list, so a change
 * must be recorded exactly where the editor records one.
 */
#include <deque>

#include "dialogs/length_field.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/view/drawing_view.h"
#include "kxcore/units.h"
#include "platform/dialogs/template.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "tests/kxmd/text/editor/inplace_test.h"
#include "tests/support/random_numbers.h"
#include "text/commands/service/editor_service.h"
#include "text/editor/command_numbers.h"
#include "text/model/tolerance.h"
#include "text/view/panel.h"
#include "text/view/panel_buttons.h"

namespace {

// Counts rounds and not keys, as one round may queue many steps.
constexpr int kSteps = 400;

// Comparing with == is exact, also for the numbers. Letters read back from the editor are compared
// with isSameLetter instead, which allows for rounding.
struct Letter {
  wchar_t text = L'a';
  std::wstring font = L"Kestrel Sans";
  // Holds just the styles that are on. Switching one off has to erase its entry, because a stored
  // false would make two equal letters differ.
  std::map<int, bool> styles = {};  // by the buttons for them
  double height = 10;
  // 256 stands for a colour that isn't given by an index.
  int color = 256;
  std::map<int, double> numbers = {
      {PanelId::ObliqueEdit, 0}, {PanelId::TrackingEdit, 1}, {PanelId::WidthEdit, 1}};

  friend bool operator==(const Letter&, const Letter&) = default;
  friend std::ostream& operator<<(std::ostream& to, const Letter& letter) {
    return to << std::wstring(1, letter.text) << " " << letter.font << " " << letter.height << " "
              << letter.color << " " << testing::PrintToString(letter.styles)
              << testing::PrintToString(letter.numbers);
  }
};

// In the same order as the flags in letterOf, which are matched by position.
constexpr int kStyles[] = {PanelId::Bold, PanelId::Italic, PanelId::Underline, PanelId::Overline,
                           PanelId::Strikethrough};

// A text of two paragraphs as plain letters. Its user marks some of them and does something to them.
struct PlainText {
  std::vector<Letter> letters;  // with a line end between the paragraphs
  // 0 is no alignment of its own; 1 to 5 follow the buttons from the left one on.
  int alignments[2] = {0, 0};
  // Marked are the letters from start up to but not including end. If both are equal there is just
  // a caret.
  int start = 0;
  int end = 0;

  int size() const { return static_cast<int>(letters.size()); }
  int lineEnd() const {
    return static_cast<int>(std::ranges::find(letters, L'\n', &Letter::text) - letters.begin());
  }
  template <typename Change>
  void change(Change apply) {
    for (int i = start; i < end; ++i)
      if (letters[static_cast<std::size_t>(i)].text != L'\n') apply(letters[static_cast<std::size_t>(i)]);
  }
  template <typename Get>
  auto common(Get get) const {
    // Stays empty when the letters differ or none are marked, which is when the panel leaves a
    // field blank.
    std::optional<std::decay_t<decltype(get(letters[0]))>> value;
    for (int i = start; i < end; ++i) {
      const Letter& letter = letters[static_cast<std::size_t>(i)];
      if (letter.text == L'\n') continue;
      if (value && *value != get(letter)) return decltype(value)();
      value = get(letter);
    }
    return value;
  }
};

class RandomPanel : public InplaceTest {
 protected:
  RandomPanel() {
    host.variables.set(L"MTEXTTOOLBAR", short{1});
    // Automatic stacks and numbering would alter the text in ways that plain letters can't follow.
    InplaceOptions::setAutoStack(false);
    editor.options.numberingDisabled = true;
    // A fixed view of 600 by 400 around the point 300,200. The text is placed inside it so that
    // its letters can be reached with the mouse.
    drawing.view.surface.views.ofModel().setView({300, 200, 1}, {300, 200, 0}, KxGeVector3d::kYAxis, 600,
                                                 400);
  }
  // The service is reached through instance() and not owned by the fixture, so it has to be
  // removed here.
  ~RandomPanel() override { deleteTextEditorService(); }

  static Letter letterOf(const TextEditorFragment& fragment) {
    // The look of a line end is left at the defaults, since comparisons ignore it.
    if (fragment.endsParagraph()) return {.text = L'\n'};
    const TextEditorCharAttributes& look = *fragment.attributes();
    // Takes one character of the fragment, which fits the way read moves on place by place.
    Letter letter{.text = fragment.text().view()[0],
                  .font = std::wstring(look.font().view()),
                  .height = look.height(),
                  .color = look.color().isByACI() ? look.color().colorIndex() : 256};
    letter.numbers = {{PanelId::ObliqueEdit, look.oblique()},
                      {PanelId::TrackingEdit, look.tracking()},
                      {PanelId::WidthEdit, look.widthFactor()}};
    const bool on[] = {look.isBold(), look.isItalic(), look.isUnderline(), look.isOverline(),
                       look.isStrikethrough()};
    for (int i = 0; i < 5; ++i)
      if (on[i]) letter.styles[kStyles[i]] = true;
    return letter;
  }

  static PlainText read(const TextEditor& model) {
    PlainText text;
    for (TextEditorLocation at = model.startLocation();;) {
      text.letters.push_back(letterOf(*at.getFragment()));
      const TextEditorLocation next = at.next(LineEnds::Skip);
      // At the end of the text the next place is the same one again.
      if (next == at) break;
      at = next;
    }
    // The last entry is the end of the second paragraph, which the plain text leaves out.
    text.letters.pop_back();
    for (int i = 0; i < 2; ++i) text.alignments[i] = model.paragraphAt(i)->format.alignment;
    return text;
  }

  // Numbers are told apart as finely as contents write them.
  static bool isNear(double a, double b) { return std::abs(a - b) < 1e-4; }
  static bool isSameLetter(const Letter& a, const Letter& b) {
    if (a.text != b.text) return false;
    // Line ends match whatever look they have.
    if (a.text == L'\n') return true;
    return a.font == b.font && a.styles == b.styles && isNear(a.height, b.height) && a.color == b.color &&
           std::ranges::all_of(a.numbers,
                               [&](const auto& n) { return isNear(n.second, b.numbers.at(n.first)); });
  }

  // Contents keep six digits, so that a number in the middle may be rounded either way.
  static bool stands(const KxString& shown, double value, KxString (*write)(double)) {
    // With two decimals, 0.125 may be shown as 0.12 or 0.13. Writing the value a little lower and
    // a little higher gives both, and either is accepted.
    return shown == write(value - 1e-5) || shown == write(value + 1e-5);
  }
  static KxString shownIn(const CWnd& panel, int id) {
    CString text;
    CWnd::FromHandle(controlOf(panel.m_hWnd, id))->GetWindowText(text);
    return KxString(text);
  }
  static CToolBar* barWith(const CWnd& panel, int id) {
    // Valid just for controls that sit directly in one of the panel's toolbars, as the cast isn't
    // checked.
    return static_cast<CToolBar*>(CWnd::FromHandle(GetParent(controlOf(panel.m_hWnd, id))));
  }

  // Of marked text all controls.
  void check(const InplaceSession& session) {
    const PlainText now = read(*session.model);
    // Has to come first, because the loop below goes through both lists with one index.
    ASSERT_EQ(now.letters.size(), plain.letters.size()) << last;
    for (int i = 0; i < plain.size(); ++i)
      ASSERT_TRUE(
          isSameLetter(now.letters[static_cast<std::size_t>(i)], plain.letters[static_cast<std::size_t>(i)]))
          << i << ": " << now.letters[static_cast<std::size_t>(i)] << " instead of "
          << plain.letters[static_cast<std::size_t>(i)] << " after " << last << " in "
          << testing::PrintToString(session.model->mtext()->contents());
    for (int i = 0; i < 2; ++i) ASSERT_EQ(now.alignments[i], plain.alignments[i]) << last;
    // The active end lies before the anchor when the marking was made backwards.
    const auto [start, end] = std::minmax({session.model->anchorOffset(), session.model->activeOffset()});
    // Places in the editor count from 1, so the first letter, 0 in the list, has offset 1.
    ASSERT_EQ(start, plain.start + 1) << last;
    ASSERT_EQ(end, plain.end + 1) << last;
    if (plain.start == plain.end) return;

    const InplacePanel& panel = *session.panel;
    const CToolBar* upper = barWith(panel, PanelId::Font);
    const CToolBar* lower = barWith(panel, PanelId::WidthEdit);
    const auto isChecked = [&](int id) {
      // The buttons are spread over two toolbars, and the caller needn't know which one has the
      // id.
      return upper->IsButtonChecked(static_cast<UINT>(id)) || lower->IsButtonChecked(static_cast<UINT>(id));
    };
    const auto font = plain.common([](const Letter& letter) { return letter.font; });
    ASSERT_EQ(shownIn(panel, PanelId::Font), font ? font->c_str() : L"") << last;
    for (const int id : kStyles) {
      const auto on = plain.common([&](const Letter& letter) { return letter.styles.contains(id); });
      const bool needsFont = id == PanelId::Bold || id == PanelId::Italic;
      // Bold and italic depend on the font, so they are shown as off when the fonts differ, even
      // if all marked letters have them.
      ASSERT_EQ(isChecked(id), on.value_or(false) && (font || !needsFont)) << id << last;
    }
    // Height and colour are those of the first marked letter, even when others differ. The font
    // and the numbers go blank in that case.
    const Letter& first = plain.letters[static_cast<std::size_t>(plain.start)];
    ASSERT_TRUE(stands(shownIn(panel, PanelId::Height), first.height, shownLength)) << last;
    ASSERT_EQ(shownIn(panel, PanelId::Color), first.color == 256 ? L"随层" : kColors[first.color - 1])
        << last;
    for (const int id : {PanelId::ObliqueEdit, PanelId::TrackingEdit, PanelId::WidthEdit}) {
      const auto value = plain.common([&](const Letter& letter) { return letter.numbers.at(id); });
      const KxString shown = shownIn(panel, id);
      ASSERT_TRUE(value ? stands(shown, *value, formatPanelValue) : shown.isEmpty()) << shown << id << last;
    }
    // The comparison gives 0 or 1, which is the paragraph that the marking lies in.
    const int alignment = plain.alignments[plain.start > plain.lineEnd()];
    for (int i = 1; i <= 5; ++i) ASSERT_EQ(isChecked(PanelId::Left + i - 1), alignment == i) << last;
    ASSERT_EQ((upper->GetState(PanelId::Undo) & TBSTATE_ENABLED) != 0, done > 0) << last;
    // The first undo also stores the state it leaves, so redo needs more than one entry past done.
    // After two changes there are 2 states with done 2. One undo makes that 3 and 1, and redo is
    // possible. Redoing gives 3 and 2, and it no longer is.
    ASSERT_EQ((upper->GetState(PanelId::Redo) & TBSTATE_ENABLED) != 0, states.size() > done + 1) << last;
  }

  // Does a random thing to the plain text, and puts down what the user does for the same.
  void next(InplaceSession& session) {
    // Two rounds in three just mark something else. This is also forced after typing, which leaves
    // a caret, because the other actions need marked letters.
    if (random(3) || plain.start == plain.end) return mark(session);
    switch (random(13)) {
      case 0:
        return type();
      case 1:
      case 2:
        return setStyle();
      case 3:
        return setFont();
      case 4:
      case 5:
        return setHeight();
      case 6:
        return setColor();
      case 7:
      case 8:
        return setNumber(session);
      case 9:
        return align(session);
      case 10:
        return changeCase(session);
      case 11:
        return random(2) ? undo() : redo();
      default:
        return visitFields();
    }
  }

  PlainText plain;
  // String steps point into lines_, so those strings have to stay as long as the queue may use
  // them.
  std::deque<EditStep> steps;
  // What the user did in this round, for the messages of failed checks.
  std::string last;

 private:
  static constexpr const wchar_t* kColors[] = {L"红", L"黄", L"绿", L"青", L"蓝"};

  void user(const std::wstring& step) {
    // A deque doesn't move its strings as it grows, which keeps the pointers in earlier steps
    // good.
    lines_.push_back(step);
    steps.emplace_back(lines_.back().c_str());
    last += " " + testing::PrintToString(step);
  }
  void serve(const std::function<void(IKxTextEditorService&)>& order) {
    // The order is carried out later, in its turn among the keys, so it must hold its values by
    // copy and no references to locals of the caller.
    steps.emplace_back([order](InplaceSession&) { order(KxTextEditorService::instance()); });
    last += " (service)";
  }
  // From the menu over the marked text.
  void chooseInMenu(const InplaceSession& session, unsigned command) {
    // Taken from the editor's present layout. Callers may already have changed the plain letters,
    // but the queued steps haven't run yet.
    const POINT at = pixelOf(session, plain.start, false);
    user(text::format(L"!rpress %d %d", at.x, at.y));
    user(text::format(L"!click %d", command));
  }
  // One of the two ways.
  void either(const std::wstring& step, const std::function<void(IKxTextEditorService&)>& order) {
    random(2) ? user(step) : serve(order);
  }

  // Within one line, with the mouse or the keys.
  void mark(InplaceSession& session) {
    const int lineEnd = plain.lineEnd(), line = random(2);
    // For "some text" and "on two lines" the line end is at 9, so the lines cover 0 to 8 and 10 to
    // 21. Neither line gets empty, because typing puts in at least one letter for those it
    // replaces. An empty line would make random divide by zero.
    const int first = line ? lineEnd + 1 : 0, end = line ? plain.size() : lineEnd;
    plain.start = first + random(end - first);
    // At least one letter is marked and at most the rest of the line.
    plain.end = plain.start + 1 + random(end - plain.start);
    user(L"!key ctrl+home");  // a press on marked text would take it along
    if (random(2)) {
      const POINT from = pixelOf(session, plain.start, false), to = pixelOf(session, plain.end - 1, true);
      user(L"!wait 1000");  // no double click
      user(text::format(L"!drag %d %d %d %d", from.x, from.y, to.x, to.y));
      return;
    }
    // The line end counts as one place, so ten presses reach the start of the second line at 10.
    for (int i = 0; i < plain.start; ++i) user(L"!key right");
    for (int i = plain.start; i < plain.end; ++i) user(L"!key shift+right");
  }
  // Near an edge of a letter.
  static POINT pixelOf(const InplaceSession& session, int letter, bool atEnd) {
    TextEditorLocation place(*session.model);
    place.setCharOffset(letter + 1, TextSide::Start);
    const TextEditorFragment& fragment = *place.getFragment();
    const TextEditorLine& line = *place.getLine();
    // 15 or 85 percent of the letter's width is inside the letter but clearly nearer to the wanted
    // edge, so rounding to pixels can't easily pick its other side.
    return session.display
        .textToScreen({fragment.x() + fragment.advance() * (atEnd ? 0.85 : 0.15),
                       (line.textTop() + line.textBottom()) / 2,
                       session.model->columns().column(0)->frame.origin.z})
        .value_or(POINT());
  }

  // Redo marks the state that undo stores for the way back. Typing is told apart because typing in
  // a row counts as one change.
  enum Action { Redo, Typing, Other };
  // To be called before the plain text is changed, as it stores the state to return to.
  void push(Action action = Other) {
    // Typing straight after typing adds no state, even when other letters were marked in between.
    // After an undo it does, since states then reach past done.
    if (states.size() == done && done > 0 && action == Typing && states.back().first == Typing) return;
    // Drops what could have been redone, then adds the new state, so that afterwards there are
    // exactly done states.
    states.resize(done++);
    states.emplace_back(action, plain);
  }
  void undo() {
    if (done == 0) return;
    either(L"!click 4007", [](auto& s) { s.undo(); });
    // Just the first undo in a row finds no later state, and has to keep the present one for redo.
    if (done == states.size()) states.emplace_back(Redo, plain);
    // Start and end are part of the state, so the marking is expected to come back with the
    // letters.
    plain = states[--done].second;
  }
  void redo() {
    if (done + 1 >= states.size()) return;
    either(L"!key ctrl+y", [](auto& s) { s.redo(); });
    plain = states[++done].second;
  }

  void type() {
    push(Typing);
    // All new letters take the look of the first one they replace.
    const Letter like = plain.letters[static_cast<std::size_t>(plain.start)];
    const auto at =
        plain.letters.erase(plain.letters.begin() + plain.start, plain.letters.begin() + plain.end);
    std::wstring typed;
    // Counted after the marked letters are gone. At most 30 + 4 = 34 entries can result, and from
    // 31 on the single new letter can't outnumber those removed, so the text stays short enough
    // for its two lines.
    const int count = plain.size() > 30 ? 1 : 1 + random(4);
    for (int i = 0; i < count; ++i) typed += L"abcxyz"[random(6)];
    std::vector<Letter> letters(typed.size(), like);
    for (std::size_t i = 0; i < typed.size(); ++i) letters[i].text = typed[i];
    plain.letters.insert(at, letters.begin(), letters.end());
    // Typing leaves a caret behind the new letters and nothing marked.
    plain.start = plain.end = plain.start + count;
    user(L"!type " + typed);
  }

  void setStyle() {
    const int id = kStyles[random(5)];
    const bool needsFont = id == PanelId::Bold || id == PanelId::Italic;
    const auto present = plain.common([&](const Letter& letter) { return letter.styles.contains(id); });
    const bool hasFont = plain.common([](const Letter& letter) { return letter.font; }).has_value();
    // The click turns a style off only if its button was shown as pressed. Bold letters in
    // different fonts show it as off, so the click sets bold on all of them again.
    const bool on = !(present.value_or(false) && (hasFont || !needsFont));
    push();
    plain.change(
        [&](Letter& letter) { on ? void(letter.styles[id] = true) : void(letter.styles.erase(id)); });
    // A click toggles but the service is told the wanted state, so both must come from the same
    // value.
    either(text::format(L"!click %d", id), [=](IKxTextEditorService& s) {
      if (id == PanelId::Bold) s.setBold(on);
      if (id == PanelId::Italic) s.setItalic(on);
      if (id == PanelId::Underline) s.setUnderline(on);
      if (id == PanelId::Overline) s.setOverline(on);
      if (id == PanelId::Strikethrough) s.setStrikethrough(on);
    });
  }

  void setFont() {
    const std::wstring font = random(2) ? L"ISOCPEUR" : L"Kestrel Sans";
    // Choosing the font that all marked letters have already would add no change to undo. Mixed
    // fonts compare as different and go on.
    if (plain.common([](const Letter& letter) { return letter.font; }) == font) return;
    push();
    plain.change([&](Letter& letter) { letter.font = font; });
    either(L"!set 4001 " + font, [=](auto& s) { s.setFont(font); });
  }

  // What is shown already stands for the exact height.
  void setHeight() {
    constexpr double kHeights[] = {6.13, 10, 12.3456, 14.7};
    const double wanted = kHeights[random(4)];
    const bool isServed = random(3) == 0;
    // Either as the field would show it, maybe rounded, or with four decimals.
    const KxString typed = isServed    ? KxString()
                           : random(2) ? shownLength(wanted)
                                       : text::format(L"%.4f", wanted);
    double height = wanted;
    // Read before the entry is queued, because the entry itself can add to the list.
    const KxArray<KxString> listed = editor.session()->panel->heightList();
    // Contents keep six digits of a height, and setting the others again is a change too.
    const PlainText now = read(*editor.session()->model);
    // The height is what the typed text says: 12.3456 typed as 12 sets 12.
    if (!isServed) kxdbDisToF(typed, -1, &height);
    // An entry equal to the shown text means the exact height of the first marked letter. If that
    // is 12.3456 and shown as 12, typing 12 gives 12.3456 to all marked letters.
    if (!isServed && typed == shownIn(*editor.session()->panel, PanelId::Height))
      height = now.letters[static_cast<std::size_t>(plain.start)].height;
    const auto has = [&](const Letter& letter) { return isSame(letter.height, height); };
    // Asks the real heights and not the plain ones, so that an undo state is added exactly when a
    // letter would change.
    if (!std::all_of(now.letters.begin() + plain.start, now.letters.begin() + plain.end, has)) push();
    plain.change([&](Letter& letter) { letter.height = height; });
    if (isServed) return serve([=](auto& s) { s.setTextHeight(wanted); });
    user(L"!set 4002 " + std::wstring(typed.view()));
    // A listed height counts as chosen from the list. Anything else needs a key to finish the
    // entry.
    if (!listed.contains(typed)) user(random(2) ? L"!key esc" : L"!key enter");
  }

  void setColor() {
    const int index = 1 + random(5);
    // Recorded even if the letters have this colour already.
    push();
    plain.change([&](Letter& letter) { letter.color = index; });
    either(text::format(L"!set 4010 %s", kColors[index - 1]), [=](auto& s) {
      KxCmColor color;
      color.setColorIndex(static_cast<std::uint16_t>(index));
      s.setColor(color);
    });
  }

  void setNumber(const InplaceSession& session) {
    const struct {
      int id;
      double values[3];
      int spin;
      // Spins count in parts of one unit: whole degrees for the slant, hundredths for tracking and
      // tenths for width. One click moves by once, so tracking changes by 5 / 100 = 0.05.
      int steps;
      int once;
      // The count a spin starts from when the marked letters differ, 100 / 100 = 1 for tracking.
      int mixed;
      double least;
      double most;
    } kinds[] = {{PanelId::ObliqueEdit, {-12.4, 0, 30.26}, PanelId::ObliqueSpin, 1, 1, 0, -85, 85},
                 {PanelId::TrackingEdit, {0.8, 1, 1.3333}, PanelId::TrackingSpin, 100, 5, 100, 0.75, 4},
                 {PanelId::WidthEdit, {0.8, 1, 1.2346}, PanelId::WidthSpin, 10, 1, 10, 0.1, 10}};
    const auto& kind = kinds[random(3)];
    const auto present = plain.common([&](const Letter& letter) { return letter.numbers.at(kind.id); });
    const auto set = [&](double value) {
      // A value that all marked letters have already adds no undo state.
      if (present && isNear(*present, value)) return;
      push();
      plain.change([&](Letter& letter) { letter.numbers[kind.id] = value; });
    };
    if (random(3) == 0) {
      const bool isUp = random(2);
      // Rounds to a whole count first. Tracking of 1.3333 gives 133, and one click up makes it
      // 138, which is 1.38. The slant is cut off towards zero instead, so 30.26 goes from 30 to 31
      // and -12.4 from -12 to -13 on a click down.
      const int at =
          !present ? kind.mixed : static_cast<int>(*present * kind.steps + (kind.steps > 1 ? 0.5 : 0));
      const int to = at + (isUp ? kind.once : -kind.once);
      set(std::clamp(static_cast<double>(to) / kind.steps, kind.least, kind.most));
      return user(text::format(L"!click %d %s", kind.spin, isUp ? L"up" : L"down"));
    }
    const std::wstring typed = text::format(L"%.4f", kind.values[random(3)]);
    // Typing what the field shows already leaves the exact values alone, so the plain text changes
    // only for a different entry.
    if (!(shownIn(*session.panel, kind.id) == typed.c_str())) set(std::wcstod(typed.c_str(), nullptr));
    user(text::format(L"!set %d %s", kind.id, typed));
    user(L"!key enter");
  }

  void changeCase(const InplaceSession& session) {
    const bool isUpper = random(2);
    // Counts as a change even when all letters have that case already.
    push();
    plain.change([&](Letter& letter) {
      letter.text = isUpper ? text::toUpper(letter.text) : text::toLower(letter.text);
    });
    if (random(2)) return chooseInMenu(session, isUpper ? TextCommand::UpperCase : TextCommand::LowerCase);
    serve([=](auto& s) { isUpper ? s.toUpperCase() : s.toLowerCase(); });
  }

  void align(const InplaceSession& session) {
    const int alignment = 1 + random(5);
    int& present = plain.alignments[plain.start > plain.lineEnd()];
    // The state is stored before present is written, as present refers into the plain text itself.
    if (present != alignment) push();
    present = alignment;
    if (random(3) == 0)
      return chooseInMenu(session, TextCommand::AlignLeft + static_cast<unsigned>(alignment - 1));
    either(text::format(L"!click %d", PanelId::Left + alignment - 1),
           [=](auto& s) { s.setParagraphAlignment(alignment); });
  }

  void visitFields() {
    user(L"!focus 4002");
    // None to five moves between fields. The plain text isn't touched, so the next check fails if
    // a visit alone changes something.
    for (int i = random(6); i > 0; --i) user(random(3) ? L"!key tab" : L"!key shift+tab");
    user(L"!key esc");
  }

  // Gives 0 up to end - 1, and end must be above 0.
  int random(int end) { return static_cast<int>((numbers_() >> 8) % static_cast<unsigned>(end)); }

  std::deque<std::wstring> lines_;
  // The first done entries are the states before each change that can be undone. Later ones are
  // there for redo.
  std::vector<std::pair<Action, PlainText>> states;
  std::size_t done = 0;
  RandomNumbers numbers_;
};

TEST_F(RandomPanel, ShowsAndSetsWhatEachCharacterHas) {
  const KxDbObjectId id = addMText(L"{\\fKestrel Sans|b0|i0|c0|p34;some text\\Pon two lines}");
  KxDbObjectPointer<KxDbMText>(id, KxDb::kForWrite)->setLocation({100, 120, 0});
  int left = kSteps;
  // Called whenever the editor wants more from the user. String steps are returned one at a time,
  // while lambdas are run here at once and the loop goes on.
  host.machine.user.more = [&]() -> std::optional<std::wstring> {
    while (editor.session()) {
      if (!steps.empty()) {
        // Copied, because removing it from the queue destroys the original.
        const EditStep step = steps.front();
        steps.pop_front();
        if (const auto* line = std::get_if<const wchar_t*>(&step)) return *line;
        std::get<Look>(step)(*editor.session());
        continue;
      }
      // The starting text comes from the editor once. From then on the plain text is changed by
      // the actions alone.
      if (left == kSteps) plain = read(*editor.session()->model);
      check(*editor.session());
      // A failed assertion in check returns from check only, so it has to be asked for here. The
      // count is tested after the comparison, so the last of the 400 actions is checked too.
      if (HasFatalFailure() || --left < 0) break;
      // The precision changes every 50 rounds, from 2 at 350 left down to 0 at 250, then 4 at 200.
      // The panel is told right away, since the next action may go by what its fields show.
      if (left % 50 == 0) host.variables.set(L"LUPREC", static_cast<short>(left / 50 % 5));
      if (left % 50 == 0) editor.session()->notifyObservers(kEverythingChanged);
      last.clear();
      next(*editor.session());
    }
    return std::nullopt;
  };
  const KxDbObjectPointer<KxDbMText> text(id, KxDb::kForWrite);
  editor.editMText(text.get(), true, false, false);
  // The callback refers to locals of this test and has to go before they do.
  host.machine.user.more = nullptr;
}

}  // namespace
