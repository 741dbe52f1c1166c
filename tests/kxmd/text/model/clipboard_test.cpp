/*
 * Text is copied from one editor and pasted into another through the clipboard of a simulated
 * machine, and the target is compared as contents codes. The bytes can be taken off the clipboard,
 * changed and put back under a window of this or another process, which lets the tests play older,
 * foreign and damaged copies. The first fixture holds both editors and these helpers; the second
 * adds a rich sample stream and a check that the target is still usable. Source and target start
 * with the same style and height, so a test that needs a difference sets it itself.
 */
#include "access/clipboard_access.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/fields/field_evaluators.h"
#include "kxdb/text_style.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/windows.h"
#include "tests/support/host_test.h"
#include "tests/support/random_numbers.h"
#include "text/model/clipboard_format.h"
#include "text/model/pasted_text.h"
#include "text/model/text_editor.h"
#include "text/model/text_stream.h"

namespace {

// Two texts under edit, and what goes from one to the other.
class TextClipboard : public DocumentTest {
 protected:
  TextClipboard() {
    // The field's result shows whether it still holds an object after the paste, without comparing
    // ids.
    host.fieldEvaluators.byName[L"Named"] = [](std::wstring_view, const KxDbField& field) {
      return std::wstring(field.getData(L"ObjectPropertyId") ? L"object" : L"nothing");
    };
    for (TextEditor* editor : {&source, &target}) {
      editor->mtext()->setTextStyle(drawing.database->textstyle());
      editor->mtext()->setTextHeight(2.5);
    }
  }

  // Every test must have closed the clipboard and released its memory by now, also after a refused
  // paste. The counts are read before the base class tears down.
  void TearDown() override {
    for (const wchar_t* kind : {L"open clipboard", L"global memory", L"locked memory"})
      EXPECT_EQ(host.machine.ledger.count(kind), 0) << text::toUtf8(kind);
    DocumentTest::TearDown();
  }

  // Offsets count from 1.
  static TextEditorLocation at(TextEditor& editor, int offset) {
    TextEditorLocation location(editor);
    EXPECT_TRUE(location.setCharOffset(offset, TextSide::Start));
    return location;
  }

  void emptyClipboard(HWND owner) {
    const ClipboardAccess clipboard(owner);
    // On Windows this makes the window that opened the clipboard its owner, so the owner passed in
    // decides from which process the data seems to come.
    EmptyClipboard();
  }

  // Takes the characters from the first offset up to, but not including, the one at end. The
  // clipboard is emptied first, so that a copy that fails yields no bytes instead of those of an
  // earlier one.
  std::vector<BYTE> copied(int from, int end) {
    emptyClipboard(window);
    source.setSelectionRange(at(source, from), at(source, end));
    source.copyToClipboard(window);
    return ClipboardAccess(window).read(textClipboardFormat()).value_or(std::vector<BYTE>());
  }

  // Emptying and writing open the clipboard one after the other; the first access has ended before
  // the second begins.
  void put(const std::vector<BYTE>& bytes, HWND owner) {
    emptyClipboard(owner);
    EXPECT_TRUE(ClipboardAccess(owner).write(textClipboardFormat(), bytes));
  }

  // Starts from fresh contents each time, so nothing of an earlier paste remains. Tests that paste
  // into what is already there call the editor directly.
  bool paste(std::wstring_view contents, int caret, PasteMode mode = PasteMode::Everything) {
    target.mtext()->setContents(contents);
    target.setCaret(at(target, caret));
    return target.pasteFromClipboard(window, mode, false);
  }

  static std::wstring contentsOf(TextEditor& editor) {
    KxArray<KxDbField*> fields;
    return std::wstring(editor.writeContents(fields, false).view());
  }

  // The characters without list labels.
  static std::wstring textOf(const TextEditor& editor) {
    std::wstring text;
    // The location is read before the check for a next one, so the text at the last location is
    // included. Breaks show up as the two characters \\P.
    for (TextEditorLocation at = editor.startLocation();; at = at.next(LineEnds::Skip)) {
      if (at.getFragment() && !editor.isInListLabel(at)) text += at.getFragment()->text().view();
      if (!at.hasNext()) return text;
    }
  }

