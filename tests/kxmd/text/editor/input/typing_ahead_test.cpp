/*
 * Feeds the same keys to the in-place editor twice, once letting the machine's pump run after each
 * key and once only after a whole burst, and requires equal results. looks() passes edit() a step
 * that sends the bursts and takes a picture with lookOf() after each. edit() builds the text,
 * opens the editor on it and leaves the stored text in result, which looks() adds as the last
 * entry. The random keys are drawn before either run, so both get the same ones.
 */
#include "host/kxcore/documents.h"
#include "host/kxdb/fields/field_evaluators.h"
#include "kxdb/field.h"
#include "kxdb/text.h"
#include "platform/machine/pump.h"
#include "platform/user/input.h"
#include "tests/kxmd/text/editor/inplace_test.h"
#include "tests/support/random_numbers.h"
#include "text/model/contents_text.h"

namespace {

// Whoever types faster than the machine gets the same text as one who waits after each key.
class TypingAhead : public InplaceTest {
 protected:
  // The order counts: edit() takes each kind below OneLine for a text of paragraphs and the rest
  // for a single line.
  enum Kind { Lines, Columns, Cell, OneLine, AlignedLine };

  TypingAhead() {
    host.fieldEvaluators.byName[L"Say"] = [](std::wstring_view, const KxDbField&) { return L"said"; };
  }

  // Gives 0 to limit - 1. The limit has to be above zero, since it is the divisor.
  int below(int limit) { return static_cast<int>((numbers() >> 8) % static_cast<unsigned>(limit)); }

  std::wstring anyKey() {
    constexpr const wchar_t* kKeys[] = {L"backspace", L"delete", L"enter",      L"left",   L"up",    L"end",
                                        L"home",      L"tab",    L"shift+left", L"ctrl+z", L"ctrl+y"};
    // One draw in eight is a command key, the others type one character. Letters that stand
    // several times in kLetters come up more often, such as the blank with its four places.
    if (below(8) == 0) return std::wstring(L"!key ") + kKeys[below(static_cast<int>(std::size(kKeys)))];
    constexpr std::wstring_view kLetters = L"aaabcdPXuok    1123./-)^#%%\\{};\u00E9\u4E2D";
    return std::wstring(L"!type ") +
           kLetters[static_cast<std::size_t>(below(static_cast<int>(kLetters.size())))];
  }

  // Each character with its place, the caret, and what is stored.
  static std::wstring lookOf(const TextEditor& model) {
    // Positions are written with three decimals, so the two runs are compared as plain strings and
    // smaller differences in rounding mostly vanish.
    std::wstring look;
    for (const auto& paragraph : model.paragraphs()) {
      look += text::format(L"\n[%d %.3f]", paragraph->listState.depth, paragraph->format.firstIndent);
      for (const auto& line : paragraph->lines) {
        look += text::format(L"\n  %.3f %.3f:", line->left(), line->top());
        for (const auto& fragment : line->fragments)
          look += text::format(L" %s@%.3f", fragment->text(), fragment->x());
      }
    }
    for (const TextEditorLocation& at : {model.anchor(), model.active()})
      look += text::format(L"\n%d %d %d", at.paragraph, at.line, at.fragment);
    return look + text::format(L" (%d %d)\n", model.anchorOffset(), model.activeOffset()) +
           std::wstring(model.mtext()->contents().view());
  }

