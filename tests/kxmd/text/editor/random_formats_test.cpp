/*
 * Plays random edits in the in-place text editor and makes the same edits on a plain list of
 * letters, comparing the two before each new one. next() often picks a new selection and then an
 * action. An action either works on the session directly and gives back an empty step, or changes
 * the plain letters and gives back a key or typing step for the test's user to play. At the end
 * the editor's edits are all undone and redone, and the text left in the database is compared with
 * the plain letters.
 */
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "tests/kxmd/text/editor/inplace_test.h"
#include "tests/kxmd/text/editor/plain_history.h"
#include "tests/support/random_numbers.h"
#include "text/editor/command_numbers.h"
#include "text/editor/find_replace.h"
#include "text/editor/formatting.h"
#include "text/editor/host_text_model.h"
#include "text/editor/stacks.h"
#include "text/model/search_pattern.h"

namespace {

// What the user sees of a character. A stack is one.
struct Letter {
  std::wstring text;
  // Paragraph ends keep these default looks on both sides, so they compare equal whatever format
  // the editor holds for them.
  bool isUnderlined = false;
  bool isStruckOut = false;
  int height = 10;
  // The index of an ACI color; letterOf gives 0 for a color of another kind.
  int color = 0;

  bool endsParagraph() const { return text == L"\n"; }
  // A lone "/" is an ordinary letter, while "1/2" in one Letter is a stack.
  bool isStack() const { return text != L"/" && text.find(L'/') != text.npos; }
  friend bool operator==(const Letter&, const Letter&) = default;
};

struct Letters {
  std::vector<Letter> text;
  // Both ends count the letters before them, from 0 to the size of the text. The active end may
  // lie before the anchor.
  int anchor = 0;
  int active = 0;

  friend bool operator==(const Letters&, const Letters&) = default;
  friend std::ostream& operator<<(std::ostream& to, const Letters& letters) {
    for (const Letter& letter : letters.text)
      to << testing::PrintToString(letter.text) << letter.isUnderlined << letter.isStruckOut << letter.height
         << "," << letter.color << " ";
    return to << letters.anchor << " " << letters.active;
  }
};

// A text as plain letters, with the states before each step.
class PlainLetters {
 public:
  using Action = PlainAction;
  using enum PlainAction;

  // Has to come before the change, since it hands over the state that undo brings back.
  void push(Action action) { history.push(action, now); }
  void undo() { history.undo(now); }
  void redo() { history.redo(now); }

  int start() const { return std::min(now.anchor, now.active); }
  int end() const { return std::max(now.anchor, now.active); }
  std::vector<Letter> selected() const { return {now.text.begin() + start(), now.text.begin() + end()}; }
  // Applies a look to the selected letters and skips paragraph ends, which carry none here. The
  // history gets its step even if nothing but paragraph ends is selected.
  template <typename Change>
  void change(Change apply) {
    push(PlainAction::Other);
    for (int i = start(); i < end(); ++i)
      if (!now.text[static_cast<std::size_t>(i)].endsParagraph())
        apply(now.text[static_cast<std::size_t>(i)]);
  }
  // Puts letters in place of the selection and leaves them selected: three letters over 3 to 5
  // give 3 to 6. Callers that want a caret collapse it afterwards, and they push beforehand, as
  // this makes no history step.
  void replace(const std::vector<Letter>& by) {
    const int from = start();
    now.text.erase(now.text.begin() + from, now.text.begin() + end());
    now.text.insert(now.text.begin() + from, by.begin(), by.end());
    now.anchor = from;
    now.active = from + static_cast<int>(by.size());
  }

