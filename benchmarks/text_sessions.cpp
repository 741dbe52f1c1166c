#include <benchmark/benchmark.h>

#include <functional>

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/text/spell_checker.h"
#include "kxdb/mtext.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/user/input.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"
#include "text/editor/spelling.h"

// What a person waits for who writes in a text of the drawing.

namespace {

std::wstring wordsOfText(std::int64_t length) {
  std::wstring contents;
  while (static_cast<std::int64_t>(contents.size()) < length) contents += L"words of text ";
  return contents;
}

// Runs inside an edit of a text, behind its middle.
void duringEdit(const std::wstring& contents, const std::function<void(Machine& machine)>& work,
                bool checksSpelling = false) {
  Host host;
  if (checksSpelling) {
    host.machine.files.replace(L"C:\\words.txt", "word\n");
    SpellChecker::start(L"C:\\words.txt");
  }
  const Document& document = host.documents.create();
  KxDbMText text;
  text.setTextHeight(2.5);
  text.setWidth(400);
  text.setTextStyle(document.database->textstyle());
  text.setContents(contents);
  KxEdInplaceTextEditor& editor = KxEdInplaceTextEditor::instance();
  host.machine.user.more = [&]() -> std::optional<std::wstring> {
    TextEditor& model = *editor.session()->model;
    TextEditorLocation middle(model);
    middle.setCharOffset(static_cast<int>(contents.size() / 2), TextSide::Start);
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
  duringEdit(wordsOfText(state.range(0)), [&](Machine& machine) {
    for (auto _ : state) press(machine, L"!key x");
  });
  state.SetComplexityN(state.range(0));
}

void undoInSession(benchmark::State& state) {
  duringEdit(wordsOfText(state.range(0)), [&](Machine& machine) {
    for (auto _ : state) {
      state.PauseTiming();
      press(machine, L"!key x");
      state.ResumeTiming();
      KxEdInplaceTextEditor::instance().session()->undo();
    }
  });
  state.SetComplexityN(state.range(0));
}

// All words are different, and none was checked before the key.
void typeAmongNewWords(benchmark::State& state) {
  std::wstring contents;
  for (int i = 0; i < state.range(0); ++i) {
    contents += L"word";
    for (int rest = i + 26; rest > 0; rest /= 26) contents += static_cast<wchar_t>(L'a' + rest % 26);
    contents += L' ';
  }
  duringEdit(
      contents,
      [&](Machine& machine) {
        for (auto _ : state) {
          state.PauseTiming();
          checkAllSpelling(*KxEdInplaceTextEditor::instance().session());
          state.ResumeTiming();
          press(machine, L"!key x");
        }
      },
      true);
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

BENCHMARK(typeAmongNewWords)->Arg(100)->Arg(1'000)->Arg(10'000)->Unit(benchmark::kMillisecond)->Complexity();

}  // namespace
