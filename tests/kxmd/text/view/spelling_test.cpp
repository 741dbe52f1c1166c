/*
 * Runs sessions of the in-place text editor against a dictionary of a few words and compares the
 * underlined words with those that should be wrong. Underlined words are read back from the
 * editor's drawn look, where they stand between tildes. A test usually calls know() first, which
 * writes the word file and starts the checker, and then hands over a list of steps. Keys, menu
 * numbers and functions run in the order given, so an expectation between two keys sees the state
 * at that point.
 */
#include "text/editor/spelling.h"

#include "afx/menu.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/journal.h"
#include "host/text/spell_checker.h"
#include "host/view/drawing_view.h"
#include "kxdb/dimension.h"
#include "kxdb/text.h"
#include "platform/machine/call_log.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/user/input.h"
#include "platform/user/user.h"
#include "tests/kxmd/text/editor/inplace_test.h"
#include "tests/support/random_numbers.h"
#include "text/editor/command_numbers.h"
#include "text/view/error_words.h"

namespace {

class Spelling : public InplaceTest {
 protected:
  using Words = std::vector<std::wstring>;

  // Used after know() has started a checker; the cast to a reference throws std::bad_cast if the
  // checker is of another type.
  static SpellChecker& checker() { return dynamic_cast<SpellChecker&>(*spellChecker()); }

  void know(const char* words) {
    host.machine.files.replace(L"C:\\words.txt", words);
    SpellChecker::start(L"C:\\words.txt");
  }

  // As the user sees them once nothing is left to do.
  Words underlined() {
    // A tilde flips isOpen, and exchange() returns the old value, so an opening tilde starts a new
    // word and a closing one just ends it: "~teh~ cat" gives {teh}.
    Words found;
    bool isOpen = false;
    for (const wchar_t c : shownText()) {
      if (c == L'~') {
        if (!std::exchange(isOpen, !isOpen)) found.emplace_back();
      } else if (isOpen) {
        found.back() += c;
      }
    }
    return found;
  }
  std::wstring shownText() {
    // Checking goes on while messages are pumped, so a single run might read the look too early.
    for (int i = 0; i < 20; ++i) host.machine.pump.run();
    std::wstring text = drawing.view.surface.editLook;
    // These marks can fall inside a word and would otherwise become part of it: "~te|h~" has to
    // count as teh.
    std::erase_if(text, [](wchar_t c) { return c == L'|' || c == L'[' || c == L']'; });
    return text;
  }
  EditStep expectUnderlined(Words words) {
    // The step runs long after the call that made it, so it owns its words.
    return [this, words = std::move(words)](InplaceSession&) { EXPECT_EQ(underlined(), words); };
  }