  Letters now;
  PlainHistory<Letters> history;
};

class RandomFormats : public InplaceTest {
 protected:
  // Reads the editor's text back as letters, in the form the plain side is kept in, so that the
  // two can be compared whole.
  static Letters lettersOf(const TextEditor& model) {
    Letters letters;
    const auto count = [&] { return static_cast<int>(letters.text.size()); };
    // The end shows only by next() staying where it is, so the loop has no condition of its own.
    for (TextEditorLocation at = model.startLocation();;) {
      // Compared before the letter is added, so the index counts the letters in front of the
      // location.
      if (at == model.anchor()) letters.anchor = count();
      if (at == model.active()) letters.active = count();
      // Labels are no letters. An end of the selection inside one gets the index of the first
      // letter after it.
      if (!model.isInListLabel(at)) letters.text.push_back(letterOf(*at.getFragment()));
      const TextEditorLocation next = at.next(LineEnds::Skip);
      if (next == at) break;
      at = next;
    }
    letters.text.pop_back();  // the last paragraph's end mark
    return letters;
  }
  static Letter letterOf(const TextEditorFragment& fragment) {
    if (fragment.endsParagraph()) return {.text = L"\n"};
    const TextEditorCharAttributes& look = *fragment.attributes();
    return {std::wstring(fragment.text().view()), look.isUnderline(), look.isStrikethrough(),
            static_cast<int>(std::lround(look.height())),
            look.color().isByACI() ? look.color().colorIndex() : 0};
  }

  // The way back from an index in lettersOf to a location. A step that lands in a list label jumps
  // on to its paragraph's start, so labels use up no index; the size of the text gives the last
  // end mark.
  static TextEditorLocation placeOf(const TextEditor& model, int letter) {
    TextEditorLocation at = model.paragraphStartLocation(0);
    for (; letter > 0; --letter) {
      at = at.next(LineEnds::Skip);
      if (model.isInListLabel(at)) at = model.paragraphStartLocation(at.paragraph);
    }
    return at;
  }

  // Selects something, and does a random thing to it here and there. What the user does with a step is
  // answered.
  std::wstring next(InplaceSession& session) {
    const int size = static_cast<int>(plain.now.text.size());
    // One time in four the old selection or caret stays, so that steps such as typing can follow
    // each other at one place.
    if (size > 1 && random(4) > 0) {
      // Takes at least one letter and cuts off at the end: in a text of 40, from 38 with a draw of
      // 4 would reach 43 and stops at 40.
      const int from = random(size), to = std::min(size, from + 1 + random(size > 40 ? 20 : 5));
      session.model->setSelectionRange(placeOf(*session.model, from), placeOf(*session.model, to));
      plain.now.anchor = from;
      plain.now.active = to;
    }
    // The actions below read the first selected letter, so a caret alone gets just undo or redo.
    // This also covers an empty text.
    if (plain.start() == plain.end()) return random(2) ? undo() : redo();
    const int action = random(18);
    // Kept for the failure message only; an undo or redo from a mere caret isn't in it.
    actions.push_back(action);
    if (actions.size() > 6) actions.erase(actions.begin());
    switch (action) {
      case 0:
        return undo();
      case 1:
        return redo();
      case 2:
      case 3:
      case 4:
        return type();
      case 5:
        plain.push(PlainLetters::Typing);
        plain.replace({{.text = L"\n"}});
        plain.now.anchor = plain.now.active;
        return L"!key enter";
      case 6:
        return underline();
      case 7:
        return format(session);
      case 8:
        return copyFormat(session);
      case 9:
        return toggleStack(session);
      case 10:
      case 11:
        return drop(session);
      case 12:
        // Lists change labels and not letters, so the plain side gets a history step and nothing
        // else, whichever of the five commands is drawn.
        plain.push(PlainLetters::Other);
        session.onCommand(TextCommand::NoList + static_cast<unsigned>(random(5)));
        return {};
      case 13:
        return takeToClipboard(L"!key ctrl+c");
      case 14:
        return takeToClipboard(L"!key ctrl+x");
      case 15:
        return paste();
      case 16:
        return replaceBrace(session);
      default:
        return setColumns(session);
    }
  }