  TextEditor source;
  TextEditor target;
  const HWND window = host.machine.windows.create({});
  // Another process number makes data owned by this window count as coming from elsewhere.
  const HWND foreignWindow = host.machine.windows.create({.process = kThisProcess + 1});
};

TEST_F(TextClipboard, PastesWhatWasSelected) {
  using enum PasteMode;
  const struct {
    const wchar_t* copied;
    // A paragraph break and a stack take one offset each: in abc\\Pdef, 2 to 6 covers b, c, the
    // break and d.
    int from, end;
    // SingleLine turns tabs, line breaks and paragraph breaks into spaces and writes stacks as
    // plain text, so 1/2, a tab and b become 1/2 b.
    PasteMode mode;
    // When a formatted paragraph is pasted whole, y moves into the next one, where \\pq* resets
    // the alignment so that y is not centred as well.
    const wchar_t* result;  // between x and y
  } cases[] = {
      {L"one two\\P", 5, 8, Everything, L"xtwoy\\P"},  // to the end of the paragraph, but not the whole
      {L"one two\\P", 1, 8, Everything, L"xone two\\Py\\P"},
      {L"abc\\Pdef\\P", 2, 6, Everything, L"xbc\\Pdy\\P"},
      {L"abc\\Pdef\\Pghi\\P", 2, 12, Everything, L"xbc\\Pdef\\Pghi\\Py\\P"},
      {L"a{\\Lb}c\\P", 1, 3, Everything, L"xa{\\Lb}y\\P"},
      {L"a{\\Lb}c\\P", 1, 3, WithoutCharacterFormat, L"xaby\\P"},
      {L"\\pxqc;a{\\Lb}\\P", 1, 3, Everything, L"\\pxqc;xa{\\Lb}\\P\\pq*;y\\P"},
      {L"\\pxqc;a{\\Lb}\\P", 1, 3, WithoutCharacterFormat, L"\\pxqc;xab\\P\\pq*;y\\P"},
      {L"\\pxqc;a{\\Lb}\\P", 1, 3, WithoutParagraphFormat, L"xa{\\Lb}\\Py\\P"},
      {L"\\pxqc;a{\\Lb}\\P", 1, 3, WithoutFormat, L"xab\\Py\\P"},
      {L"a{\\H0.7x;\\S1/2;}\tb\\P{\\W2;c}\\Nd\\P", 1, 8, SingleLine, L"xa1/2 b c y\\P"},
      {L"{\\H0.7x;\\S\\{a\\\\/b\\;\\};}c\\P", 1, 2, SingleLine, L"x\\{a\\\\/b;\\}y\\P"},
      {L"a\\Pb\\P", 1, 4, SingleLineEntry, L"\\pxse1;xa\\Pb\\P\\ps*;y\\P"},
      {L"a{\\H0.7x;\\S1/2;}b\\P", 1, 3, Everything, L"xa{\\H0.7x;\\S1/2;}y\\P"},
  };
  for (const auto& one : cases) {
    source.mtext()->setContents(one.copied);
    copied(one.from, one.end);
    ASSERT_TRUE(paste(L"xy\\P", 2, one.mode));
    EXPECT_EQ(contentsOf(target), one.result) << text::toUtf8(one.copied);
    // The caret must end up behind the pasted text, right before y.
    EXPECT_EQ(target.anchor().getFragment()->text(), L"y");
    // Committing must not change what was already written out.
    target.commit();
    EXPECT_EQ(contentsOf(target), one.result);
  }
}

TEST_F(TextClipboard, FitsTextOfAnotherHeight) {
  target.mtext()->setTextHeight(5);
  source.mtext()->setContents(L"\\pxi1,l2,sm1.5,t3;{\\H2x;a}\\P");
  std::vector<BYTE> bytes = copied(1, 2);
  ASSERT_TRUE(paste(L"y\\P", 1));
  EXPECT_EQ(contentsOf(target), L"\\pxi1,l2,sm1.5,t3;{\\H2x;a}\\P\\pi0,l0,s*,tz;y\\P");
  // Indents and heights grow with the text, by 5 / 2.5 = 2: the indent of 2 heights was 5 in the
  // source and is 10 here.
  EXPECT_EQ(target.paragraphAt(0)->format.leftIndent, 10);
  EXPECT_EQ(target.startLocation().getFragment()->attributes()->height(), 10);

  // Older copies don't say how high their text was.
  bytes.resize(bytes.size() - sizeof(double));
  put(bytes, window);
  ASSERT_TRUE(paste(L"y\\P", 1));
  EXPECT_EQ(target.paragraphAt(0)->format.lineSpacing.factor, 3);
}

TEST_F(TextClipboard, TakesListLabelsOnlyWithTheirWholeParagraph) {
  const auto makeList = [](TextEditor& editor, int paragraph, unsigned number) {
    ListNumberingState& state = editor.paragraphAt(paragraph)->listState;
    state.depth = 1;
    state.levels[0].setNumberingType(kDecimal);
    state.counters[0] = number;
    // The label is three characters long: the number, the point and the tab. They count as offsets
    // too.
    state.labelLength = 3;
    editor.paragraphAt(paragraph)->buildListLabel();
  };
  source.mtext()->setContents(L"ab\\Pcd\\Pef\\P");
  for (int i = 0; i < 3; ++i) makeList(source, i, i + 1);
  // With the labels counted, a is at 4, its break at 6, c at 10 and f at 17. The third paragraph
  // is cut short, so its e joins y without a label.
  copied(4, 17);  // from the a to behind the e
  ASSERT_TRUE(paste(L"y\\P", 1));
  EXPECT_EQ(contentsOf(target), L"1.\tab\\P2.\tcd\\Pey\\P");
  // Starting one later leaves out the a, so the first paragraph is no longer whole and loses its
  // label; the second keeps its own.
  copied(5, 17);
  ASSERT_TRUE(paste(L"y\\P", 1));
  EXPECT_EQ(contentsOf(target), L"b\\P2.\tcd\\Pey\\P");

  // Up to where a line wraps.
  source.mtext()->setWidth(20);
  source.mtext()->setContents(L"1.\\tab cdefgh\\P");
  makeList(source, 0, 1);
  source.paragraphAt(0)->removeListLabelFragments();
  ASSERT_EQ(source.paragraphAt(0)->lines.count(), 2);
  emptyClipboard(window);
  source.setSelectionRange(source.paragraphStartLocation(0),
                           TextEditorLocation(source, 0, 1).previous(LineEnds::Stop));
  source.copyToClipboard(window);
  ASSERT_TRUE(paste(L"y\\P", 1));
  EXPECT_EQ(contentsOf(target), L"ab y\\P");

  // Into a list: the caret stays behind what was pasted.
  copied(4, 5);
  target.mtext()->setContents(L"xy\\Pz\\P");
  makeList(target, 0, 7);
  makeList(target, 1, 8);
  // Both paragraphs share one list, which the last check of this test relies on.
  target.paragraphAt(1)->listState.list = target.paragraphAt(0)->listState.list;
  // Behind the label of three and the x at 4, offset 5 is right before y.
  target.setCaret(at(target, 5));
  ASSERT_TRUE(target.pasteFromClipboard(window, PasteMode::Everything, false));
  EXPECT_EQ(contentsOf(target), L"7.\txay\\P8.\tz\\P");
  EXPECT_EQ(target.anchor().getFragment()->text(), L"y");

  // What stood before the caret keeps its number, and the rest of the list knows where it is.
  source.mtext()->setContents(L"ab\\P");
  copied(1, 3);
  // A whole paragraph splits the first one at the caret, between a and y. The y behind the split
  // gets no label, and z moves to index 2.
  ASSERT_TRUE(target.pasteFromClipboard(window, PasteMode::WithoutFormat, false));
  EXPECT_EQ(contentsOf(target), L"7.\txaab\\Py\\P8.\tz\\P");
  EXPECT_EQ(target.paragraphAt(2)->listState.list, target.paragraphAt(0)->listState.list);
}

TEST_F(TextClipboard, GivesTextOfASingleLineTheLookOfItsNewPlace) {
  source.mtext()->setContents(L"{\\L\\C1;ab}\\P");
  std::vector<BYTE> bytes = copied(1, 2);
  // Only the first byte of the copy changes; the rest is pasted as it was written.
  bytes[0] = 'a';
  put(bytes, window);
  ASSERT_TRUE(paste(L"x{\\W2;y}\\P", 2));
  // The a keeps its underline but drops its colour and takes the width factor of y.
  EXPECT_EQ(contentsOf(target), L"x{\\L\\W2;a\\ly}\\P");

  source.mtext()->setContents(L"ab\\P");
  bytes = copied(1, 3);
  bytes[0] = 'a';
  put(bytes, window);
  ASSERT_TRUE(paste(L"\\pxqc;xy\\P", 2));
  // Both halves stay centred: no reset stands before y, unlike after a paste that brings its own
  // paragraph format.
  EXPECT_EQ(contentsOf(target), L"\\pxqc;xab\\Py\\P");
}

TEST_F(TextClipboard, WritesOutMeasuredValuesOutsideOfDimensions) {
  source.mtext()->setContents(L"ab\\P");
  TextEditorFragment& mark = *source.startLocation().getFragment();
  mark.setText(L"<>");
  // Marked by hand as a kept code, so that <> stands for the measured value and is not plain text.
  mark.setKind(TextEditorFragment::kKeptCode);
  source.measurementText = L"12.5";
  copied(1, 2);
  ASSERT_TRUE(paste(L"y\\P", 1));
  EXPECT_EQ(contentsOf(target), L"12.5y\\P");
  target.setCaret(at(target, 2));
  // The last argument is true here, and <> is pasted as it is instead of as 12.5.
  ASSERT_TRUE(target.pasteFromClipboard(window, PasteMode::Everything, true));
  EXPECT_EQ(contentsOf(target), L"12.5<>y\\P");
}

TEST_F(TextClipboard, TakesObjectsOfFieldsOnlyFromThisDrawing) {
  KxDbDatabase other;
  const auto pastedField = [&](KxDbObjectId object, HWND owner) {
    source.mtext()->setContents(L"a\\P");
    auto* field = new KxDbField;
    field->setFieldCode(text::format(L"\\Named Object(%%<\\_ObjId %llu>%%).Area", object.number()));
    TextEditorFragment& fragment = *source.startLocation().getFragment();
    fragment.setKind(TextEditorFragment::kField);
    fragment.setField(field);
    // The copy is made first, under this window; put then replaces it by the same bytes under the
    // given owner.
    put(copied(1, 2), owner);
    if (!paste(L"y\\P", 1)) return KxString(L"not pasted");
    const KxDbField* pasted = target.startLocation().getFragment()->field();
    return pasted ? pasted->getFieldCode(KxDbField::kEvaluatedText) : KxString(L"no field");
  };
  const KxDbObjectId here = drawing.database->layerZero();
  EXPECT_EQ(pastedField(here, window), L"object");
  EXPECT_EQ(pastedField(here, foreignWindow), L"nothing");
  // The object is real but lives in another database, so coming from this process is not enough.
  EXPECT_EQ(pastedField(other.layerZero(), window), L"nothing");
  EXPECT_EQ(pastedField(KxDbObjectId(12345678901234), window), L"nothing");
}

TEST_F(TextClipboard, LeavesTheTextAloneWithoutAnythingToPaste) {
  // Nothing has been copied yet.
  EXPECT_FALSE(paste(L"ab\\P", 2));
  source.mtext()->setContents(L"one\\P");
  copied(1, 3);
  {
    // Holds the clipboard open for another window until the end of the block, so both the paste
    // and the copy have to cope without it.
    const ClipboardAccess elsewhere(foreignWindow);
    EXPECT_FALSE(paste(L"ab\\P", 2));
    source.copyToClipboard(window);
  }
  EXPECT_EQ(contentsOf(target), L"ab\\P");
}

// Streams as nobody should write them.
class DamagedClipboard : public TextClipboard {
 protected:
  DamagedClipboard() {
    source.mtext()->setContents(
        L"a{\\C1;b}\\P\\pxi1,l2,t4,D.8;{\\fArial|b1|i0|c0|p34;c}{\\H0.7x;\\S1/2;}\\Pde\\P");
    ListNumberingState& state = source.paragraphAt(1)->listState;
    state.depth = 2;
    state.levels[0].setNumberingType(kBullet);
    state.levels[1].setNumberingType(kDecimal);
    state.labelLength = 4;
    source.paragraphAt(1)->buildListLabel();
    // Ends behind the d: a and b are 1 and 2, the label of four is 4 to 7, c is 8, the stack 9 and
    // d 11. Colour, font, tabs, list and stack all leave their bytes in the sample.
    bytes = copied(1, 12);
  }

