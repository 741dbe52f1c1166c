/*
 * Searches and replaces inside a running edit and checks the selection, the contents and the
 * messages. Fixed cases cover the wrap at the end of the text, escaping and the look of replaced
 * text. Two random tests follow: one compares replacing all with a plain string replacement, the
 * other with replacing hit by hit, including undo and redo. The searches run as steps of an edit,
 * and a message at the end of a search is a dialog that a later step has to click away.
 */
#include "text/editor/find_replace.h"

#include "tests/kxmd/text/editor/inplace_test.h"
#include "tests/support/random_numbers.h"
#include "text/model/search_pattern.h"

namespace {

class FindInEdit : public InplaceTest {
 protected:
  // The tests count characters from 0 and the model from 1, hence the subtraction. The anchor has
  // to be at the start of the hit and the active end behind it.
  static EditStep find(const wchar_t* text, int selectedFrom, int selectedEnd) {
    return [=](InplaceSession& session) {
      session.findReplace->findNext(kSearchMatchCase, text);
      EXPECT_EQ(session.model->anchorOffset() - 1, selectedFrom);
      EXPECT_EQ(session.model->activeOffset() - 1, selectedEnd);
    };
  }
  static EditStep replace(const wchar_t* text, const wchar_t* by) {
    return [=](InplaceSession& s) { s.findReplace->replaceCurrent(kSearchMatchCase, text, by); };
  }
  static EditStep replaceAll(const wchar_t* text, const wchar_t* by) {
    return [=](InplaceSession& s) { s.findReplace->replaceAll(kSearchMatchCase, text, by); };
  }
  std::wstring after(const wchar_t* before, const std::vector<EditStep>& steps) {
    const KxDbObjectId id = addMText(before);
    edit(id, steps);
    return contentsOf(id);
  }
};

// From offset 2 of abab the search hits 2 to 3, then wraps and hits 0 to 1. The next call would
// pass the place where it began, so it ends the search and leaves the selection alone. A text that
// isn't found leaves the caret where it was.
TEST_F(FindInEdit, GoesRoundOnce) {
  const EditStep isOver = [](InplaceSession& s) { EXPECT_FALSE(s.findReplace->isSearching()); };
  after(L"abab",
        {L"!key right", L"!key right", find(L"a", 2, 3), find(L"a", 0, 1), find(L"a", 0, 1), isOver});
  after(L"abab", {find(L"x", 0, 0), isOver});
}

TEST_F(FindInEdit, ReplacesAsItReadsAndLooks) {
  // The replacement is text and not code: the backslash and the braces come out escaped, so they
  // can't start a code or a group.
  EXPECT_EQ(after(L"a 100 b", {replaceAll(L"100", L"C:\\Plan {%%d}"), L"!click ok"}),
            L"a C:\\\\Plan \\{%%d\\} b");
  EXPECT_EQ(after(L"a {\\C1;100} b 100", {replaceAll(L"100", L"200"), L"!click ok"}), L"a {\\C1;200} b 200");
  EXPECT_NE(shown().find(L"已替换2处。"), std::wstring::npos);
  // The caret stands between the first and the second a. The hit is still taken from the start of
  // the text, so aa at 0 becomes a and the last a stays.
  EXPECT_EQ(after(L"aaa", {L"!key right", replaceAll(L"aa", L"a"), L"!click ok"}), L"aa")
      << "from within a hit";
  // Two calls make one replacement, and the a inside the new xa is not replaced again.
  EXPECT_EQ(after(L"abab", {replace(L"a", L"xa"), replace(L"a", L"xa")}), L"xabab");
  after(L"abab", {replaceAll(L"x", L"y"), L"!click ok"});
  EXPECT_NE(shown().find(L"已替换0处。"), std::wstring::npos);
}

TEST_F(FindInEdit, ReplacesAllInAnyTextAndFromAnyPlace) {
  RandomNumbers numbers;
  // Makes a text of 1 up to the given number of letters. With just a and b, hits are frequent and
  // often overlap.
  const auto some = [&](int most) {
    std::wstring text;
    for (auto i = numbers() % static_cast<unsigned>(most) + 1; i > 0; --i) text += L"ab"[numbers() % 2];
    return text;
  };
  for (int i = 0; i < 60; ++i) {
    const std::wstring text = some(12), pattern = some(2), replacement = some(3);
    std::wstring expected;
    // The plain model of replacing all: go from left to right, continue behind each hit and never
    // look into a replacement. For aaa with aa replaced by b this gives ba.
    for (std::size_t at = 0; at < text.size();) {
      const bool isHit = text.compare(at, pattern.size(), pattern) == 0;
      expected += isHit ? replacement : text.substr(at, 1);
      at += isHit ? pattern.size() : 1;
    }
    // None to five steps to the right, as the result must not depend on where the caret stands.
    std::vector<EditStep> steps(numbers() % 6, L"!key right");
    steps.push_back(replaceAll(pattern.c_str(), replacement.c_str()));
    steps.push_back(L"!click ok");
    EXPECT_EQ(after(text.c_str(), steps), expected)
        << text::toUtf8(text + L" " + pattern + L" " + replacement);
  }
}

// Also what undoing takes back, step by step.
TEST_F(FindInEdit, ReplacesAllAsIfOneByOne) {
  RandomNumbers numbers;
  const auto oneOf = [&](const auto& list) { return list[numbers() % std::size(list)]; };
  constexpr const wchar_t* kPieces[] = {
      L"a",   L"ab",       L"b-",  L" ",     L"{\\C1;a}",          L"{\\H2x;b}",
      L"%%d", L"\\P2.\ta", L"\\P", L"a b a", L"{\\H0.7x;\\S1/2;}", L"\u00E4"};
  constexpr const wchar_t* kPatterns[] = {L"a", L"ab", L"b-", L"a ", L" ", L"a*b", L"a?", L"a.", L"%%d"};
  constexpr const wchar_t* kReplacements[] = {L"", L"x", L"ab", L"a b", L"{%%d}", L"-"};
  constexpr unsigned kOptions[] = {0, kSearchMatchCase, kSearchWholeWord, kSearchWildcards,
                                   kSearchIgnoreWidth | kSearchWholeWord};
  for (int round = 0; round < 40; ++round) {
    // Half of the texts start as a numbered list, whose labels also count as characters for the
    // offsets.
    std::wstring text = numbers() % 2 ? L"\\pxi-3,l3,t3;1.\t" : L"";
    for (auto i = numbers() % 15; i > 0; --i) text += oneOf(kPieces);
    const wchar_t *pattern = oneOf(kPatterns), *replacement = oneOf(kReplacements);
    const unsigned options = oneOf(kOptions);
    const unsigned undone = numbers() % 5, redone = numbers() % 3;
    const double width = numbers() % 2 ? 1000 : 60;
    // Does the same edit on a fresh text with the given way of replacing, and returns the final
    // contents along with all states seen on the way. Text, pattern, options and the numbers of
    // undo steps are drawn before, so both ways get the same.
    const auto result = [&](const Look& replaces) {
      std::wstring seen;
      const auto note = [&](const InplaceSession& session) {
        const TextEditor& model = *session.model;
        // The selection is noted beside the contents, so the two ways also have to leave the caret
        // at the same place.
        seen += text::format(L"%s %d-%d\n", model.mtext()->contents(), model.anchorOffset(),
                             model.activeOffset());
      };
      const EditStep looks = [&](InplaceSession& session) {
        note(session);
        for (unsigned i = 0; i < undone; ++i) session.undo(), note(session);
        for (unsigned i = 0; i < redone; ++i) session.redo(), note(session);
      };
      const KxDbObjectId id = addMText(text);
      KxDbObjectPointer<KxDbMText>(id, KxDb::kForWrite)->setWidth(width);
      // The click closes the message that ends the replacing, before undo and redo are tried. The
      // z typed last shows in the contents where typing would go on.
      edit(id, {replaces, L"!click ok", looks, L"z"});
      return contentsOf(id) + L'\n' + seen;
    };
    const std::wstring together =
        result([&](InplaceSession& s) { s.findReplace->replaceAll(options, pattern, replacement); });
    const std::wstring oneByOne = result([&](InplaceSession& s) {
      // Runs at least once, since the search starts with the first call, and goes on until the
      // search has come round.
      do s.findReplace->replaceCurrent(options, pattern, replacement);
      while (s.findReplace->isSearching());
    });
    EXPECT_EQ(together, oneByOne) << text::toUtf8(
        text::format(L"%s: %s by %s, %u", text, pattern, replacement, options));
  }
}

}  // namespace
