/*
 * Times edits made directly on the text model: one character typed in running text or before many
 * fields, and changes to a whole list. Each timed pass ends with a commit, so the layout that
 * follows is counted. The list edits are small functions handed to one common benchmark, which
 * restores the text and the selection before each of them while the clock stands. Sizes count
 * characters, list items or fields.
 */
#include <benchmark/benchmark.h>

#include "access/clipboard_access.h"
#include "benchmarks/edited_text.h"
#include "text/model/lists/numbering.h"
#include "text/model/pasted_text.h"

namespace {

// Each word higher or lower than the one before.
std::wstring wordsOfManyHeights(std::int64_t length) {
  constexpr double kHeights[] = {3.7, 1.3, 5.1, 0.9, 11, 2.1, 1.7};
  std::wstring contents = L"{";
  // A word with its space has 6 characters, so i / 6 numbers the words, and the seven heights
  // start over at i = 42. The height codes aren't counted in the length.
  for (int i = 0; i < length; i += 6)
    contents += text::format(L"\\H%.1f;aaaaa ", kHeights[i / 6 % std::size(kHeights)]);
  return contents + L"}";
}

// One character typed in the middle of a text, with the layout that follows.
void typeCharacter(benchmark::State& state, std::wstring (*contents)(std::int64_t length)) {
  EditedText text(contents(state.range(0)));
  TextEditor& editor = text.editor;
  TextEditorLocation middle(editor);
  // Without the check, a failed move would have the typing measured at some other place.
  if (!middle.setCharOffset(static_cast<int>(state.range(0) / 2), TextSide::Start)) std::abort();
  editor.setCaret(middle);
  editor.cursor().syncInsertionAttributes();
  for (auto _ : state) {
    editor.cursor().insertText(L"x");
    editor.commit();
  }
  state.SetComplexityN(state.range(0));
}

std::wstring listItems(std::int64_t count) {
  std::wstring contents;
  // The labels are plain text, \"1.\" and a tab, until a detection turns them into a list. Each
  // item ends its paragraph, so an empty one follows the last.
  for (int i = 1; i <= count; ++i) contents += std::to_wstring(i) + L".\tabc\\P";
  return contents;
}

// An edit of nearly all paragraphs of a list, with the layout that follows.
void editParagraphs(benchmark::State& state,
                    void (*edit)(TextEditor& editor, TextEditorNumbering& numbering)) {
  EditedText text(listItems(state.range(0)));
  TextEditor& editor = text.editor;
  const KxString contents = editor.mtext()->contents();
  for (auto _ : state) {
    state.PauseTiming();
    // Each edit changes the text, so it is put back first. The numbering is then made for the
    // restored text, and the selection comes last, when the paragraphs are final.
    editor.mtext()->setContents(contents);
    TextEditorNumbering numbering(editor);
    numbering.detectAllLists(LabelSeparator::Tab);
    editor.setSelectionRange(editor.paragraphStartLocation(1), editor.lastParagraphEnd());
    state.ResumeTiming();
    edit(editor, numbering);
    editor.commit();
  }
  state.SetComplexityN(state.range(0));
}

void recognise(TextEditor&, TextEditorNumbering& numbering) {
  // The lists were already detected during the preparation; clearing them gives the detection its
  // full work again.
  numbering.clearAllLists();
  numbering.detectAllLists(LabelSeparator::Tab);
}
void deleteAll(TextEditor& editor, TextEditorNumbering& numbering) {
  // Has to come first, as it goes by the selection, which the deletion takes away.
  numbering.unlinkSelectedParagraphs(false);
  editor.deleteSelection();
}
void goDeeper(TextEditor&, TextEditorNumbering& numbering) { numbering.shiftLevelOnTab(true); }
void unlink(TextEditor&, TextEditorNumbering& numbering) { numbering.setListType(kNotNumbered); }
void changeType(TextEditor&, TextEditorNumbering& numbering) { numbering.setListType(kLowerLetters); }
void copyAndPaste(TextEditor& editor, TextEditorNumbering& numbering) {
  editor.copyToClipboard(nullptr);
  const int first = editor.anchor().paragraph, count = editor.paragraphCount();
  // Gives up the selection, so that the paste inserts instead of replacing the copied paragraphs.
  editor.setCaret(editor.anchor());
  if (!editor.pasteFromClipboard(nullptr, PasteMode::Everything, false)) std::abort();
  // The growth in paragraphs tells how far the paste reached. With first = 1 and a count that went
  // from 4 to 6, paragraphs 1, 2 and 3 are linked.
  for (int i = first; i <= first + editor.paragraphCount() - count; ++i) numbering.linkToPreviousList(i);
}

void typeAmongFields(benchmark::State& state) {
  EditedText text({});
  std::wstring contents;
  KxArray<KxDbField*> fields;
  for (int i = 0; i < state.range(0); ++i) {
    // The number in the text is the field's place in the array, so both must grow together; 3
    // gives \"%<\\_FldIdx 3>% \".
    contents += text::format(L"%%<\\_FldIdx %d>%% ", i);
    fields.append(new KxDbField);
    fields.last()->setFieldCode(L"\\AcVar TEXTSIZE");
  }
  text.editor.mtext()->setContents(contents, fields);
  // Before the first field, so each character typed moves all of them.
  text.editor.setCaret(text.editor.startLocation());
  for (auto _ : state) {
    text.editor.cursor().insertText(L"x");
    text.editor.commit();
  }
  state.SetComplexityN(state.range(0));
}

void sizes(benchmark::internal::Benchmark* benchmark) {
  benchmark->RangeMultiplier(10)->Range(1'000, 100'000)->Complexity()->Unit(benchmark::kMillisecond);
}
BENCHMARK_CAPTURE(typeCharacter, plain, wordsInParagraphs)->Apply(sizes);
BENCHMARK_CAPTURE(typeCharacter, manyHeights, wordsOfManyHeights)->Apply(sizes);

void paragraphCounts(benchmark::internal::Benchmark* benchmark) {
  // The library adds the powers of 4 between the ends, so the counts are 1,000, 1,024, 4,096 and
  // 16,000.
  benchmark->RangeMultiplier(4)->Range(1'000, 16'000)->Complexity()->Unit(benchmark::kMillisecond);
}
BENCHMARK(typeAmongFields)->Apply(paragraphCounts);
BENCHMARK_CAPTURE(editParagraphs, recognise, recognise)->Apply(paragraphCounts);
BENCHMARK_CAPTURE(editParagraphs, deleteAll, deleteAll)->Apply(paragraphCounts);
BENCHMARK_CAPTURE(editParagraphs, goDeeper, goDeeper)->Apply(paragraphCounts);
BENCHMARK_CAPTURE(editParagraphs, unlink, unlink)->Apply(paragraphCounts);
BENCHMARK_CAPTURE(editParagraphs, changeType, changeType)->Apply(paragraphCounts);
BENCHMARK_CAPTURE(editParagraphs, copyAndPaste, copyAndPaste)->Apply(paragraphCounts);

}  // namespace
