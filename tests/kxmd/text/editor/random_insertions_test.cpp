/*
 * Checks what the editor's commands insert by writing a list of steps while doing the same edits
 * on a plain string. Each cycle selects a place, inserts something there, types on and goes back
 * and forth through the history, with comparisons in between. The list is played only once it is
 * complete, in an edit of one of four kinds of text.
 */
#include "host/kxcore/documents.h"
#include "kxdb/linear_dimensions.h"
#include "kxdb/text.h"
#include "tests/kxmd/text/editor/inplace_test.h"
#include "tests/kxmd/text/editor/plain_edit.h"
#include "tests/support/random_numbers.h"
#include "text/editor/command_numbers.h"

namespace {

// What the editor's commands put into a text, beside a plain string. After each of them the user goes on: he
// types, begins a line, goes back and comes forth again.
class RandomInsertions : public InplaceTest {
 protected:
  // The object that run() edits. OneLine gets neither stacks nor new lines.
  enum Kind { Lines, Cell, Dimension, OneLine };

  RandomInsertions() {
    // Typed "7/8" has to stay three letters until the stack command comes.
    InplaceOptions::setAutoStack(false);
    editor.options.autolistDisabled = false;
  }

  static constexpr wchar_t kThing = L'\uFFFF';  // a field or a stack
  static constexpr const wchar_t* kField[] = {L"!key ctrl+f", L"!set 40071 其他", L"!set 40072 系统变量",
                                              L"!set 40133 luprec", L"!click 40075"};

  int below(int limit) { return static_cast<int>((numbers() >> 8) % static_cast<unsigned>(limit)); }

  void expect(const PlainEdit& plain) {
    // Copies the state, because the plain text is steps ahead by the time this one is played.
    steps.push_back([this, now = plain.now, done = steps.size()](InplaceSession& session) {
      EXPECT_EQ(stateOf(*session.model), now) << "after step " << done;
    });
  }
  // Goes to the start, then right by a random count, then selects up to two letters; it may end as
  // a mere caret.
  void select(PlainEdit& plain) {
    plain.lineEnd(false, false, true);
    steps.push_back(L"!key ctrl+home");
    for (int i = below(plain.size() + 1); i > 0; --i) {
      plain.step(1, false, false);
      steps.push_back(L"!key right");
    }
    for (int i = below(3); i > 0; --i) {
      plain.step(1, true, false);
      steps.push_back(L"!key shift+right");
    }
  }

  void insert(Kind kind, PlainEdit& plain) {
    // These refer to the ends in plain.now itself, so they are used before the plain text changes.
    const auto [from, to] = std::minmax(plain.now.anchor, plain.now.active);
    const bool isThing = plain.now.text.substr(from, to - from) == std::wstring(1, kThing);
    switch (below(kind == OneLine ? 3 : 4)) {
      case 0:
        if (isThing) return;  // the same field is no new one
        steps.insert(steps.end(), std::begin(kField), std::end(kField));
        return plain.type(std::wstring(1, kThing), PlainEdit::Other);
      case 1:
        steps.push_back(command(TextCommand::InsertOmega));
        return plain.type(L"\u03A9", PlainEdit::Other);
      case 2:
        steps.push_back(L"!key ctrl+v");
        // This is what the test puts on the clipboard at its start.
        return plain.type(L"C:\\{1}.", PlainEdit::Other);
      default:
        // Typing and stacking are two steps in the history, so one undo of the stack brings back
        // the typed letters.
        plain.type(L"7/8");
        for (int i = 0; i < 3; ++i) plain.step(-1, true, false);
        steps.insert(steps.end(), {L"!type 7/8", L"!key shift+left", L"!key shift+left", L"!key shift+left",
                                   command(TextCommand::ToggleStack)});
        return plain.type(std::wstring(1, kThing), PlainEdit::Other);
    }
  }

  void goOn(Kind kind, PlainEdit& plain) {
    steps.push_back(L"!type x");
    plain.type(L"x");
    expect(plain);
    if (kind != OneLine) {
      steps.push_back(L"!key enter");
      plain.type(L"\n");
    }
    // There may be more redos than undos, which also tries a redo with nothing left.
    const int back = below(5), forth = below(5);
    for (int i = 0; i < back; ++i) {
      plain.undo();
      steps.push_back(L"!key ctrl+z");
      expect(plain);
    }
    for (int i = 0; i < forth; ++i) {
      plain.redo();
      steps.push_back(L"!key ctrl+y");
      expect(plain);
    }
  }

  // Plays the steps in an edit of the given kind. The text starts as "ab cd" in each, as the plain
  // one does.
  int run(Kind kind) {
    if (kind == Lines || kind == Cell) {
      const KxDbObjectPointer<KxDbMText> text(addMText(L"ab cd"), KxDb::kForWrite);
      return during(steps, [&] { return editor.editMText(text.get(), true, kind == Cell, false); });
    }
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    if (kind == OneLine) {
      const KxDbObjectPointer<KxDbText> line(new KxDbText);
      line->setTextStyle(drawing.database->textstyle());
      line->setHeight(10);
      line->setTextString(L"ab cd");
      space->appendKxDbEntity(line.get());
      return during(steps, [&] { return editor.editText(line.get(), nullptr, false, 0); });
    }
    const KxDbObjectPointer<KxDbAlignedDimension> dimension(new KxDbAlignedDimension);
    dimension->setXLine2Point({100, 0, 0});
    dimension->setDimLinePoint({50, 20, 0});
    dimension->setDimensionText(L"ab cd");
    space->appendKxDbEntity(dimension.get());
    return during(steps, [&] { return editor.editDimensionText(dimension.get(), false); });
  }

  std::vector<EditStep> steps;
  RandomNumbers numbers;
};

TEST_F(RandomInsertions, StayWhenTheUserGoesOn) {
  // The text shows as C:\{1}.x, and the selection leaves out the x, so "C:\{1}." is copied for the
  // later pastes.
  edit(addMText(L"C:\\\\\\{1\\}.x"), {L"!key ctrl+shift+end", L"!key shift+left", L"!key ctrl+c"});
  // A failure still lets the other kinds of its round run.
  for (int round = 0; round < 40 && !HasFailure(); ++round)
    for (const Kind kind : {Lines, Cell, Dimension, OneLine}) {
      SCOPED_TRACE(testing::Message() << "kind " << kind << ", round " << round);
      PlainEdit plain(L"ab cd");
      steps.clear();
      if (kind == OneLine) plain.now.active = plain.size();  // which is all selected at first
      for (int i = 0; i < 4; ++i) {
        select(plain);
        expect(plain);
        insert(kind, plain);
        expect(plain);
        goOn(kind, plain);
      }
      run(kind);
    }
}

}  // namespace
