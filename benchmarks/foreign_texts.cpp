#include <benchmark/benchmark.h>

#include "benchmarks/edited_text.h"
#include "text/editor/paste_window.h"
#include "text/editor/plain_text.h"

namespace {

// The same words as other programs write them, each paragraph in bold or not.
std::wstring plainWords(std::int64_t length) {
  std::wstring text = wordsInParagraphs(length);
  for (std::size_t at = text.find(L"\\P"); at != text.npos; at = text.find(L"\\P", at))
    text.replace(at, 2, L"\n");
  return text;
}

void insert(TextEditor& editor, ForeignText text) {
  editor.setCaret(editor.startLocation());
  PastedText pasted = toPastedText(editor, std::move(text), {});
  editor.insertPastedText(pasted, PasteMode::WithoutParagraphFormat);
  editor.commit();
}

void loadFromDrawing(benchmark::State& state) {
  EditedText text({});
  KxDbMText source;
  source.setTextHeight(2.5);
  source.setWidth(200);
  source.setTextStyle(text.document.database->textstyle());
  source.setContents(wordsInParagraphs(state.range(0)));
  for (auto _ : state) text.editor.loadFromMText(source, PercentSigns::Escape);
  state.SetComplexityN(state.range(0));
}

void importPlainText(benchmark::State& state) {
  EditedText text({});
  const std::wstring words = plainWords(state.range(0));
  for (auto _ : state) {
    state.PauseTiming();
    text.editor.mtext()->setContents(L"");
    state.ResumeTiming();
    insert(text.editor, plainText(text.editor, words));
  }
  state.SetComplexityN(state.range(0));
}

void copyAsRichText(benchmark::State& state) {
  EditedText text(wordsInParagraphs(state.range(0)));
  text.editor.setSelectionRange(text.editor.startLocation(), text.editor.lastParagraphEnd());
  CPasteWnd window(nullptr);
  for (auto _ : state)
    if (!window.copySelection(text.editor, {})) std::abort();
  state.SetComplexityN(state.range(0));
}

void pasteRichText(benchmark::State& state) {
  EditedText text(wordsInParagraphs(state.range(0)));
  TextEditor& editor = text.editor;
  editor.setSelectionRange(editor.startLocation(), editor.lastParagraphEnd());
  CPasteWnd window(nullptr);
  if (!window.copySelection(editor, {})) std::abort();
  for (auto _ : state) {
    state.PauseTiming();
    editor.mtext()->setContents(L"");
    state.ResumeTiming();
    insert(editor, window.readClipboard(editor, *editor.firstInternedAttributes(), {}));
  }
  state.SetComplexityN(state.range(0));
}

void sizes(benchmark::internal::Benchmark* benchmark) {
  benchmark->RangeMultiplier(10)->Range(1'000, 100'000)->Complexity()->Unit(benchmark::kMillisecond);
}
BENCHMARK(loadFromDrawing)->Apply(sizes);
BENCHMARK(importPlainText)->Apply(sizes);
BENCHMARK(copyAsRichText)->Apply(sizes);
BENCHMARK(pasteRichText)->Apply(sizes);

}  // namespace
