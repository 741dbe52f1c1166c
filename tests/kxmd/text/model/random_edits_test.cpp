/*
 * Makes thousands of random edits in an editor, repeats each on a plain list of characters and
 * compares the two. Every 50 edits begin loads a fresh text and takes the list from it.
 * editAtCaret and editRange choose an edit and apply it to both sides; now and then the editor is
 * committed, its structure checked and its lists marked again. The list counts from 0 and
 * character offsets count from 1, hence the steps of one between them.
 */
#include "host/kxcore/documents.h"
#include "platform/machine/machine.h"
#include "platform/machine/windows.h"
#include "tests/kxmd/text/model/loaded_model.h"
#include "tests/support/random_numbers.h"
#include "text/model/pasted_text.h"

namespace {

// Edits a text at random, and does the same to a list of its characters.
class RandomEdits : public LoadedModel {
 protected:
  using Characters = std::vector<std::wstring>;

  void begin() {
    KxDbMText source;
    source.setTextHeight(1);
    source.setTextStyle(drawing.database->textstyle());
    // Two narrow columns make the text wrap and flow on, so edits also meet line and column ends.
    source.setColumnType(KxDbMText::kStaticColumns);
    source.setColumnCount(2);
    source.setColumnWidth(9);
    source.setHeight(12);
    source.setContents(
        L"\\pxi1,l2;Words {\\Lunder}{\\H2x;lined} %%d{\\H0.7x;\\S1/2;}%<\\_FldIdx "
        L"0>%\\P\\pqc;\u00B7\tx%<\\_FldIdx 1>%\\N"
        L"{\\fKestrel Sans|b1|i0|c0|p34;bold {\\H0.7x;\\Sa^;}}\\~end\\P",
        {field(L"a field"), field(L"7")});
    editor.loadFromMText(source, PercentSigns::Keep);
    // The list starts from what the editor made of the contents, so this test judges the edits and
    // not the loading.
    expected = characters();
    findLists();
  }

  // As an editor does after each layout.
  void findLists() {
    for (const auto& paragraph : editor.paragraphs()) {
      const TextEditorLine& line = *paragraph->lineAt(0);
      // Bullet and tab need a third fragment on the line to count as a label.
      if (!line.fragmentAt(0)->isCharacter(L"\u00B7") || line.fragmentCount() < 3) continue;
      if (!line.fragmentAt(1)->isCharacter(L"\t")) continue;
      paragraph->listState.setDepth(1);
      paragraph->listState.levels[0].setNumberingType(kBullet);
      // Bullet and tab; eraseSelectedLabels relies on this length when it removes two entries.
      paragraph->listState.labelLength = 2;
    }
  }

  int behindLabel(int character) const {
    // A place within a label moves to the first one behind it, because paragraphStartLocation
    // leaves the label out. With a label at 20 and 21, both give 22, and 22 stays.
    TextEditorLocation location(editor);
    location.setCharOffset(character + 1, TextSide::Start);
    if (editor.isInListLabel(location)) location = editor.paragraphStartLocation(location.paragraph);
    return location.charOffset(TextSide::Start) - 1;
  }

  void eraseSelectedLabels() {
    const TextEditorSelection& selection = *editor.selection();
    // Runs from the last paragraph to the first, because the offsets come from the editor, which
    // still has its labels. Erasing from the front would shift the entries that later offsets
    // point to.
    for (int i = selection.end().paragraph; i >= selection.start().paragraph; --i) {
      const int start = TextEditorLocation(editor, i).charOffset(TextSide::Start) - 1;
      if (editor.paragraphAt(i)->listState.isInList()) erase(start, start + 2);
    }
  }

  Characters characters() const {
    // One entry for each character offset: a field is a single entry with its whole text, and its
    // continuations are passed over. Entry i thus belongs to offset i + 1.
    Characters all;
    for (const auto& paragraph : editor.paragraphs())
      for (const auto& line : paragraph->lines)
        for (const auto& fragment : line->fragments)
          if (fragment->kind() != TextEditorFragment::kFieldContinuation)
            all.emplace_back(fragmentPlainText(fragment.get(), true).view());
    return all;
  }

