/*
 * Fixture for tests of lists, with an editor and a numbering that works on it. Text goes in
 * through loadPlain() as mere characters or through load() with its lists detected, and textOf()
 * gives it back in the same notation for comparison. The text height is 1, so indents can be
 * checked as small numbers.
 */
#pragma once

#include "host/kxcore/documents.h"
#include "tests/support/host_test.h"
#include "text/model/lists/numbering.h"
#include "text/model/text_editor.h"

// A text with lists, written as "1.>a/2.>b/" with its labels, ">" for a tab and "/" for each paragraph's end.
class NumberedText : public DocumentTest {
 protected:
  NumberedText() {
    editor.mtext()->setTextStyle(drawing.database->textstyle());
    editor.mtext()->setTextHeight(1);
  }

  void loadPlain(std::wstring_view text) {
    std::wstring contents;
    for (const wchar_t c : text) contents += c == L'/' ? L"\\P" : std::wstring(1, c == L'>' ? L'\t' : c);
    editor.mtext()->setContents(contents);
    ASSERT_EQ(textOf(editor), text);
    editor.setCaret(editor.startLocation());
  }

  void load(std::wstring_view text) {
    loadPlain(text);
    numbering.detectAllLists(LabelSeparator::Tab);
    // Detection must not alter the text, so labels have to be written with their tab here.
    ASSERT_EQ(textOf(editor), text);
  }

  static std::wstring textOf(const TextEditor& model) {
    std::wstring text;
    for (const auto& paragraph : model.paragraphs())
      for (const auto& line : paragraph->lines)
        for (const auto& fragment : line->fragments)
          text += fragment->endsParagraph()      ? L"/"
                  : fragment->isCharacter(L"\t") ? L">"
                                                 : fragment->text().view();
    return text;
  }

  // Behind the label.
  void goTo(int paragraph) { editor.setCaret(editor.paragraphStartLocation(paragraph)); }
  // Reaches from before the first label to just before the last paragraph's end, unlike goTo(),
  // which stands behind a label.
  void select(int first, int last) {
    const TextEditorParagraph& end = *editor.paragraphAt(last);
    editor.setSelectionRange(
        TextEditorLocation(editor, first),
        TextEditorLocation(editor, last, end.lines.count() - 1, end.lastLine()->fragmentCount() - 1));
  }

  TextEditor editor;
  // Declared behind editor, which has to exist when this is constructed.
  TextEditorNumbering numbering{editor};
};
