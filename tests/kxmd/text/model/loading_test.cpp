/*
 * Checks what an editor makes of an MText and what it gives back. The tests fill source, call
 * loadSource and read the model or the editor's own MText; writeBack then copies the result into
 * source again. Two other ways in are load, for tests that need a caret, and TextEditorServices,
 * through which the last test builds a layout by hand.
 */
#include "tests/kxmd/text/model/loaded_model.h"
#include "text/model/services.h"

namespace {

class Loading : public LoadedModel {
 protected:
  Loading() { source.setTextHeight(1); }

  void loadSource(PercentSigns percentSigns = PercentSigns::Escape) {
    editor.loadFromMText(source, percentSigns);
  }
  // Undoes the escaping that loadSource does by default: "5%" is "5%%%" in the editor and "5%"
  // again in source.
  void writeBack() { copyMTextContentsWithFields(*editor.mtext(), source, PercentSigns::Unescape, &editor); }

  // The fields in the contents are children of the field stored under TEXT. The child comes back
  // open for write, so a test can erase it.
  KxDbObjectPointer<KxDbField> child(int index) {
    KxDbObjectId id;
    source.getField(L"TEXT", id);
    KxDbField* opened = nullptr;
    KxDbObjectPointer<KxDbField>(id)->getChild(index, opened, KxDb::kForWrite);
    return KxDbObjectPointer<KxDbField>(opened);
  }

  KxDbMText source;
};

TEST_F(Loading, GivesFieldsTheirPlacesInAnyOrder) {
  source.setContents(L"%<\\_FldIdx 1>% 5% %<\\_FldIdx 0>%{\\L%<\\_FldIdx 2>%}",
                     {field(L"one"), field(L"two"), field({})});
  loadSource();
  EXPECT_EQ(textOf(editor), L"<two> 5%%% <one><>/");
  // Markers are numbered anew in the order of the text, so index 1, which came first, is now 0.
  // The empty field keeps its marker and its underline.
  EXPECT_EQ(contents(), L"%<\\_FldIdx 0>% 5%%% %<\\_FldIdx 1>%{\\L%<\\_FldIdx 2>%}\\P");
  editor.commit();

  // An editor takes copies while it holds the fields.
  TextEditor copy;
  copy.loadFromMText(*editor.mtext(), PercentSigns::Keep);
  EXPECT_EQ(textOf(copy), textOf(editor));
  copy.freeParagraphs();

  writeBack();
  // The contents show the values in place of the markers, so hasFields is what tells that the
  // fields came along. The last \P is not written back.
  EXPECT_EQ(source.contents(), L"two 5% one{\\L}");
  EXPECT_TRUE(source.hasFields());
}

TEST_F(Loading, RefusesATextWithAFieldThatCannotBeRead) {
  // Something is loaded beforehand to show that a refused text also clears what was there.
  load(L"earlier/");
  source.setContents(L"%<\\_FldIdx 0>%,%<\\_FldIdx 1>%", {field(L"one"), field(L"two")});
  child(0)->erase();
  loadSource();
  EXPECT_FALSE(editor.isLoaded());
  EXPECT_EQ(editor.mtext()->contents(), L"");

  KxDbMText copy;
  // Without an editor the copy succeeds and just lacks the erased field.
  copyMTextContentsWithFields(source, copy, PercentSigns::Keep);
  EXPECT_EQ(copy.contents(), L",two");
}

TEST_F(Loading, MakesOneParagraphOfNothing) {
  loadSource();
  EXPECT_EQ(textOf(editor), L"/");
  writeBack();
  EXPECT_EQ(source.contents(), L"");

  source.setContents(L"%<\\_FldIdx 0>%", {field({})});
  loadSource();
  EXPECT_EQ(textOf(editor), L"<>/");
}

TEST_F(Loading, FoldsCharactersThatWereTypedByNumber) {
  // The doubled backslashes make these codes plain typed text. A code takes four digits, so the b
  // behind 0041 stays a letter, and code 0000 is left as it was typed.
  source.setContents(L"\\\\U+2104\\\\U+0041b\\\\U+0000");
  loadSource();
  editor.foldUnicodeEscapes();
  EXPECT_EQ(textOf(editor), L"\u2104Ab\\U+0000/");
  EXPECT_EQ(editor.startLocation().getFragment()->attributes()->font(), L"ISOCPEUR");
  EXPECT_NE(editor.startLocation().next(LineEnds::Skip).getFragment()->attributes()->font(), L"ISOCPEUR");
}

TEST_F(Loading, PutsTheCaretBackIntoTheText) {
  load(L"one |two |three^/four/");
  editor.mtext()->setWidth(0);
  editor.commit();
  EXPECT_EQ(textWithCaret(), L"one two three^/four/");
  load(L"one/two |three^/");
  // The old place lies beyond the new text, so the caret falls back to the start.
  editor.mtext()->setContents(L"on");
  EXPECT_EQ(textWithCaret(), L"^on/");
}

// Someone may take a column away and put it back.
TEST_F(Loading, KeepsTheHeightsOfColumnsThatAreNotThere) {
  source.setColumnType(KxDbMText::kDynamicColumns);
  source.setColumnHeight(2, 30);
  loadSource();
  EXPECT_EQ(editor.mtext()->getColumnHeight(2), 30);
}

TEST_F(Loading, PlacesTheTextInTheWorld) {
  source.setContents(L"a");
  source.setLocation({3, 4, 0});
  source.setDirection(KxGeVector3d::kYAxis);
  loadSource();
  // The point lies 2 to the right of the location and 1 above it. Turned by a quarter, that is 1
  // to the left and 2 up: (3 - 1, 4 + 2).
  EXPECT_TRUE((editor.layoutToWorld() * KxGePoint3d{5, 5, 0}).isEqualTo({2, 6, 0}));
}

// A text engine may leave out the ends of paragraphs and let lines overlap.
TEST_F(Loading, CompletesWhatItIsGiven) {
  TextEditorServices services(editor);
  services.beginLayout();
  TextEditorColumnInternal* column = services.appendColumn();
  TextEditorCharAttributes symbol = *editor.firstInternedAttributes();
  symbol.setSymbolFont();
  for (int i = 0; i < 2; ++i) {
    KxDbTextEditorLine* line = services.appendParagraph()->appendLine();
    // The lines lie 1 apart but are 1.2 high, so the first reaches 0.2 into the second until
    // endLayout cuts it to 1.
    line->setBounds(0, -i, 2, 1.2);
    column->addLine(line);
    for (const wchar_t* text : {L"\u00B7", L"\t"}) {
      KxDbTextEditorFragment* fragment = line->appendFragment();
      fragment->setText(text);
      fragment->setAttributes(services.internAttributes(symbol.clone()));
    }
  }
  services.endLayout();
  EXPECT_EQ(textOf(editor), L"\u00B7\t/\u00B7\t/");
  EXPECT_DOUBLE_EQ(editor.paragraphAt(0)->lastLine()->height(), 1);
  // The added paragraph end must not take over the symbol font of the fragments before it.
  EXPECT_NE(editor.lastParagraphEnd().getFragment()->attributes()->font(), L"Symbol");
}

}  // namespace