  // Gives 0 to end - 1, so end must be above zero. The list meets this because its last paragraph
  // end is not erased.
  int number(int end) { return static_cast<int>(random() % static_cast<unsigned>(end)); }
  template <std::size_t count>
  const wchar_t* oneOf(const wchar_t* const (&items)[count]) {
    return items[number(count)];
  }

  // Where a line wraps, either side of the wrap.
  TextEditorLocation locationOf(int character) {
    TextEditorLocation location(editor);
    EXPECT_TRUE(location.setCharOffset(character + 1, TextSide::Start));
    if (location.line == 0 || location.fragment > 0 || number(2) == 0) return location;
    const TextEditorLocation above = location.previous(LineEnds::Stop);
    // Before a wrap lies the place behind the line's last fragment, which has the same offset.
    // Before a typed break lies the break itself, a different character, so that place must not be
    // used.
    const bool isWrap = above.fragment == above.getLine()->fragmentCount();  // and no typed break
    return isWrap ? above : location;
  }

  void type(int at) {
    const wchar_t* const texts[] = {L"a", L"W",   L" ",   L" ",   L"\u5899", L"\\", L"{",
                                    L"}", L"%%%", L"%%p", L"\\~", L"\t",     L"\\N"};
    const std::wstring text = oneOf(texts);
    editor.cursor().insertText(text);
    // Each of the texts goes in as one character and so becomes one entry. Three are read back in
    // another form; %%p stays as its code.
    expected.insert(expected.begin() + at, text == L"\\N"   ? L"\n"
                                           : text == L"\\~" ? L"\u3000"
                                           : text == L"%%%" ? L"%"
                                                            : text);
  }

  void erase(int begin, int end) {
    // The editor does nothing when asked to delete before the start or to remove the last
    // paragraph end, and the list has to do the same. With five entries, erase(3, 4) works and
    // erase(4, 5) is ignored.
    if (begin < 0 || end >= static_cast<int>(expected.size())) return;
    expected.erase(expected.begin() + begin, expected.begin() + end);
  }

  bool isBehindLabel() const {
    const TextEditorLocation& caret = editor.anchor();
    return caret.getParagraph()->listState.isInList() &&
           caret.charOffset(TextSide::Start) ==
               editor.paragraphStartLocation(caret.paragraph).charOffset(TextSide::Start);
  }

  void editAtCaret(int at) {
    editor.setCaret(locationOf(at));
    editor.cursor().syncInsertionAttributes();
    // Half of the draws fall through to typing; the rest delete forwards, delete backwards or
    // break the paragraph.
    switch (number(6)) {
      case 0:
        editor.cursor().deleteChar(true);
        return erase(at, at + 1);
      case 1:
        if (isBehindLabel()) return;  // an editor ends the list here
        editor.cursor().deleteChar(false);
        return erase(at - 1, at);
      case 2:
        editor.cursor().insertParagraphBreak();
        expected.insert(expected.begin() + at, L"\n");
        return;
      default:
        return type(at);
    }
  }

  void editRange(int begin, int end) {
    // The anchor is at the end and the active side at the beginning, so the selection runs
    // backwards. Equal offsets may leave no selection.
    editor.setSelectionRange(locationOf(end), locationOf(begin));
    TextEditorSelection* selection = editor.selection();
    if (!selection) return;
    // Cases 0 to 9 change the look alone, so the list stays as it is.
    switch (number(15)) {
      case 0:
        return selection->setFont(number(2) ? L"Kestrel Sans" : L"Symbol", false);
      case 1:
        return selection->setHeight(1 + number(3));
      case 2:
        return selection->setBold(number(2));
      case 3:
        return selection->setUnderline(number(2));
      case 4:
        return selection->setColor(KxCmEntityColor(KxCmEntityColor::kByACI, 1 + number(3)));
      case 5:
        return selection->setOblique(number(3) * 5);
      case 6:
        return selection->setWidthFactor(1 + number(2));
      case 7:
        return selection->setAlignment(number(6));
      case 8:
        return selection->setLineSpacing({number(4), 1.0 + number(2)});
      case 9:
        return selection->resetCharFormat();
      case 10:
        // Has to come before the reset, while the paragraphs still know that they are in lists.
        eraseSelectedLabels();
        return selection->resetParagraphFormat();
      case 11:
        selection->toUpper();
        for (int i = begin; i < end; ++i) expected[i] = text::upper(expected[i]);
        return;
      case 12:
        return copyElsewhere(begin, end);
      default:
        if (editor.selectsWholeParagraphs()) {  // their labels go along
          begin = TextEditorLocation(editor, selection->start().paragraph).charOffset(TextSide::Start) - 1;
          end = TextEditorLocation(editor, selection->end().paragraph).charOffset(TextSide::Start) - 1;
        }
        editor.deleteSelection();
        return erase(begin, end);
    }
  }