 private:
  // The comma runs the plain undo first and then yields the key for the editor.
  std::wstring undo() { return plain.undo(), L"!key ctrl+z"; }
  std::wstring redo() { return plain.redo(), L"!key ctrl+y"; }

  // Types one to four characters over the selection. They take the look of its first letter, so a
  // selection that begins with a paragraph end, which has no look here, is passed over.
  std::wstring type() {
    const Letter first = plain.selected().front();
    if (first.endsParagraph()) return {};
    std::wstring typed(1 + static_cast<std::size_t>(random(4)), L'a');
    std::vector<Letter> letters;
    for (wchar_t& c : typed) {
      // Slashes and braces are among them, to give toggleStack and replaceBrace something to work
      // on.
      c = L"ab1/{"[random(5)];
      letters.push_back(first);
      letters.back().text = c;
    }
    plain.push(PlainLetters::Typing);
    plain.replace(letters);
    plain.now.anchor = plain.now.active;
    return L"!type " + typed;
  }

  std::wstring underline() {
    std::vector<Letter> letters = plain.selected();
    std::erase_if(letters, &Letter::endsParagraph);
    const auto isOn = [](const Letter& letter) { return letter.isUnderlined; };
    // Turns underlining off only if all selected letters have it: with one of two underlined, both
    // become so, and a second call clears both. Paragraph ends have no say.
    const bool on = letters.empty() || !std::all_of(letters.begin(), letters.end(), isOn);
    plain.change([&](Letter& letter) { letter.isUnderlined = on; });
    return L"!key ctrl+u";
  }

  std::wstring format(InplaceSession& session) {
    const int number = 1 + random(3);
    InplaceFormatting formatting(session);
    if (random(2)) {
      KxCmColor color;
      color.setColorIndex(static_cast<std::uint16_t>(number));
      formatting.setColor(color);
      plain.change([&](Letter& letter) { letter.color = number; });
    } else {
      formatting.setStrikethrough(number == 1);
      plain.change([&](Letter& letter) { letter.isStruckOut = number == 1; });
    }
    return {};
  }

  // Takes the look of the first selected letter to one random letter. The look is read and the
  // copy begun before the selection moves, on both sides, to the target.
  std::wstring copyFormat(InplaceSession& session) {
    const Letter from = plain.selected().front();
    if (from.endsParagraph()) return {};
    beginFormatCopy(session);
    const int size = static_cast<int>(plain.now.text.size());
    plain.now.anchor = random(size);
    plain.now.active = plain.now.anchor + 1;
    session.model->setSelectionRange(placeOf(*session.model, plain.now.anchor),
                                     placeOf(*session.model, plain.now.active));
    applyCopiedFormat(session);
    endFormatCopy(session);
    plain.change([&](Letter& letter) {
      letter = {letter.text, from.isUnderlined, from.isStruckOut, from.height, from.color};
    });
    return {};
  }

  // A single stack falls apart into its characters, and several plain letters with a slash among
  // them become one stack: "1", "/", "2" turn into "1/2". Either way the first letter gives the
  // look.
  std::wstring toggleStack(InplaceSession& session) {
    const std::vector<Letter> letters = plain.selected();
    std::wstring text;
    bool isPlain = true;
    for (const Letter& letter : letters) {
      text += letter.text;
      isPlain = isPlain && !letter.endsParagraph() && !letter.isStack();
    }
    std::vector<Letter> result(1, letters.front());
    bool isStacked = false;
    if (letters.size() == 1 && letters.front().isStack()) {
      result.assign(text.size(), letters.front());
      for (std::size_t i = 0; i < text.size(); ++i) result[i].text = text[i];
    } else if (isPlain && letters.size() > 1 && text.find(L'/') != text.npos) {
      result.front().text = text;
      isStacked = true;
    } else {
      // Empty stands for a command that changes nothing. The editor still gets it, but a plain
      // history step would put later undos out of line.
      result.clear();
    }
    if (!result.empty()) {
      plain.push(PlainLetters::Other);
      plain.replace(result);
      // A new stack leaves the caret behind it, while the letters of a split one stay selected.
      if (isStacked) plain.now.anchor = plain.now.active = plain.end();
    }
    session.onCommand(TextCommand::ToggleStack);
    return {};
  }

