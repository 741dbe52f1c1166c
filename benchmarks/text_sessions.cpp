#include <benchmark/benchmark.h>

#include <functional>

#include "host/host.h"
#include "kxdb/mtext.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"

// What a person waits for who writes in a text of the drawing.

namespace {

// Runs inside an edit of a text with so many characters, behind the middle one.
void duringEdit(std::int64_t length, const std::function<void(Machine& machine)>& work) {
  Host host;
  const Document& document = host.documents.create();
  KxDbMText text;
  text.setTextHeight(2.5);
  text.setWidth(400);
  text.setTextStyle(document.database->textstyle());
  std::wstring contents;
  while (static_cast<std::int64_t>(contents.size()) < length) contents += L"words of text ";
  text.setContents(contents);
  KxEdInplaceTextEditor& editor = KxEdInplaceTextEditor::instance();
  host.machine.user.more = [&]() -> std::optional<std::wstring> {
    TextEditor& model = *editor.session()->model;
    TextEditorLocation middle(model);
    middle.setCharOffset(static_cast<int>(length / 2), TextSide::Start);
    model.setCaret(middle);
    work(host.machine);
    return std::nullopt;
  };
  editor.editMText(&text, true, false, false);
  KxEdInplaceTextEditor::withdraw();
}

void press(Machine& machine, const wchar_t* step) {
  machine.input.take(Step::parse(step));
  machine.pump.run();
}

void typeInSession(benchmark::State& state) {
  duringEdit(state.range(0), [&](Machine& machine) {
    for (auto _ : state) press(machine, L"!key x");
  });
  state.SetComplexityN(state.range(0));
}

void undoInSession(benchmark::State& state) {
  duringEdit(state.range(0), [&](Machine& machine) {
    for (auto _ : state) {
      state.PauseTiming();
      press(machine, L"!key x");
      state.ResumeTiming();
      KxEdInplaceTextEditor::instance().session()->undo();
    }
  });
  state.SetComplexityN(state.range(0));
}

BENCHMARK(typeInSession)->Arg(1'000)->Arg(10'000)->Arg(100'000)->Unit(benchmark::kMillisecond)->Complexity();
BENCHMARK(undoInSession)
    ->Iterations(20)
    ->Arg(1'000)
    ->Arg(10'000)
    ->Arg(100'000)
    ->Unit(benchmark::kMillisecond)
    ->Complexity();

}  // namespace