  TextEditorLocation plainLocationOf(int character) const {
    TextEditorLocation location(editor);
    EXPECT_TRUE(location.setCharOffset(character + 1, TextSide::Start));
    return location;
  }

  // A paragraph that is selected from its start to its end brings that end along, but no empty one behind it.
  void copyElsewhere(int begin, int end) {
    if (begin == end) return;
    Characters copied(expected.begin() + begin, expected.begin() + end);
    const auto isEnd = [](const std::wstring& c) { return c == L"\n"; };
    // Searches backwards from end for a line end and gives the index behind it, or 0 if there is
    // none: where the paragraph that holds end begins. In "ab\ncd\n" an end of 5 gives 3.
    const auto start = std::find_if(expected.rend() - end, expected.rend(), isEnd).base() - expected.begin();
    editor.commit();  // paragraphs are what the layout makes of them
    editor.setSelectionRange(plainLocationOf(begin), plainLocationOf(end));
    // The copy brings the paragraph end along if the range reaches from the paragraph's start up
    // to that end. When whole paragraphs are selected, the range already holds it.
    if (isEnd(expected[end]) && begin <= start && !editor.selectsWholeParagraphs())
      copied.emplace_back(L"\n");
    editor.copyToClipboard(window);
    // At most the index of the last paragraph end, so the pasted text stays in front of it.
    const int at = number(static_cast<int>(expected.size()));
    editor.setCaret(plainLocationOf(at));
    ASSERT_TRUE(editor.pasteFromClipboard(window, PasteMode::Everything, false));
    expected.insert(expected.begin() + at, copied.begin(), copied.end());
  }

  void checkModel() {
    ASSERT_TRUE(editor.isLoaded());
    EXPECT_TRUE(editor.anchor().isInsideText() && editor.active().isInsideText());
    for (const auto& paragraph : editor.paragraphs()) {
      ASSERT_FALSE(paragraph->lines.isEmpty());
      for (const auto& line : paragraph->lines) {
        ASSERT_FALSE(line->fragments.isEmpty());
        for (const auto& fragment : line->fragments) {
          EXPECT_TRUE(fragment->attributes());
          // A paragraph end stands at the very end of its paragraph and nowhere else.
          const bool isLast = line.get() == paragraph->lastLine() && fragment.get() == line->fragments.last();
          EXPECT_EQ(fragment->endsParagraph(), isLast);
          EXPECT_EQ(fragment->isField(), fragment->field() != nullptr);
        }
      }
    }
  }

  const HWND window = host.machine.windows.create({});
  RandomNumbers random;
  Characters expected;
};

TEST_F(RandomEdits, LeaveTheTextAndTheModelWhole) {
  // Stops at the first failure, since editor and list no longer match and later messages would
  // mean little.
  for (int i = 0; i < 10000 && !HasFailure(); ++i) {
    SCOPED_TRACE(i);
    if (i % 50 == 0) begin();
    const int count = static_cast<int>(expected.size());
    const int at = behindLabel(number(count));
    // From 60 characters on there are just range edits, which keeps the text from growing without
    // limit.
    if (number(3) > 0 && count < 60)
      editAtCaret(at);
    else
      editRange(at, behindLabel(std::min(at + number(10), count - 1)));
    // Five of six rounds go on without a check, so that several edits pile up before the next
    // commit.
    if (number(6) > 0) continue;
    // Compared before and after the commit, which tells a faulty edit from a layout that alters
    // the text.
    EXPECT_EQ(characters(), expected);
    editor.commit();
    EXPECT_EQ(characters(), expected);
    checkModel();
    findLists();
  }
}

}  // namespace
