#include <benchmark/benchmark.h>

#include "host/host.h"
#include "text/model/text_editor.h"

namespace {

std::wstring wordsInParagraphs(std::int64_t length) {
  std::wstring contents;
  for (int i = 0; i < length; ++i) contents += i % 500 == 499 ? L"\\P" : i % 6 == 5 ? L" " : L"a";
  return contents;
}

// Each word higher or lower than the one before.
std::wstring wordsOfManyHeights(std::int64_t length) {
  constexpr double kHeights[] = {3.7, 1.3, 5.1, 0.9, 11, 2.1, 1.7};
  std::wstring contents = L"{";
  for (int i = 0; i < length; i += 6)
    contents += text::format(L"\\H%.1f;aaaaa ", kHeights[i / 6 % std::size(kHeights)]);
  return contents + L"}";
}

struct EditedText {
  explicit EditedText(const KxString& contents) {
    KxDbMText source;
    source.setTextHeight(2.5);
    source.setWidth(200);
    source.setTextStyle(document.database->textstyle());
    source.setContents(contents);
    editor.loadFromMText(source, PercentSigns::Keep);
  }
  ~EditedText() { editor.freeParagraphs(); }

  Host host;
  const Document& document = host.documents.create();
  TextEditor editor;
};

// One character typed in the middle of a text, with the layout that follows.
void typeCharacter(benchmark::State& state, std::wstring (*contents)(std::int64_t length)) {
  EditedText text(contents(state.range(0)));
  TextEditor& editor = text.editor;
  TextEditorLocation middle(editor);
  if (!middle.setCharOffset(static_cast<int>(state.range(0) / 2), TextSide::Start)) std::abort();
  editor.setCaret(middle);
  editor.cursor().syncInsertionAttributes();
  for (auto _ : state) {
    editor.cursor().insertText(L"x");
    editor.commit();
  }
  state.SetComplexityN(state.range(0));
}

void sizes(benchmark::internal::Benchmark* benchmark) {
  benchmark->RangeMultiplier(10)->Range(1'000, 100'000)->Complexity()->Unit(benchmark::kMillisecond);
}
BENCHMARK_CAPTURE(typeCharacter, plain, wordsInParagraphs)->Apply(sizes);
BENCHMARK_CAPTURE(typeCharacter, manyHeights, wordsOfManyHeights)->Apply(sizes);

}  // namespace
