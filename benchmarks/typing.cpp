/*
 * Shows how the cost of a keystroke grows with the length of the text around it. The text is
 * loaded once, outside the measured loop, and gets a letter longer with each pass.
 */
#include <benchmark/benchmark.h>

#include "host/host.h"
#include "text/model/text_editor.h"

namespace {

// One character typed in the middle of a text of words in paragraphs, with the layout that follows.
void typeCharacter(benchmark::State& state) {
  Host host;
  const Document& document = host.documents.create();
  KxDbMText source;
  source.setTextHeight(2.5);
  source.setWidth(200);
  source.setTextStyle(document.database->textstyle());
  std::wstring contents;
  // Five letters and a blank, and a paragraph's end at every 500th place. That test comes first,
  // for at 1499 both would fit.
  for (int i = 0; i < state.range(0); ++i) contents += i % 500 == 499 ? L"\\P" : i % 6 == 5 ? L" " : L"a";
  source.setContents(contents);
  TextEditor editor;
  editor.loadFromMText(source, PercentSigns::Keep);
  TextEditorLocation middle(editor);
  if (!middle.setCharOffset(static_cast<int>(state.range(0) / 2), TextSide::Start)) std::abort();
  editor.setCaret(middle);
  editor.cursor().syncInsertionAttributes();
  for (auto _ : state) {
    editor.cursor().insertText(L"x");
    editor.commit();
  }
  state.SetComplexityN(state.range(0));
  editor.freeParagraphs();
}

}  // namespace

// The library fits the growth from the lengths given to SetComplexityN.
BENCHMARK(typeCharacter)
    ->RangeMultiplier(10)
    ->Range(1'000, 100'000)
    ->Complexity()
    ->Unit(benchmark::kMillisecond);