  // A whole paragraph takes its end along.
  bool isPartOfParagraph() const {
    const std::vector<Letter>& text = plain.now.text;
    const auto isEnd = [&](int at) { return text[static_cast<std::size_t>(at)].endsParagraph(); };
    for (int i = plain.start(); i < plain.end(); ++i)
      if (isEnd(i)) return false;
    return (plain.start() > 0 && !isEnd(plain.start() - 1)) ||
           (plain.end() < static_cast<int>(text.size()) && !isEnd(plain.end()));
  }

  std::wstring takeToClipboard(const std::wstring& step) {
    if (!isPartOfParagraph()) return {};
    // Taken before a cut empties the selection. A copy alone makes no history step.
    copied = plain.selected();
    if (step == L"!key ctrl+x") {
      plain.push(PlainLetters::Other);
      plain.replace({});
    }
    return step;
  }
  std::wstring paste() {
    // The limit of 60 keeps the text from growing without end; drop() stops copying there too.
    if (copied.empty() || plain.now.text.size() > 60) return {};
    plain.push(PlainLetters::Other);
    plain.replace(copied);
    plain.now.anchor = plain.now.active;
    return L"!key ctrl+v";
  }

  // The next hit is selected then.
  std::wstring replaceBrace(InplaceSession& session) {
    std::vector<int> hits;
    for (int i = 0; i < static_cast<int>(plain.now.text.size()); ++i)
      if (plain.now.text[static_cast<std::size_t>(i)].text == L"{") hits.push_back(i);
    if (hits.size() < 2) return {};
    const std::size_t hit = static_cast<std::size_t>(random(static_cast<int>(hits.size())));
    plain.now.anchor = hits[hit];
    plain.now.active = hits[hit] + 1;
    session.model->setSelectionRange(placeOf(*session.model, hits[hit]),
                                     placeOf(*session.model, hits[hit] + 1));
    session.findReplace->reset();
    session.findReplace->replaceCurrent(kSearchMatchCase, L"{", L"b}");
    session.findReplace->reset();
    std::vector<Letter> by(2, plain.selected().front());
    by[0].text = L"b";
    by[1].text = L"}";
    plain.push(PlainLetters::Other);
    plain.replace(by);
    const bool isLast = hit + 1 == hits.size();
    // The text has grown by one letter, so a later hit moves up by one, and after the last hit the
    // first one follows, unmoved. With hits at 2 and 7, replacing 2 selects 8 and replacing 7
    // selects 2.
    plain.now.anchor = isLast ? hits[0] : hits[hit + 1] + 1;
    plain.now.active = plain.now.anchor + 1;
    return {};
  }

  // Drags the selection to a random place, moving or copying it, and leaves the dropped letters
  // selected.
  std::wstring drop(InplaceSession& session) {
    if (!isPartOfParagraph()) return {};
    const int size = static_cast<int>(plain.now.text.size()), to = random(size + 1);
    const bool copies = size < 60 && random(2);
    // The selection's start counts as inside and its end doesn't. A drop inside is expected to be
    // refused; it changes no letters but ends the run in the plain history.
    const bool isInside = to >= plain.start() && to < plain.end();
    EXPECT_NE(session.mouse.dropSelection(placeOf(*session.model, to), copies), isInside);
    if (isInside) return plain.history.endRun(), std::wstring();
    plain.push(PlainLetters::Other);
    const std::vector<Letter> moved = plain.selected();
    const int length = static_cast<int>(moved.size());
    if (!copies) plain.replace({});
    // A move takes the letters out first, so a target behind them shifts: with 2 to 5 selected, a
    // drop at 7 goes in at 4. A copy keeps its target.
    plain.now.anchor = plain.now.active = !copies && to >= plain.start() + length ? to - length : to;
    plain.replace(moved);
    return {};
  }

