/*
 * Checks text search on two levels: on a plain string, which is cut to what follows the hit, and
 * on a range of an edited text, whose two places are moved around the hit. The string cases settle
 * what counts as a match under the options for case, wildcards, whole words and character width.
 * The range cases settle where a hit may lie among lines, fields, paragraph ends and list labels.
 * Their offsets start at 1; a field or a paragraph end takes one of them, a line break inside a
 * paragraph takes none.
 */
#include "tests/kxmd/text/model/loaded_model.h"
#include "text/model/search_pattern.h"

namespace {

// A hit must leave something behind it, so c isn't found in "abc". A star with more pattern after
// it takes as little as it can: b*d ends at the d of "and". With whole words m*d can't stop at
// "mad" inside "made" and goes on to "made red". A star at the end takes everything but the last
// character.
TEST(FindText, CutsTheTextToWhatFollowsTheHit) {
  constexpr unsigned kWild = kSearchWildcards, kWord = kSearchWholeWord, kWidth = kSearchIgnoreWidth;
  // A letter and its combining marks match as one: "ha" finds nothing where the a carries a
  // separate mark, while h?lt does. A bracket that isn't closed stands for itself, and the
  // backward range [b-a] matches nothing.
  const struct {
    const wchar_t *text, *pattern;
    unsigned options;
    const wchar_t* rest;  // null without a hit
  } cases[] = {
      {L"xABCx", L"abc", 0, L"x"},
      {L"xABCx", L"abc", kSearchMatchCase, nullptr},
      {L"a-b a.b!", L"a.b", 0, L"!"},
      {L"axb a-b!", L"a.b", kWild, L"!"},
      {L"a(b)$!", L"(b)$", 0, L"!"},
      {L"x12y!", L"##@", kWild, L"!"},
      {L"begin and end!", L"b*d", kWild, L" end!"},
      {L"Main frame with M8 bolt and M10 bolt!", L"M*bolt", kWild, L" and M10 bolt!"},
      {L"made red!", L"m*d", kWild | kWord, L"!"},
      {L"begin and end", L"a*", kWild, L"d"},
      {L"the bolt, a bolt!", L"*bolt", kWild, L", a bolt!"},
      {L"xbc!", L"[ab]c", kWild, L"!"},
      {L"xA[b!", L"[A[]b", kWild, L"!"},
      {L"b [ab!", L"[ab", kWild, L"!"},
      {L"b ab]!", L"ab]", kWild, L"!"},
      {L"ab!", L"[b-a]", kWild, nullptr},
      {L"say no", L"~abc", kWild, L"o"},
      {L"xabcx", L"~abc", kWild, nullptr},
      {L"xabcx", L"x~abc", kWild, nullptr},
      {L"90\u00B0 x", L"%%D", 0, L" x"},
      {L"concatenate", L"cat", kWord, nullptr},
      {L"concatenate the cat.", L"cat", kWord, L"."},
      {L"cat nap", L"cat", kWord, L" nap"},
      {L"\uFF21\uFF22\uFF23!", L"abc", kWidth, L"!"},
      {L"\u30AC\u30AC\uFF21b!", L"A?", kWidth | kWild, L"!"},
      {L"\u30AC\u30AB!", L"\u30AB", kWidth, L"!"},  // not the letter inside its form with a mark
      {L"Wa\u0308nde, Ba\u0308nder", L"W\u00E4nde", 0, L", Ba\u0308nder"},
      {L"W\u00E4nde!", L"WA\u0308NDE", kWord, L"!"},
      {L"ha\u0308lt!", L"h?lt", kWild, L"!"},
      {L"ha\u0308lt!", L"[u\u0308\u00E4]l", kWild, L"t!"},
      {L"ha\u0308lt!", L"ha", 0, nullptr},
      {L"\uFF21\u0308\u30AB\u3099x!", L"\u00E4\u30AC", kWidth, L"x!"},
      {L"\u30AB\u3099!", L"\u30AB", kWidth, nullptr},
      {L"e\u0323\u0302x\u0304y!", L"\u1EC7", 0, L"x\u0304y!"},
      {L"e\u0323\u0302x\u0304y!", L"x\u0304", 0, L"y!"},
      {L"Ma\u00DFe, Masse!", L"masse", 0, L"!"},
      {L"\uFF84\uFF9E \uFF84!", L"\u30C8", kWidth, L"!"},  // so with half a letter in two characters
      {L"\uFF84\uFF9E \uFF84!", L"\uFF84", 0, L"!"},
      {L"\uFF84\uFF9Ex!", L"?x", kWild, L"!"},
      {L"\uFF84\uFF9Ex!", L"?", kWild, L"x!"},
      {L"\u845B\U000E0100!", L"\u845B", 0, L"!"},
      {L"abc", L"c", 0, nullptr},
      {L"abc", L"b", 0, L"c"},
      {L"abc", L"", 0, nullptr},
      {L"", L"a", 0, nullptr},
  };
  for (const auto& one : cases) {
    KxString text = one.text;
    const bool found = TextEditor::findText(text, one.pattern, one.options);
    EXPECT_EQ(found, one.rest != nullptr) << one.text << L" " << one.pattern;
    // Without a hit the text has to come back unchanged.
    EXPECT_EQ(text, one.rest ? one.rest : one.text) << one.pattern;
  }
}

TEST(FindText, GivesUpOnAPatternThatTakesForever) {
  // There is no b in the text, so false is the right answer in any case. What counts is that the
  // call returns, although the stars can share out the letters in a vast number of ways.
  KxString text = std::wstring(100'000, L'a');
  EXPECT_FALSE(TextEditor::findText(text, L"*a*a*a*a*b", kSearchWildcards));
}

class FindInRange : public LoadedModel {
 protected:
  // The place of the hit between two characters by their offsets, or nothing.
  std::wstring found(const wchar_t* text, int from, int to, const wchar_t* pattern, unsigned options) {
    load(text);
    // The two places go in as the bounds of the search and come out as the bounds of the hit.
    TextEditorLocation start(editor), end(editor);
    EXPECT_TRUE(start.setCharOffset(from, TextSide::Start) && end.setCharOffset(to, TextSide::Start));
    if (!editor.findInRange(pattern, options, start, end)) return L"";
    return std::to_wstring(start.charOffset(TextSide::Start)) + L"-" +
           std::to_wstring(end.charOffset(TextSide::Start));
  }
};

TEST_F(FindInRange, PutsItsTwoPlacesAroundTheHit) {
  // Characters outside the range still count as neighbours for whole words: "ca" from 1 to 3 of
  // "cat" fails because of the t behind it, and from 4 in "concat |cat" the first "cat" is skipped
  // because of the n before it.
  const struct {
    const wchar_t* text;
    int from, to;
    const wchar_t* pattern;
    unsigned options;
    const wchar_t* hit;
  } cases[] = {
      {L"one |two/", 1, 8, L"two", 0, L"5-8"},
      {L"one |two/", 1, 8, L"e t", 0, L"3-6"},
      {L"<12345> |two/", 1, 6, L"two", 0, L"3-6"},
      {L"a<12>b/", 1, 4, L"a?b", kSearchWildcards, L"1-4"},
      {L"cat/", 1, 3, L"cat", 0, L""},
      {L"cat/", 1, 3, L"ca", 0, L"1-3"},
      {L"cat/", 1, 3, L"ca", kSearchWholeWord, L""},
      {L"concat |cat/", 4, 11, L"cat", kSearchWholeWord, L"8-11"},
      {L"ab/cd/", 1, 6, L"cd", kSearchWholeWord, L"4-6"},
      {L"/ab/", 1, 4, L"*", kSearchWildcards, L"2-4"},
      {L"oha\u0308, |a\u0308h/", 1, 10, L"\u00E4h", 0, L"7-10"},
  };
  for (const auto& one : cases)
    EXPECT_EQ(found(one.text, one.from, one.to, one.pattern, one.options), one.hit) << one.text;
}

TEST_F(FindInRange, PassesOverListLabels) {
  load(L"1.1.x/");
  // Declares the first two characters, "1.", to be the label. The search starts in front of them
  // and must hit the next 1, at index 2.
  editor.paragraphAt(0)->listState.depth = 1;
  editor.paragraphAt(0)->listState.labelLength = 2;
  TextEditorLocation start(editor), end = editor.lastParagraphEnd();
  ASSERT_TRUE(editor.findInRange(L"1", 0, start, end));
  EXPECT_EQ(start.fragment, 2);
}

}  // namespace