  // Opens the menu on a character.
  EditStep rightClick(int character) {
    // Characters count from 0 and formatting codes don't count: in "teh cat {\\C1;teh}", 9 is the
    // e of the second teh.
    return [this, character](InplaceSession& session) {
      TextEditorLocation at(*session.model);
      at.setCharOffset(character + 1, TextSide::Start);
      const TextEditorFragment& letter = *at.getFragment();
      const TextEditorLine& line = *at.getLine();
      // The middle of the letter, halfway along its advance and between top and bottom, keeps the
      // click off its neighbours.
      const POINT pixel = *session.display.textToScreen(
          {letter.x() + letter.advance() / 2, (line.textTop() + line.textBottom()) / 2, 0});
      host.machine.input.take(Step::parse(text::format(L"!rpress %d %d", pixel.x, pixel.y)));
      host.machine.pump.run();
    };
  }
};

TEST_F(Spelling, UnderlinesExactlyTheWordsThatAreWrong) {
  // Must list the same words as the file below: the model in expected() uses the set, the checker
  // uses the file.
  const std::set<std::wstring> known{L"ab", L"ba", L"aab", L"b'a", L"a1"};
  know("ab\nba\naab\nb'a\na1\n");
  InplaceOptions::setAutoStack(false);
  RandomNumbers numbers;
  int left = 600;
  // Lists come about on the way, and their labels are no words.
  const auto withoutLabels = [&] {
    std::wstring text;
    for (const auto& paragraph : editor.session()->model->paragraphs()) {
      int label = paragraph->listState.labelLength;
      for (const auto& line : paragraph->lines)
        for (const auto& fragment : line->fragments)
          if (--label < 0) text += fragment->text().view();
      // Ends the last word of the paragraph; a mere line break within a paragraph adds nothing, so
      // the word goes on.
      text += L' ';
    }
    return text;
  };
  // A second, simple speller to compare with. The last entry is the word being collected; any
  // other character ends it, and it stays if it has two characters or more, contains a or b and
  // isn't known. The text below starts with abb, baa and bab, the last one without its quotes.
  const auto expected = [&] {
    Words words(1);
    for (const wchar_t c : withoutLabels()) {
      if (std::wstring_view(L"ab1'").find(c) != std::wstring_view::npos) {
        words.back() += c;
        continue;
      }
      std::wstring& word = words.back();
      word = text::trim(word, L"'");
      if (word.size() < 2 || word.find_first_of(L"ab") == word.npos || known.count(word)) words.pop_back();
      words.emplace_back();
    }
    // The text ends with a space, so the last entry is a word just begun and still empty.
    words.pop_back();
    return words;
  };
  const KxDbObjectId id = addMText(L"ab abb\\Pba baa b'a 'bab'");
  // Called for each next input, so every step is preceded by a comparison; nullopt ends the input.
  host.machine.user.more = [&]() -> std::optional<std::wstring> {
    const Words shown = underlined();
    EXPECT_EQ(shown, expected()) << testing::PrintToString(shownText());
    // A mismatch stops the run early and leaves the counter at 0 or above, unless it was the last
    // round. Only a full run brings it to -1, which is checked at the end.
    if (left-- == 0 || shown != expected()) return std::nullopt;
    constexpr const wchar_t* kSteps[] = {L"a",          L"b",
                                         L"a",          L"b",
                                         L"!type  ",    L"!type '",
                                         L"!type 1",    L"!type .",
                                         L"!key enter", L"!key backspace",
                                         L"!key left",  L"!key ctrl+shift+left",
                                         L"!key right", L"!key delete",
                                         L"!key up",    L"!key ctrl+x",
                                         L"!key home",  L"!key ctrl+v",
                                         L"!key end",   L"!key ctrl+z",
                                         L"!key down",  L"!key ctrl+y"};
    return kSteps[(numbers() >> 8) % std::size(kSteps)];
  };
  const KxDbObjectPointer<KxDbMText> text(id, KxDb::kForWrite);
  editor.editMText(text.get(), true, false, false);
  // The function refers to locals of this test and must not outlive them.
  host.machine.user.more = nullptr;
  EXPECT_EQ(left, -1);
}

TEST_F(Spelling, ReplacesTheWordUnderTheMouseAndNothingElse) {
  know("the\ncat\nten\ntea\ntoe\n");
  EXPECT_EQ(after(L"teh cat {\\C1;teh}", {rightClick(9), L"!click 62002", expectUnderlined({L"teh"})}),
            L"teh cat {\\C1;the}");
  // A change of colour doesn't end a word: "a" and the red "tea" are checked together as atea,
  // which is wrong although tea is known.
  EXPECT_EQ(
      after(L"a{\\C1;tea b} teh", {L"!key end", rightClick(8), L"!click 62003", expectUnderlined({L"atea"})}),
      L"a{\\C1;tea b} toe");
  // The second menu is opened on cat, so the suggestion for teh from the first one must be
  // forgotten.
  EXPECT_EQ(after(L"teh cat",
                  {rightClick(1), L"!esc", rightClick(5), L"!esc", command(TextCommand::FirstSuggestion)}),
            L"teh cat")
      << "the last word was right";
}

// The panel's menu is for the word at the caret, and may stay open while others type.
TEST_F(Spelling, LeavesAWordAloneThatHasChangedSinceItWasChecked) {
  know("the\n");
  const auto buildMenu = [](InplaceSession& session) {
    CMenu menu;
    menu.CreatePopupMenu();
    errorWordsOf(&session)->buildSpellingMenu(menu);
  };
  // Both words have to be checked before the menu is built, or it would have no error to offer
  // suggestions for.
  const EditStep settle = expectUnderlined({L"teh", L"hte"});
  EXPECT_EQ(after(L"teh hte", {settle, L"!key end", buildMenu, command(TextCommand::FirstSuggestion)}),
            L"teh the");
  // The x makes the word htex, so the suggestion made for hte no longer applies and the command
  // must do nothing.
  EXPECT_EQ(
      after(L"teh hte", {settle, L"!key end", buildMenu, L"!type x", command(TextCommand::FirstSuggestion)}),
      L"teh htex");
}

TEST_F(Spelling, LearnsAndIgnoresWords) {
  know("the");
  // One click on the first abc clears both of them, while the second click teaches xyz. Typing
  // still reaches the text after the dictionary command.
  after(L"abc xyz abc", {rightClick(1), L"!click 64546", expectUnderlined({L"xyz"}), rightClick(5),
                         L"!click 64545", expectUnderlined({}), command(TextCommand::EditDictionaries),
                         L"!type xyzz", expectUnderlined({L"xyzzabc"})});
  EXPECT_TRUE(checker().knows(L"xyz"));
  // Ignoring ended with the session, so abc is wrong again, whereas xyz stays known.
  after(L"abc xyz", {expectUnderlined({L"abc"})});
  know("");
  std::string words;
  host.machine.files.read(L"C:\\words.txt", words);
  EXPECT_EQ(words, "");
}

TEST_F(Spelling, LeavesWordsFromAbroadAsTheyAre) {
  host.machine.ansiCodePage = "windows-932";
  // The last word has no line end, so adding abc must supply one first, and the other bytes must
  // stay as they are under this code page.
  know("T\xFCr\nMa\xDF");
  after(L"abc", {rightClick(1), L"!click 64545"});
  std::string words;
  host.machine.files.read(L"C:\\words.txt", words);
  EXPECT_EQ(words, "T\xFCr\nMa\xDF\nabc\n");
}

TEST_F(Spelling, KnowsWordsInWhicheverLettersTheyCame) {
  // One word is stored with a combining mark and one without; each must be found in the other form
  // too.
  know("Tu\u0308r\nGr\u00F6\u00DFe\n");
  for (const wchar_t* word : {L"T\u00FCr", L"Tu\u0308r", L"Gro\u0308\u00DFe"})
    EXPECT_TRUE(checker().knows(word)) << word;
}

TEST_F(Spelling, KnowsWordsInTitles) {
  know("Ma\u00DFstab\n");
  checker().addToDictionary(L"au\u00DFen");
  // In capitals, ß may be written SS or ẞ, for words from the file and added ones alike. Massstab
  // isn't all capitals, so it stays wrong.
  for (const wchar_t* word : {L"MASSSTAB", L"AUSSEN", L"MA\u1E9ESTAB"}) EXPECT_TRUE(checker().knows(word));
  EXPECT_FALSE(checker().knows(L"Massstab"));
}

TEST_F(Spelling, FollowsADictionaryThatHasChangedMeanwhile) {
  know("the");
  // Teaches the checker directly, behind the editor's back; the menu opened next must already
  // treat abc as right.
  const auto learn = [](InplaceSession&) { checker().addToDictionary(L"abc"); };
  after(L"abc", {expectUnderlined({L"abc"}), learn, rightClick(1), L"!esc", expectUnderlined({})});
  EXPECT_EQ(shown().find(L"Ignore All"), std::wstring::npos);
}

TEST_F(Spelling, ChecksLinesAndTextsOfDimensionsToo) {
  know("one");
  KxDbText line;
  line.setTextStyle(drawing.database->textstyle());
  line.setHeight(10);
  line.setPosition({300, 200, 0});
  line.setTextString(L"one oen");
  during({expectUnderlined({L"oen"}), rightClick(5), L"!click 62000"},
         [&] { return editor.editText(&line, nullptr, true, 0); });
  EXPECT_EQ(line.textString(), L"one one");

  type({L"dimaligned", L"10,10", L"110,10", L"60,40"});
  const auto dimension = newest<KxDbDimension>(KxDb::kForWrite);
  // The <> between the words must not be underlined.
  dimension->setDimensionText(L"one <> tow");
  during({expectUnderlined({L"tow"})}, [&] { return editor.editDimensionText(dimension.get(), false); });
}

TEST_F(Spelling, IsSilentWhereItIsOffOrThereIsNoChecker) {
  // No know() yet, so even unknown words stay plain.
  after(L"abc", {expectUnderlined({}), L"!type xyz ", expectUnderlined({})});
  know("the");
  after(L"abc", {expectUnderlined({L"abc"}), command(TextCommand::ToggleSpelling), expectUnderlined({}),
                 command(TextCommand::ToggleSpelling), expectUnderlined({L"abc"})});
}

TEST_F(Spelling, RestsOnceEverythingIsChecked) {
  know("the");
  const auto rest = [&](InplaceSession&) {
    // The first call lets pending work finish; after the log is cleared, another twenty runs of
    // the pump must not start any drawing of transients.
    underlined();
    host.machine.calls.clear();
    underlined();
    EXPECT_EQ(host.machine.calls.count(L"beginTransients"), 0U);
  };
  after(L"abc", {rest, command(TextCommand::ToggleSpelling), L"!type xyz", rest});
}

TEST_F(Spelling, LeavesLabelsStacksAndNumbersAlone) {
  know("one");
  // xx is a list label, "on" and "e" join to one across the formatting, and the stacked 1/2
  // separates ab from cd, which makes two wrong words.
  after(L"xx)\tone\\P{\\L on}e 12.5 ab{\\H0.7x;\\S1/2;}cd", {expectUnderlined({L"ab", L"cd"})});
}

TEST_F(Spelling, UnderlinesEachPartOfABrokenWord) {
  know("one");
  checker().currentMode = CVrSpellChecker::kTakesAnyCharacter;
  const KxDbObjectId id = addMText(L"汉字汉字\u3000汉字汉字");
  // The temporary pointer closes the text at the end of this statement, before edit() needs it.
  KxDbObjectPointer<KxDbMText>(id, KxDb::kForWrite)->setWidth(60);
  edit(id, {[&](InplaceSession& session) {
         const int lines = session.model->paragraphAt(0)->lines.count();
         // Without a break the comparison below would prove nothing about broken words.
         EXPECT_GT(lines, 1);
         EXPECT_EQ(underlined().size(), static_cast<std::size_t>(lines));
       }});
}

}  // namespace
