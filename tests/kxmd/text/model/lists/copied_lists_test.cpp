/*
 * Cuts, copies and pastes lines of numbered outlines and checks that the marks come out right.
 * Some tests list their cases; others make random outlines, and written() works out the expected
 * text from levels and words, independently of the numbering under test. Lines go from copyLines()
 * or cutLines() through the clipboard to paste(), with owner as the window for both ways. Random
 * rounds stop at the first failure, so the message shows the text that caused it.
 */
#include <array>

#include "access/clipboard_access.h"
#include "platform/machine/machine.h"
#include "platform/machine/windows.h"
#include "tests/kxmd/text/model/lists/numbered_text.h"
#include "tests/support/random_numbers.h"
#include "text/model/pasted_text.h"

namespace {

// Clauses with sub-clauses, and lines that are moved and copied among them.
class CopiedLists : public NumberedText {
 protected:
  struct Line {
    int level;
    wchar_t word;
  };
  static constexpr int kLevels = 3;
  using Marks = const wchar_t* const[kLevels];
  static constexpr Marks kMarks[] = {{L"1.", L"a)", L"-"},  {L"1.", L"1)", L"(1)"},
                                     {L"A.", L"1.", L"a)"}, {L"\u25CF", L"\u25CB", L"\u25A0"},
                                     {L"1)", L"-", L"a."},  {L"(a)", L"1.", L"\u2022"}};

  int below(std::size_t limit) { return static_cast<int>((random() >> 8) % limit); }
  const Marks& anyMarks() { return kMarks[below(std::size(kMarks))]; }
  std::vector<Line> anyOutline() {
    std::vector<Line> lines{{0, L'o'}};
    // A line lies at most one level below the one before it: after level 0 come 0 or 1, after
    // level 1 come 0 to 2. The outline has three to eight lines and starts on level 0.
    for (int more = 2 + below(6); more > 0; --more)
      lines.push_back(
          {below(std::min(lines.back().level + 2, kLevels)), static_cast<wchar_t>(L'p' + below(8))});
    return lines;
  }

  // Each level has marks of its own, and begins anew below another item.
  static std::wstring written(const std::vector<Line>& lines, const Marks& marks) {
    int numbers[kLevels] = {};
    std::wstring text;
    for (const auto& [level, word] : lines) {
      // A line starts the deeper levels anew. With the first marks, the levels 0, 1, 1, 0 give 1.
      // a) b) 2. in turn.
      std::fill(numbers + level + 1, std::end(numbers), 0);
      const int number = numbers[level]++;
      // Adding to the character works up to 9, which is enough: an outline has at most eight
      // lines, and a copied branch adds one item to its own level.
      for (const wchar_t c : std::wstring_view(marks[level]))
        text += c == L'1' || c == L'a' || c == L'A' ? static_cast<wchar_t>(c + number) : c;
      text += {L'>', word, L'/'};
    }
    return text;
  }

  std::wstring withRemarks(const std::wstring& outline) {
    std::wstring text;
    for (const wchar_t c : outline) {
      text += c;
      if (c != L'/') continue;
      // Up to two remarks follow a line: an empty one, a word, or one that starts like a label but
      // has a blank where a label has its tab.
      for (int more = below(3); more > 0; --more) text += std::array{L"/", L"n/", L"1.1 n/"}[below(3)];
    }
    return text + L"z/";
  }

  void copyLines(int first, int end) {
    {
      // Emptied first, so that a paste cannot find what an earlier copy left. The access ends with
      // this block, before the editor copies.
      const ClipboardAccess clipboard(owner);
      EmptyClipboard();
    }
    // The selection runs from behind the label of first to behind the label of end, so there must
    // be a line at end.
    editor.setSelectionRange(editor.paragraphStartLocation(first), editor.paragraphStartLocation(end));
    ASSERT_TRUE(editor.copyToClipboard(owner));
  }
  void cutLines(int first, int end) {
    copyLines(first, end);
    // Unlinking goes by the selection and therefore comes before the deletion; copying comes
    // before both, while the lines still have their labels.
    numbering.unlinkSelectedParagraphs(false);
    editor.deleteSelection();
  }
  void paste() { ASSERT_TRUE(editor.pasteFromClipboard(owner, PasteMode::Everything, false)); }

