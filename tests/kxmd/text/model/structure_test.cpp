/*
 * Checks the parts that keep an edited text consistent: deletion across lines and paragraphs, the
 * ordered list of tab stops, and the pool of shared character attributes. Deletion works on places
 * made of paragraph, line and fragment index, and has to leave them valid. The tab stops and the
 * pool both treat values as equal when they differ by no more than rounding.
 */
#include "tests/kxmd/text/model/loaded_model.h"

namespace {

using Structure = LoadedModel;

TEST_F(Structure, DeletesTheSelectedText) {
  struct {
    const wchar_t* text;
    int from[3], to[3];
    const wchar_t* left;
  } const cases[] = {
      {L"abcd/", {0, 0, 1}, {0, 0, 3}, L"ad/"},
      {L"ab |cd/", {0, 0, 1}, {0, 1, 1}, L"a|d/"},
      {L"ab |cd/", {0, 0, 0}, {0, 0, 3}, L"cd/"},
      {L"ab |cd/", {0, 0, 0}, {0, 1, 0}, L"cd/"},
      {L"ab |cd |ef |gh/", {0, 0, 1}, {0, 3, 1}, L"a|h/"},
      {L"ab/cd |ef/gh/ij |kl/", {1, 0, 1}, {3, 1, 1}, L"ab/c|l/"},
      {L"ab/cd/", {0, 0, 2}, {1, 0, 0}, L"ab|cd/"},
      {L"ab/cd/", {0, 0, 0}, {1, 0, 2}, L"/"},
  };
  for (const auto& one : cases) {
    load(one.text);
    const TextEditorLocation from(editor, one.from[0], one.from[1], one.from[2]);
    const TextEditorLocation to(editor, one.to[0], one.to[1], one.to[2]);
    // Given with the later place first, so the deletion has to put the two in order itself.
    editor.setSelectionRange(to, from);
    editor.deleteSelection();
    EXPECT_EQ(textOf(editor), one.left) << text::toUtf8(one.text);
    EXPECT_TRUE(editor.isSelectionEmpty());
    // The place was made before the deletion and must still be usable after it.
    EXPECT_EQ(editor.anchor(), from);
    EXPECT_TRUE(from.isInsideText());
  }
}

TEST_F(Structure, SortsTabStopsAndKeepsOneAtEachPosition) {
  TextEditorTabStops stops;
  EXPECT_TRUE(stops.add(30, 0));
  EXPECT_TRUE(stops.add(10, 1));
  // Differs from 10 by rounding only and so counts as taken. A refused call leaves the list as it
  // was.
  EXPECT_FALSE(stops.add(10.0000000000001, 2));
  // Moves the stop at 10 to 20. The next call fails because 30 belongs to the other stop, and the
  // one after it because there is no index -1.
  EXPECT_TRUE(stops.set(0, 20, 3));
  EXPECT_FALSE(stops.set(0, 30, 3));
  EXPECT_FALSE(stops.set(-1, 5, 0));
  TextEditorTabStops expected;
  expected.add(20, 3);
  expected.add(30, 0);
  EXPECT_TRUE(stops == expected);
}

TEST_F(Structure, SharesAttributesThatLookTheSame) {
  load(L"a/");
  const TextEditorCharAttributes* defaults = editor.firstInternedAttributes();
  // Clones the defaults, changes the clone and hands it over. The pointer that comes back belongs
  // to the editor and may be an older, equal object.
  const auto intern = [&](auto change) {
    std::unique_ptr<TextEditorCharAttributes> attributes(defaults->clone());
    change(*attributes);
    return editor.internAttributes(std::move(attributes));
  };
  EXPECT_EQ(intern([](auto& same) { same.setHeight(1 + 1e-12); }), defaults);
  // With the same font name, the SHX flag alone doesn't make a different look.
  EXPECT_EQ(intern([](auto& same) { same.setFont(same.font(), !same.isShxFont()); }), defaults);
  const TextEditorCharAttributes* tilted = intern([](auto& other) { other.setOblique(350); });
  EXPECT_NE(tilted, defaults);
  EXPECT_EQ(tilted->oblique(), -10);
  EXPECT_EQ(intern([](auto& other) { other.setOblique(-10); }), tilted);

  // The text's own objects may be given again, also when an earlier one is equal.
  const TextEditorCharAttributes* added = editor.addAttributes(*defaults);
  auto* owned = const_cast<TextEditorCharAttributes*>(added);
  // The unique_ptr here holds an object that the editor already owns. Interning has to recognise
  // it and return that very object, neither swapping it for the equal defaults nor letting it be
  // deleted.
  EXPECT_EQ(editor.internAttributes(std::unique_ptr<TextEditorCharAttributes>(owned)), added);
}

}  // namespace
