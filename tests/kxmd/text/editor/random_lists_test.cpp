/*
 * Makes random edits to numbered clauses and checks the editor's words, labels and selection
 * against PlainLists, a second account of the same text. The editor asks the hook in the test for
 * each step. The hook hands out queued steps first, then the arrow keys that bring the caret to
 * its goals; when both are used up, it compares the two texts and lets act choose the next edit.
 * An act changes the plain text and either queues keys or works on the session at once. Each text
 * is opened up to three times, so what one edit stored is what the next reads.
 */
#include <deque>

#include "access/clipboard_access.h"
#include "host/kxcore/documents.h"
#include "platform/machine/clipboard.h"
#include "platform/machine/clock.h"
#include "platform/machine/files.h"
#include "platform/machine/pump.h"
#include "platform/machine/windows.h"
#include "platform/strings/utf16_bytes.h"
#include "platform/user/input.h"
#include "tests/kxmd/text/editor/inplace_test.h"
#include "tests/kxmd/text/editor/plain_lists.h"
#include "tests/support/random_numbers.h"
#include "text/editor/command_numbers.h"
#include "text/editor/input/mouse_targets.h"
#include "win/clipboard_formats.h"

namespace {

using Place = PlainLists::Place;

// Clauses with numbers, written, moved and copied all day.
class RandomLists : public InplaceTest {
 protected:
  RandomLists() {
    InplaceOptions::setAutoStack(false);
    editor.options.numberingDisabled = editor.options.autolistDisabled = false;
  }

  // Gives 0 to limit - 1. The limit has to be above zero, as it is the divisor.
  int below(int limit) { return static_cast<int>((random() >> 8) % static_cast<unsigned>(limit)); }
  const TextEditor& model() const { return *editor.session()->model; }

  // Counts the letters before the location within its paragraph and takes off the label of a list
  // item, so that places speak of the words alone. With a label of three letters, a location four
  // letters in becomes letter 1. A location inside the label gives a negative letter, which
  // shownBy raises to 0.
  static Place placeOf(const TextEditor& model, const TextEditorLocation& at) {
    const int label = model.paragraphAt(at.paragraph)->listState.labelLength;
    int letters = 0;
    for (TextEditorLocation i(model, at.paragraph); i < at && i.paragraph == at.paragraph;
         i = i.next(LineEnds::Skip))
      letters += 1;
    return {at.paragraph, letters - (model.paragraphAt(at.paragraph)->listState.isInList() ? label : 0)};
  }
  // Writes the model in the form of PlainLists::shown, so that the two can be compared as strings:
  // for each paragraph the label, a bar, and the words with a sign at either end of the selection.
  static std::wstring shownBy(const TextEditor& model) {
    std::vector<std::wstring> lines;
    for (const auto& paragraph : model.paragraphs()) {
      std::wstring all;
      for (const auto& line : paragraph->lines)
        for (const auto& fragment : line->fragments)
          if (!fragment->endsParagraph()) all += fragmentPlainText(fragment.get(), true).view();
      lines.push_back(all);
    }
    const Place from = placeOf(model, std::min(model.anchor(), model.active())),
                to = placeOf(model, std::max(model.anchor(), model.active()));
    std::wstring shown;
    for (std::size_t i = 0; i < lines.size(); ++i) {
      const ListNumberingState& list = model.paragraphAt(static_cast<int>(i))->listState;
      const std::size_t label = list.isInList() ? static_cast<std::size_t>(list.labelLength) : 0;
      std::wstring words = lines[i].substr(std::min(label, lines[i].size()));
      const auto mark = [&](const Place& place, wchar_t sign) {
        if (place.paragraph == static_cast<int>(i) && place.letter <= static_cast<int>(words.size()))
          words.insert(static_cast<std::size_t>(std::max(place.letter, 0)), 1, sign);
      };
      // The later end is marked first, since a sign put in at the earlier end would shift it. With
      // a bare caret between a and b, both signs go in at 1, and the opening one comes to stand in
      // front.
      mark(to, L'>');
      mark(from, L'<');
      std::wstring written = lines[i].substr(0, label);
      if (written.ends_with(L'\t')) written.pop_back();
      shown += written + L'|' + words + L'\n';
    }
    return shown;
  }