  RandomNumbers random;
  const HWND ownWindow = host.machine.windows.create({});
  // A window of another process, so that what is pasted counts as coming from elsewhere.
  const HWND foreignWindow = host.machine.windows.create({.process = kThisProcess + 1});
  HWND owner = ownWindow;
};

TEST_F(CopiedLists, LinesThatArePutBackAtOnceChangeNothing) {
  for (int round = 0; round < 100 && !HasFailure(); ++round) {
    // Only the text itself knows where remarks belonged.
    owner = round % 2 ? ownWindow : foreignWindow;
    std::wstring outline = written(anyOutline(), anyMarks());
    if (owner == ownWindow) outline = withRemarks(outline);
    load(outline);
    // first stops one short of the last paragraph, and end reaches that one at most, as
    // copyLines() needs a line there.
    const int first = below(editor.paragraphCount() - 1),
              end = first + 1 + below(editor.paragraphCount() - 1 - first);
    cutLines(first, end);
    const std::wstring left = textOf(editor);
    paste();
    EXPECT_EQ(textOf(editor), outline) << first << " to " << end << ", out of " << text::toUtf8(left);
  }
}

TEST_F(CopiedLists, StepsGoOnBehindRemarks) {
  const wchar_t* steps = L"->p/1.>a/2.>b/->q/3.>c/->r/4.>d/x/";
  for (int i = 0; i < 7; ++i) {
    load(steps);
    cutLines(i, i + 1);
    paste();
    EXPECT_EQ(textOf(editor), steps) << i;
  }
}

TEST_F(CopiedLists, WhatIsPutWithinALineLeavesItsMark) {
  load(L"1.>ab/1)>x/2)>y/3)>z/");
  copyLines(1, 3);
  editor.setCaret(editor.paragraphStartLocation(0).next(LineEnds::Skip));
  paste();
  // The x joins the line without its mark, y begins a list below item 1, and the rest of the split
  // line becomes item 2 with the old sub-items below it.
  EXPECT_EQ(textOf(editor), L"1.>ax/1)>y/2.>b/1)>x/2)>y/3)>z/");
}

TEST_F(CopiedLists, ClausesTakeTheirRemarksAlong) {
  const wchar_t* remarks = L"1.>A/N/->p/2.>B/M/->q/3.>C/4.>D/";
  const struct {
    const wchar_t* before;
    int first, end;
    bool moves;
    // Counted after the cut, in the text that is left.
    int place;
    const wchar_t* after;
  } cases[] = {
      {remarks, 3, 6, true, 0, L"1.>B/M/->q/2.>A/N/->p/3.>C/4.>D/"},
      {remarks, 3, 6, false, 0, L"1.>B/M/->q/2.>A/N/->p/3.>B/M/->q/4.>C/5.>D/"},
      {remarks, 0, 3, false, 0, L"1.>A/N/->p/2.>A/N/->p/3.>B/M/->q/4.>C/5.>D/"},
      {L"1.>A//N/1)>x/2.>B/1)>y/3.>C/4.>D/", 5, 7, false, 3, L"1.>A//N/1)>y/2.>C/1)>x/3.>B/1)>y/4.>C/5.>D/"},
      {L"1.>A/a)>x/b)>y/2.>B/", 1, 2, false, 0, L"a)>x/1.>A/a)>x/b)>y/2.>B/"},
      {L"1.>A/a)>x/b)>y/2.>B/", 1, 2, true, 0, L"a)>x/1.>A/a)>y/2.>B/"},
  };
  for (const auto& c : cases) {
    load(c.before);
    c.moves ? cutLines(c.first, c.end) : copyLines(c.first, c.end);
    goTo(c.place);
    paste();
    EXPECT_EQ(textOf(editor), c.after) << c.first << " to " << c.end;
  }
}

// With all that is below them, to where others of their level may stand.
TEST_F(CopiedLists, ClausesTakeTheNumbersOfTheirNewPlace) {
  for (int round = 0; round < 100 && !HasFailure(); ++round) {
    std::vector<Line> lines = anyOutline();
    const Marks& marks = anyMarks();
    load(written(lines, marks));
    const int first = below(lines.size() - 1), level = lines[first].level;
    int end = first + 1;
    while (end < std::ssize(lines) && lines[end].level > level) ++end;
    // A branch that reaches the last line has no line behind it at which the selection could end.
    if (end == std::ssize(lines)) continue;
    const std::vector<Line> branch(lines.begin() + first, lines.begin() + end);
    const bool moves = below(2);
    moves ? cutLines(first, end) : copyLines(first, end);
    if (moves) lines.erase(lines.begin() + first, lines.begin() + end);
    const int place = below(lines.size());
    // Two kinds of place are passed over: before a deeper line, where the branch would come
    // between an item and its sub-items, and where the line above is more than one level higher.
    // At the top only level 0 fits.
    if (lines[place].level > level || (place == 0 ? level > 0 : lines[place - 1].level < level - 1)) continue;
    const std::wstring before = textOf(editor);
    goTo(place);
    paste();
    // The plain list of lines gets the same change as the editor, and its marks are then counted
    // from scratch.
    lines.insert(lines.begin() + place, branch.begin(), branch.end());
    EXPECT_EQ(textOf(editor), written(lines, marks))
        << (moves ? "moved to " : "copied to ") << place << " in " << text::toUtf8(before);
  }
}

}  // namespace