  // Columns don't show in the letters, so the column values before and after the command tell
  // whether the plain history gets a step.
  std::wstring setColumns(InplaceSession& session) {
    const KxDbMText& text = *session.model->mtext();
    const auto columns = [&] {
      return std::tuple(text.getColumnType(), text.getColumnCount(), text.getColumnAutoHeight());
    };
    const auto before = columns();
    session.onCommand(TextCommand::NoColumns + static_cast<unsigned>(random(8)));
    if (columns() != before) plain.push(PlainLetters::Other);
    return {};
  }

  // Gives 0 to end - 1, so end must be above zero.
  int random(int end) { return static_cast<int>((numbers() >> 8) % static_cast<unsigned>(end)); }

 protected:
  // Undoes all of the editor's steps, which must bring back the first letters, and redoes them.
  // The plain side only redoes what was still undone, so both end in their latest state.
  void goBackAndForth(InplaceSession& session, const Letters& first) {
    while (session.undoStack->canUndo()) session.undo();
    EXPECT_EQ(lettersOf(*session.model).text, first.text);
    while (session.undoStack->canRedo()) session.redo();
    while (plain.history.canRedo()) plain.redo();
  }

  PlainLetters plain;
  // The plain side of the clipboard, empty until the first copy or cut.
  std::vector<Letter> copied;
  std::vector<int> actions;  // the last ones
  RandomNumbers numbers;
};

TEST_F(RandomFormats, KeepTheirCharacters) {
  // Otherwise typed text such as "1/2" could become a stack without toggleStack.
  InplaceOptions::setAutoStack(false);
  const KxDbObjectId id = addMText(L"some text\\Pon {\\L two} lines");
  KxDbObjectPointer<KxDbMText>(id, KxDb::kForWrite)->setWidth(400);
  int left = 10000;
  std::string contents;  // before the last step
  Letters first;
  host.machine.user.more = [&]() -> std::optional<std::wstring> {
    InplaceSession& session = *editor.session();
    // On the first call the plain side has no text yet and takes the editor's, selection included.
    if (left == 10000) first = plain.now = lettersOf(*session.model);
    std::wstring step;
    // An empty step means that the action is already done or was passed over, so the loop compares
    // again and draws another without going back to the user.
    while (step.empty()) {
      const Letters shown = lettersOf(*session.model);
      EXPECT_EQ(shown, plain.now) << "after " << testing::PrintToString(actions) << " made of\n"
                                  << contents << "\n"
                                  << testing::PrintToString(
                                         std::wstring(session.model->mtext()->contents().view()));
      contents = testing::PrintToString(std::wstring(session.model->mtext()->contents().view()));
      // Ends the edit at the first difference, as the later ones would only follow from it.
      if (shown != plain.now) return std::nullopt;
      if (--left < 0) return goBackAndForth(session, first), std::nullopt;
      step = next(session);
    }
    return step;
  };
  const KxDbObjectPointer<KxDbMText> text(id, KxDb::kForWrite);
  editor.editMText(text.get(), true, false, false);
  // Empty lines at the end go with the edit.
  const auto withoutEnd = [](std::vector<Letter> letters) {
    while (!letters.empty() && letters.back().endsParagraph()) letters.pop_back();
    return letters;
  };
  // A fresh editor reads what the edit has left in the database, apart from the session's own
  // model.
  TextEditor read;
  loadWithLists(read, *text);
  EXPECT_EQ(withoutEnd(lettersOf(read).text), withoutEnd(plain.now.text));
  // The function refers to locals of this test, so it mustn't outlive them.
  host.machine.user.more = nullptr;
}

}  // namespace