  // Feeds the mouse step straight to the input, past the queue in steps, and runs the pump, so
  // that the caller can look at the outcome in its next line.
  void use(const wchar_t* verb, const POINT& at) {
    host.machine.input.take(Step::parse(text::format(L"%s %d %d", verb, at.x, at.y)));
    host.machine.pump.run();
  }
  // Left of the letter's middle, when it is in view.
  std::optional<POINT> pixelOf(const Place& place) const {
    // Places count without the label, so the walk begins at paragraphStartLocation and not, as in
    // placeOf, at the paragraph's first location.
    const InplaceSession& session = *editor.session();
    TextEditorLocation at = model().paragraphStartLocation(place.paragraph);
    for (int i = 0; i < place.letter; ++i) at = at.next(LineEnds::Skip);
    const TextEditorFragment& fragment = *at.getFragment();
    const auto pixel =
        session.display.textToScreen({fragment.x() + fragment.advance() / 4,
                                      (at.getLine()->textTop() + at.getLine()->textBottom()) / 2, 0});
    CRect view;
    GetClientRect(session.drawingView, &view);
    if (!pixel || !view.PtInRect(*pixel)) return {};
    const KxGePoint3d point = session.display.screenToText(pixel->x, pixel->y);
    // A pixel is whole, so its point is worked out again and has to lie in the left 45 percent of
    // the letter. For a letter 10 wide that begins at 100, the aim is 102.5, and anything between
    // 100 and 104.5 will do.
    const bool isLeft = point.x > fragment.x() && point.x < fragment.x() + fragment.advance() * 0.45;
    const bool isText =
        model().isPointInColumns(point) && !rulerPartAt(session, point) && !edgeAt(session, point);
    return isLeft && isText ? pixel : std::nullopt;
  }

  Place anyPlace(const PlainLists& plain) {
    const int paragraph = below(plain.count());
    // The 1 added lets the place after the last letter come up, and keeps the limit above zero in
    // an empty clause.
    return {paragraph, below(plain.endOf(paragraph).letter + 1)};
  }
  void add(const std::wstring& step) { steps.push_back(step); }