  // Begins all edits of a kind with the same text.
  void edit(Kind kind, const std::wstring& contents, const EditStep& step) {
    if (kind < OneLine) {
      const KxDbObjectPointer<KxDbMText> text(addMText(L""), KxDb::kForWrite);
      auto* field = new KxDbField;
      field->setFieldCode(L"\\Say it");
      field->evaluate();
      // The placeholder names index 0 of the list passed with it, so each of these texts ends in
      // the field that shows "said".
      text->setContents(contents + L"%<\\_FldIdx 0>%", {field});
      text->setWidth(120);
      if (kind == Columns) {
        text->setColumnType(KxDbMText::kStaticColumns);
        text->setColumnCount(2);
        text->setColumnWidth(100);
        text->setHeight(40);
      }
      // The caret goes behind the field first, so the keys under test begin at the end of the
      // text.
      during({L"!key ctrl+end", step},
             [&] { return editor.editMText(text.get(), true, kind == Cell, false); });
      result = text->contents().view();
      return;
    }
    // A single line starts as "ab" whatever contents were passed; only the kinds with paragraphs
    // use them.
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbText> line(new KxDbText);
    line->setTextStyle(drawing.database->textstyle());
    line->setHeight(10);
    line->setPosition({100, 100, 0});
    // The two points lie 60 apart on one height, from x 100 to 160. The aligned kind has to fit
    // its text between them.
    line->setAlignmentPoint({160, 100, 0});
    if (kind == AlignedLine) line->setHorizontalMode(KxDbText::kAligned);
    line->setTextString(L"ab");
    space->appendKxDbEntity(line.get());
    during({L"!key end", step}, [&] { return editor.editText(line.get(), nullptr, false, 0); });
    result = line->textString().view();
  }

  // Returns one picture for each burst that left the editor open, then the stored text.
  std::vector<std::wstring> looks(Kind kind, const std::wstring& contents,
                                  const std::vector<std::vector<std::wstring>>& bursts, bool waits) {
    std::vector<std::wstring> seen;
    edit(kind, contents, [&](InplaceSession& session) {
      for (const std::vector<std::wstring>& burst : bursts) {
        for (const std::wstring& key : burst) {
          host.machine.input.take(Step::parse(key));
          // Without this run the keys of a burst pile up until the pump runs below, as with a fast
          // typist.
          if (waits) host.machine.pump.run();
        }
        host.machine.pump.run();
        // A key may have ended the edit. Then there is no model to picture and the remaining
        // bursts are dropped, but the stored text is still added.
        if (!editor.session()) return;
        seen.push_back(lookOf(*session.model));
      }
    });
    seen.push_back(result);
    return seen;
  }

  std::wstring result;  // what the last edit has stored
  RandomNumbers numbers;
};

TEST_F(TypingAhead, UndoesAndStacksAsIfEachKeyHadBeenWaitedFor) {
  const struct {
    Kind kind;
    std::wstring contents;
    std::vector<std::wstring> keys;
  } cases[] = {// The points that it reaches from and to keep their distance.
               {AlignedLine, L"", {L"!type c", L"!type d", L"!key backspace", L"!key ctrl+z"}},
               // A fraction that goes on where its line was broken.
               {Lines,
                L"aaaaaaaaaaaaaaaaa 1^ ",
                {L"!key left", L"!key backspace", L"!type 2", L"!type x", L"!type y"}}};
  // The keys form a single burst, so the fast run handles all of them in one go.
  for (const auto& [kind, contents, keys] : cases)
    EXPECT_EQ(looks(kind, contents, {keys}, false), looks(kind, contents, {keys}, true)) << contents;
}

TEST_F(TypingAhead, GivesTheSameText) {
  constexpr const wchar_t* kContents[] = {L"", L"some words that need more than a line",
                                          L"1.\\tone\\P2.\\ttwo", L"\\A1;{\\H0.7x;\\S1/2;} and {\\C1;red}"};
  for (int round = 0; round < 25 && !HasFailure(); ++round)
    for (const Kind kind : {Lines, Columns, Cell, OneLine, AlignedLine}) {
      // The limit of 4 has to match the number of entries in kContents.
      const std::wstring contents = kContents[below(4)];
      std::vector<std::vector<std::wstring>> bursts(4);
      // Each burst has 1 to 20 keys, as the start value is drawn once.
      for (auto& burst : bursts)
        for (int i = 1 + below(20); i > 0; --i) burst.push_back(anyKey());
      const auto slow = looks(kind, contents, bursts, true), fast = looks(kind, contents, bursts, false);
      // With all four bursts done there are five entries, and the last is the stored text,
      // reported with the fourth burst. at() throws if the fast run has fewer entries, so an edit
      // that closed too early fails too.
      for (std::size_t i = 0; i < slow.size() && !HasFailure(); ++i)
        EXPECT_EQ(fast.at(i), slow[i])
            << "kind " << kind << " round " << round << " burst " << i << ": "
            << testing::PrintToString(bursts[std::min<std::size_t>(i, 3)]) << " in " << contents;
    }
}

}  // namespace
