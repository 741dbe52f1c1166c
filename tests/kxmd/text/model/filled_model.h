/*
 * Builds models without a layout engine, so that tests know the place of every character
 * beforehand. fill() plays the host: between beginLayout() and endLayout() it appends a column,
 * then paragraphs, lines and one fragment per character. select() and the two readers then work on
 * the finished model.
 */
#pragma once

#include "tests/support/host_test.h"
#include "text/model/services.h"
#include "text/model/text_editor.h"

// Models that are filled by hand through the host's interface. In the texts "/" ends a paragraph and "|"
// wraps a line; every character is 1 wide and every line 1 high, from the origin down.
class FilledModel : public HostTest {
 protected:
  void fill(TextEditor& editor, std::wstring_view text) {
    editor.mtext()->setTextHeight(1);
    TextEditorServices services(editor);
    services.beginLayout();
    TextEditorColumnInternal* column = services.appendColumn();
    TextEditorParagraphInternal* paragraph = services.appendParagraph();
    double top = 0;
    const auto beginLine = [&] {
      KxDbTextEditorLine* line = paragraph->appendLine();
      column->addLine(line);
      // Tops fall by 1 per line: 0, -1, -2. The width starts at 0 and grows with each character
      // that is appended.
      line->setBounds(0, top--, 0, 1);
      return line;
    };
    KxDbTextEditorLine* line = beginLine();
    double x = 0;
    const auto append = [&](const KxString& character, double advance) {
      KxDbTextEditorFragment* fragment = line->appendFragment();
      fragment->setText(character);
      fragment->setAttributes(services.defaultAttributes());
      fragment->setExtents(x, advance, 1);
      x += advance;
      line->setBounds(0, line->top(), x, 1);
      return fragment;
    };
    for (std::size_t i = 0; i < text.size(); ++i) {
      if (text[i] == L'/') append(L"\\P", 0);
      // The new paragraph has to exist before beginLine(), which appends to the current one. The
      // last slash starts neither, or the model would end in an empty paragraph.
      if (text[i] == L'/' && i + 1 < text.size()) paragraph = services.appendParagraph();
      if (text[i] == L'|' || (text[i] == L'/' && i + 1 < text.size())) {
        line = beginLine();
        x = 0;
      } else if (text[i] == L'<') {  // a field up to ">"
        append(L"<", 1)->setKind(KxDbTextEditorFragment::kFieldHead);
        // Each < needs a > behind it, since this loop has no other end. The > itself gets no
        // fragment, so textOf() gives a<12>b/ back as a<12b/.
        while (text[++i] != L'>')
          append(std::wstring(1, text[i]), 1)->setKind(KxDbTextEditorFragment::kFieldContinuation);
      } else if (text[i] != L'/') {
        append(std::wstring(1, text[i]), 1);
      }
    }
    services.endLayout();
  }

  // Selects characters by their offsets, which count from 1.
  static void select(TextEditor& editor, int from, int end) {
    TextEditorLocation anchor(editor), active(editor);
    // A failed check leaves this helper but not the test, which then goes on with the selection it
    // had.
    ASSERT_TRUE(anchor.setCharOffset(from, TextSide::Start) && active.setCharOffset(end, TextSide::Start));
    editor.setSelectionRange(anchor, active);
  }

  static std::wstring contentsOf(TextEditor& editor) {
    KxArray<KxDbField*> fields;
    return std::wstring(editor.writeContents(fields, false).view());
  }

  // The text in the same way.
  static std::wstring textOf(const TextEditor& editor) {
    std::wstring text;
    for (const auto& paragraph : editor.paragraphs())
      for (const auto& line : paragraph->lines) {
        if (line != *paragraph->lines.begin()) text += L'|';
        for (const auto& fragment : line->fragments)
          text += fragment->endsParagraph() ? L"/" : fragment->text().view();
      }
    return text;
  }
};