  // By keys or with the mouse, forwards and backwards.
  void select(PlainLists& plain) {
    // One time in three both places are the same, which makes a bare caret. The swap below puts
    // the anchor behind the caret in half of the cases.
    Place from = anyPlace(plain), to = below(3) ? anyPlace(plain) : from;
    if (below(3) == 0) from.letter = 0, to = plain.endOf(to.paragraph);  // whole clauses
    if (below(8) == 0) from = {}, to = plain.endOf(plain.count() - 1);
    if (below(2)) std::swap(from, to);
    if (below(3) == 0) {
      const auto first = pixelOf(from), last = pixelOf(to);
      // Nothing has been done yet, so a place out of view just costs a turn: without steps or
      // goals, the hook compares again and chooses another act.
      if (!first || !last) return;
      const auto press = [&] {
        host.machine.clock.advance(10'000);  // no double click
        use(L"!press", *first);
      };
      if (!model().isSelectionEmpty()) {  // which a drag would move
        press();
        use(L"!release", *first);
      }
      press();
      // If the second place can't be seen after the press, the button goes up where it went down,
      // and the plain text is told of a click alone.
      const auto moved = from == to ? std::nullopt : pixelOf(to);  // the caret may have moved the view
      if (moved) use(L"!move", *moved);
      use(L"!release", moved.value_or(*first));
      plain.moveTo(from, false);
      if (moved) plain.moveTo(to, true);
      return;
    }
    // The way by keys starts at the top, goes to the first place without Shift and on to the
    // second with it. The plain text is there at once; the editor catches up before the next
    // comparison, because the hook asks goOn first.
    add(L"!key ctrl+home");
    goals = {{from, false}, {to, true}};
    plain.moveTo(from, false);
    plain.moveTo(to, true);
  }

  // The next key on the way to the place where the caret shall be; it stops at both ends of a wrap.
  std::optional<std::wstring> goOn() {
    // The caret's place is read anew for each key instead of counting keys ahead, so a key that
    // only passes from one end of a wrap to the other does no harm. A goal is dropped when the
    // caret stands on it, and the next is taken up at once.
    while (!goals.empty()) {
      const auto [place, extends] = goals.front();
      const Place now = placeOf(model(), model().active());
      if (now != place)
        return std::wstring(L"!key ") + (extends ? L"shift+" : L"") + (now < place ? L"right" : L"left");
      goals.pop_front();
    }
    return std::nullopt;
  }

  void pasteLines(PlainLists& plain) {
    std::vector<PlainLists::Copied::Paragraph> lines;
    std::wstring text;
    const bool hasLabels = below(2);
    PlainLists::Numbers number;
    for (int i = 1 + below(4); i > 0; --i) {
      const bool isItem = hasLabels && below(4);
      if (isItem) {
        // The number gets at most one level deeper than the last one, and its last part goes up by
        // one: after {1, 2} may come {2}, {1, 3} or {1, 2, 1}, as a new level starts at 0. Lines
        // without a number leave it alone, so the count goes on behind them.
        number.resize(1 + static_cast<std::size_t>(below(static_cast<int>(number.size()) + 1)));
        ++number.back();
      }
      lines.push_back({std::wstring(1, L"xyz"[below(3)]), isItem ? number : PlainLists::Numbers()});
      text += (text.empty() ? L"" : L"\r\n") + (isItem ? PlainLists::written(number) + L' ' : L"") +
              lines.back().words;
    }
    // The plain text takes the lines before the route is chosen, so pasting and importing are held
    // to the same result.
    plain.pasteLines(lines);
    if (below(2)) {
      const std::string bytes = text::toUtf16Bytes(text);
      // The clipboard is filled in the name of a window of another process. copiedLines has to
      // follow, or a later paste would put in different things on the two sides.
      const ClipboardAccess clipboard(foreignWindow);
      EmptyClipboard();
      clipboard.write(CF_UNICODETEXT, {bytes.begin(), bytes.end()});
      plain.copiedLines = lines;
      return add(L"!key ctrl+v");
    }
    // This route leaves the clipboard alone, and copiedLines with it. The file and the steps that
    // choose it are laid ready before the command is given.
    host.machine.files.replace(L"C:\\clauses.txt", text::toUtf8(text));
    steps = {L"!set 1152 clauses.txt", L"!click ok"};
    editor.session()->onCommand(TextCommand::ImportText);
  }

  // Moves or copies the selection to a place outside it, where both of its ends count as inside.
  // The session is called directly and no step is queued, so the entry in the log is written by
  // hand.
  void drop(PlainLists& plain) {
    const Place to = anyPlace(plain);
    if (plain.start() == plain.end() || (plain.start() <= to && to <= plain.end())) return;
    TextEditorLocation at = model().paragraphStartLocation(to.paragraph);
    for (int i = 0; i < to.letter; ++i) at = at.next(LineEnds::Skip);
    const bool copies = below(2);
    log += text::format(L"%s to %d, %d", copies ? L"copy" : L"move", to.paragraph, to.letter);
    EXPECT_TRUE(editor.session()->mouse.dropSelection(at, copies));
    plain.drop(to, copies);
  }

  // Types a number of one to three levels at a caret in a clause without words, and selects
  // something when there is no such caret. The plain text is asked first: when it answers no,
  // nothing is typed, and the hook goes on to another act.
  void typeLabel(PlainLists& plain) {
    if (plain.start() != plain.end() ||
        !plain.now.paragraphs[static_cast<std::size_t>(plain.start().paragraph)].words.empty())
      return select(plain);
    PlainLists::Numbers label(1 + static_cast<std::size_t>(below(3)));
    for (int& number : label) number = 1 + below(3);
    if (plain.typeLabel(label)) add(L"!type " + PlainLists::written(label) + L" ");
  }

  void act(PlainLists& plain) {
    const TextEditorLocation& caret = model().anchor();
    // What stands beside a dot could make a list of pasted text.
    const std::wstring& words = plain.now.paragraphs[static_cast<std::size_t>(plain.start().paragraph)].words;
    const std::size_t start = static_cast<std::size_t>(plain.start().letter);
    if (words.substr(0, start).ends_with(L'.') || words.substr(start).starts_with(L'.')) return select(plain);
    // Commands go to the session at once and leave no step for the log, so the id is noted here.
    const auto command = [this](unsigned id) {
      log += text::format(L"command %u ", id);
      EXPECT_TRUE(editor.session()->onCommand(id));
    };
    // In the cases with a comma, the plain text is changed first and the editor's key or command
    // follows. Selecting has 3 of the 24 numbers, and is also what several acts fall back on when
    // they don't suit the caret.
    switch (below(24)) {
      case 0:
      case 1:
      case 2:
        return select(plain);
      case 3:
        return plain.enter(), add(L"!key enter");
      case 4: {
        if (model().typingState == InplaceSession::kMadeAutoList)
          return select(plain);  // gives the label back
        // Read from the editor's model before the key can change it, and handed on, so that the
        // plain text knows when Backspace takes an indent instead of text.
        const bool isPlainStart = caret.line == 0 && caret.fragment == 0;
        const bool onlyIndent = isPlainStart && !caret.getParagraph()->hasDefaultFormat();
        return plain.backspace(onlyIndent), add(L"!key backspace");
      }
      case 5:
        return plain.remove(), add(L"!key delete");
      case 6:
      case 7:
        return plain.tab(true), add(L"!key tab");
      case 8:
        return plain.tab(false), add(L"!key shift+tab");
      case 9:
        return plain.copy(), add(L"!key ctrl+c");
      case 10:
        return plain.cut(), add(L"!key ctrl+x");
      case 11:
        return plain.paste(), add(L"!key ctrl+v");
      case 12:
        return pasteLines(plain);
      case 13:
        return plain.undo(), add(L"!key ctrl+z");
      case 14:
        return plain.redo(), add(L"!key ctrl+y");
      case 15:
      case 16:
        return drop(plain);
      case 17:
      case 18:
        return plain.makeList(), command(TextCommand::ListNumbers);
      case 19:
        return plain.endList(), command(TextCommand::NoList);
      case 20:
        return plain.restartList(), command(TextCommand::RestartList);
      case 21:
        return plain.continueList(), command(TextCommand::ContinueList);
      case 22:
        return typeLabel(plain);
      default:
        const std::wstring typed(1, L"ab "[below(3)]);
        return plain.type(typed), add(L"!type " + typed);
    }
  }

  RandomNumbers random;
  // The hook compares only when this is empty, so an act may queue several steps that belong
  // together.
  std::deque<std::wstring> steps;
  std::wstring log;
  std::deque<std::pair<Place, bool>> goals;  // of the caret, and whether it selects on its way
  const HWND foreignWindow = host.machine.windows.create({.process = kThisProcess + 1});
};

TEST_F(RandomLists, KeepWordsAndNumbers) {
  for (int round = 0; round < 12 && !HasFailure(); ++round) {
    const KxDbObjectId id = addMText(L"1.\tab\\P2.\tcd\\Pe f\\P1.\tg\\P2.\thi");
    // Rounds 0, 3, 6 and 9 get a width of 1000, the others 12 to 111, where lines may wrap.
    KxDbObjectPointer<KxDbMText>(id, KxDb::kForWrite)->setWidth(round % 3 == 0 ? 1000 : 12 + below(100));
    {
      // The new plain text has nothing copied, so the clipboard mustn't keep what an earlier round
      // left there.
      const ClipboardAccess clipboard(foreignWindow);
      EmptyClipboard();
    }
    PlainLists plain;
    // Has to say the same as the contents above, since the first comparison comes before any act.
    plain.now.paragraphs = {{L"ab", 1, 0}, {L"cd", 1, 0}, {L"e f", 0, 0}, {L"g", 1, 1}, {L"hi", 1, 1}};
    plain.now.begins = {{0, {1}}, {1, {1}}};
    for (int opening = 0; opening < 3 && !HasFailure(); ++opening) {
      log.clear();
      // Each comparison that holds lowers it: 39 acts follow, from 39 down to 1, then the closing
      // z at 0, and after one more comparison -1 ends the edit.
      int left = 40;
      if (!plain.reopen()) break;
      host.machine.user.more = [&]() -> std::optional<std::wstring> {
        // An act with the mouse, a drop or a command may leave no step behind, so the loop goes
        // round until there is one to hand out.
        while (steps.empty()) {
          if (const auto key = goOn()) return key;
          if (const std::wstring shown = shownBy(model()); shown != plain.shown()) {
            ADD_FAILURE() << text::toUtf8(shown) << "instead of\n"
                          << text::toUtf8(plain.shown()) << "after " << text::toUtf8(log) << "\nin "
                          << model().mtext()->contents();
            return std::nullopt;
          }
          log += L"\n" + plain.shown();
          if (--left < 0) return std::nullopt;
          if (left > 0) {
            act(plain);
          } else {  // empty lines at the end would go with the edit
            plain.moveTo(plain.endOf(plain.count() - 1), false);
            plain.type(L"z");
            steps = {L"!key ctrl+end", L"!type z"};
          }
        }
        const std::wstring step = steps.front();
        steps.pop_front();
        log += step + L" ";
        return step;
      };
      const KxDbObjectPointer<KxDbMText> text(id, KxDb::kForWrite);
      editor.editMText(text.get(), true, false, false);
      // The hook refers to plain and left, which are gone soon after, so it mustn't stay in place.
      host.machine.user.more = nullptr;
    }
  }
}

}  // namespace