  // Whatever came of it is a text that can be edited, written and laid out.
  void expectSound() {
    for (const auto& paragraph : target.paragraphs()) {
      ASSERT_FALSE(paragraph->lines.isEmpty());
      ASSERT_FALSE(paragraph->lastLine()->fragments.isEmpty());
    }
    EXPECT_TRUE(target.anchor().isInsideText());
    // The checks are repeated after the commit, since a text may look whole and still fail to be
    // written and loaded.
    target.commit();
    ASSERT_TRUE(target.isLoaded());
    EXPECT_TRUE(target.anchor().isInsideText());
  }

  std::vector<BYTE> bytes;
};

TEST_F(DamagedClipboard, IsReadAsFarAsItGoes) {
  put(bytes, foreignWindow);
  ASSERT_TRUE(paste(L"xy\\P", 2));
  const std::wstring whole = textOf(target);
  EXPECT_EQ(whole, L"xab\\Pc1/2\\Pdy\\P");
  // Cuts the stream at each possible length, from nothing to one byte short.
  for (std::size_t length = 0; length < bytes.size(); ++length) {
    put({bytes.begin(), bytes.begin() + length}, foreignWindow);
    const bool isPasted = paste(L"xy\\P", 2);
    const std::wstring text = textOf(target);
    EXPECT_TRUE(isPasted || text == L"xy\\P") << length;
    // The last three characters are y and its \\P. What stands before them must be a beginning of
    // the full result, so a cut may lose text but not alter it.
    EXPECT_TRUE(whole.starts_with(text.substr(0, text.size() - 3))) << length << text::toUtf8(text);
    expectSound();
  }
}

TEST_F(DamagedClipboard, DoesNoHarmWhateverItHolds) {
  RandomNumbers random;
  const BYTE values[] = {0, 1, 0x7F, 0x80, 0xFF};
  for (std::size_t i = 0; i < bytes.size(); ++i)
    for (const auto mode : {PasteMode::Everything, PasteMode::SingleLine}) {
      std::vector<BYTE> changed = bytes;
      // Each byte in turn gets a value from the edges of its range, and about half the time one
      // random bit elsewhere flips too. The result of the paste is ignored, because both taking
      // and refusing are fine as long as the text stays sound.
      changed[i] = values[random() % std::size(values)];
      if (random() % 2) changed[random() % bytes.size()] ^= 1 << random() % 8;
      put(changed, foreignWindow);
      paste(L"xy\\P", 2, mode);
      expectSound();
    }
}

TEST_F(DamagedClipboard, IsRefusedWhenNobodyWritesSuchNumbers) {
  // These three write the records by hand, so that a single number can be wrong while all others
  // are plausible.
  const auto paragraph = [](TextStreamWriter& stream, int tabStops, unsigned depth, double indent) {
    stream.u8(0x11);
    stream.i32(0);
    stream.f64(indent);
    for (int i = 0; i < 2; ++i) stream.f64(0);
    stream.i32(0);
    for (int i = 0; i < 3; ++i) stream.f64(1);
    stream.i32(tabStops);
    stream.u32(depth);
  };
  const auto attributes = [](TextStreamWriter& stream, double height) {
    TextEditorCharAttributes written;
    written.setHeight(height);
    stream.u8(0x21);
    written.writeToStream(stream, 1);
  };
  const auto fragment = [](TextStreamWriter& stream, int offset, int index, int kind) {
    stream.u8(0x31);
    stream.i32(offset);
    stream.i32(index);
    stream.i32(kind);
    stream.string(L"f");
  };
  // The first three rows are accepted, even with an index of -1 or 99. Each later row spoils one
  // number: a count of tab stops, the depth, the indent, the height, the offset or the kind.
  const struct {
    int tabStops;
    unsigned depth;
    double indent, height;
    int offset, index, kind;
    bool isPasted;
  } cases[] = {
      {0, 0, 0, 1, 0, 0, 0, true},         {0, 0, 0, 1, 7, -1, 0, true},  {0, 0, 0, 1, 0, 99, 0, true},
      {1 << 30, 0, 0, 1, 0, 0, 0, false},  {-1, 0, 0, 1, 0, 0, 0, false}, {0, 11, 0, 1, 0, 0, 0, false},
      {0, 0, INFINITY, 1, 0, 0, 0, false}, {0, 0, 0, 0, 0, 0, 0, false},  {0, 0, 0, NAN, 0, 0, 0, false},
      {0, 0, 0, 1, -1, 0, 0, false},       {0, 0, 0, 1, 0, 0, 6, false},  {0, 0, 0, 1, 0, 0, -1, false}};
  for (const auto& one : cases) {
    TextStreamWriter stream;
    paragraph(stream, one.tabStops, one.depth, one.indent);
    attributes(stream, one.height);
    fragment(stream, one.offset, one.index, one.kind);
    // Bytes after the records let a reader that goes too far find something to read instead of the
    // end.
    for (int i = 0; i < 100; ++i) stream.u8('A');
    put(stream.bytes(), foreignWindow);
    EXPECT_EQ(paste(L"xy\\P", 2), one.isPasted) << &one - cases;
    // Neither x nor y contains an f, so finding one proves that the fragment arrived.
    EXPECT_EQ(contentsOf(target).find(L'f') != std::wstring::npos, one.isPasted) << &one - cases;
  }
}

}  // namespace
