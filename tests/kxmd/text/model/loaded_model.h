/*
 * Loads a text written in a short notation into an editor and reads the model back in the same
 * notation. load builds the contents and their fields, lets the editor lay them out, compares
 * textOf with what was asked for and sets the caret. Tests then edit the shared editor and look at
 * it through textOf, textWithCaret or contents.
 */
#pragma once

#include "host/kxcore/documents.h"
#include "host/kxdb/fields/field_evaluators.h"
#include "kxdb/field.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "tests/support/host_test.h"
#include "text/model/text_editor.h"

// A model of a text that is so narrow that each word stands on a line of its own. The tests write such a text
// as "ab |c<12>^/d/": a bar where a line wraps, a slash at each paragraph's end, fields by what they show,
// and the caret.
class LoadedModel : public DocumentTest {
 protected:
  LoadedModel() {
    // The evaluator returns its request unchanged, so a field shows exactly the text given to
    // field().
    host.fieldEvaluators.byName[L"Say"] = [](std::wstring_view request, const KxDbField&) {
      return std::wstring(request);
    };
  }

  void TearDown() override {
    // The editor is a member and outlives this call, so it has to let go of its paragraphs before
    // the open objects are counted.
    editor.freeParagraphs();
    EXPECT_EQ(host.machine.ledger.count(L"open object"), 0);
    DocumentTest::TearDown();
  }

  static KxDbField* field(std::wstring_view shown) {
    auto* made = new KxDbField;
    made->setFieldCode(L"\\Say " + std::wstring(shown));
    made->evaluate();
    return made;
  }

  void load(std::wstring text) {
    const std::size_t caret = text.find(L'^');
    // The caret goes first, so that its index is also the length of the text before it, which
    // locationIn walks through.
    if (caret != std::wstring::npos) text.erase(caret, 1);
    KxDbMText source;
    source.setTextHeight(1);
    source.setWidth(0.001);
    source.setTextStyle(drawing.database->textstyle());
    KxArray<KxDbField*> fields;
    const std::wstring contents = contentsFor(text, fields);
    source.setContents(contents, fields);
    editor.loadFromMText(source, PercentSigns::Keep);
    // Bars are not part of the contents; they come back from the layout. A bar in the wrong place
    // therefore fails here, before the test proper.
    EXPECT_EQ(textOf(editor), text);
    editor.setCaret(caret != std::wstring::npos ? locationIn(text, caret) : editor.startLocation());
  }

  static std::wstring textOf(const TextEditor& model) {
    std::wstring text;
    for (const auto& paragraph : model.paragraphs())
      for (const auto& line : paragraph->lines) {
        if (line != *paragraph->lines.begin()) text += L'|';
        for (const auto& fragment : line->fragments) text += textOf(*fragment);
      }
    return text;
  }

  std::wstring textWithCaret() const {
    std::wstring text = textOf(editor);
    // A place behind a field matches both at its ">" and at the character after it. Passing over
    // ">" puts the caret outside the field: "<12>^/", not "<12^>/".
    for (std::size_t i = 0; i < text.size(); ++i)
      if (text[i] != L'>' && locationIn(text, i) == editor.anchor()) return text.insert(i, L"^");
    return text;
  }

  // Selects characters by their offsets, which count from 1.
  TextEditorSelection& select(int from, int end) {
    TextEditorLocation anchor(editor), active(editor);
    EXPECT_TRUE(anchor.setCharOffset(from, TextSide::Start) && active.setCharOffset(end, TextSide::Start));
    editor.setSelectionRange(anchor, active);
    // The end offset is exclusive, so select(1, 2) takes one character. The pointer is used
    // unchecked, so the offsets have to enclose something.
    return *editor.selection();
  }

  std::wstring contents() {
    KxArray<KxDbField*> fields;
    return std::wstring(editor.writeContents(fields, false).view());
  }

  TextEditor editor;

 private:
  static std::wstring contentsFor(const std::wstring& text, KxArray<KxDbField*>& fields) {
    std::wstring contents;
    for (std::size_t i = 0; i < text.size(); ++i) {
      if (text[i] == L'<') {
        const std::size_t end = text.find(L'>', i);
        // The index is taken before the field is appended, so "a<x><y>/" becomes a, marker 0,
        // marker 1 and \P.
        contents += L"%<\\_FldIdx " + std::to_wstring(fields.length()) + L">%";
        fields.append(field(std::wstring_view(text).substr(i + 1, end - i - 1)));
        i = end;
      } else if (text[i] == L'/') {
        contents += L"\\P";
      } else if (text[i] != L'|') {
        if (text[i] == L'\\' || text[i] == L'{' || text[i] == L'}') contents += L'\\';
        contents += text[i];
      }
    }
    return contents;
  }

  static std::wstring textOf(const TextEditorFragment& fragment) {
    if (fragment.endsParagraph()) return L"/";
    // The field's first fragment already gives the whole text it shows.
    if (fragment.kind() == TextEditorFragment::kFieldContinuation) return {};
    const std::wstring text(fragment.text().view());
    return fragment.isField() ? L"<" + text + L">" : text;
  }

  TextEditorLocation locationIn(std::wstring_view text, std::size_t end) const {
    TextEditorLocation location(editor);
    for (const wchar_t c : text.substr(0, end)) {
      if (c == L'/')
        location = TextEditorLocation(editor, location.paragraph + 1);
      else if (c == L'|')
        location = TextEditorLocation(editor, location.paragraph, location.line + 1);
      else if (c != L'<' && c != L'>')
        ++location.fragment;
    }
    return location;
  }
};
